using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Chapters as the game plays them: from a screen, and back to it.</summary>
[Gallery("Chapter", "Stories")]
public sealed class ChapterPage : GalleryPage
{
    public override void Build(SceneObject root) => root.AddComponent<ChapterPageGame>();
}

public sealed class ChapterPageGame : SampleGame
{
    private const string Template = "Gallery/Chapters";

    protected override void AddServices(ContainerBuilder builder) => StoryServices.AddSample(builder, Host);

    protected override void AddRoutes(PopupViewsConfigurationAsset table) => table.TemplateAssetReferences.Add(new()
    {
        Name = "Chapters", Address = Template, AssetReference = new(Template), ViewTypeName = nameof(ChaptersPageView),
        History = new(HistoryStackOption.Replace, []),
    });

    protected override Task StartAsync() => Popups.ChangeToPopupAsync<ChaptersPageView>();
}

public sealed class ChaptersPageView : UICanvasView<EmptyViewModel>
{
    [Inject] private IStoryEventService stories = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void Play(string chapter) => stories.StartStory(chapter);
}
