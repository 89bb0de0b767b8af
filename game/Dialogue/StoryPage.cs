using Autofac;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// `Story` plays the rehearsal without its stage, and shows the commands for the stage as text. `Story NAME NODE` plays any story as the game does;
/// whenever its file is saved, it goes on with the node that was being read.
/// </summary>
[Gallery("Story", "Stories")]
public sealed class StoryPage : GalleryPage
{
    public override int MaxWords => 2;

    public override void Build(SceneObject root)
    {
        if (root.Host.Part<GalleryPages>().Words.Length > 0)
        {
            root.AddComponent<WrittenStoryGame>();
            return;
        }
        root.AddComponent<StoryPageGame>();
        ObjectCopier.Copy(root.Host.Part<TemplateLibrary>().Get("Gallery/Story"), root.Transform);
    }
}

public sealed class StoryPageGame : SampleGame
{
    private const string Story = "Rehearsal";

    protected override void AddServices(ContainerBuilder builder) => StoryServices.AddSample(builder, Host);

    protected override Task StartAsync() => PlayAsync();

    /// <summary>From the beginning; what was saved stays.</summary>
    public async Task PlayAsync()
    {
        var page = GetComponentInChildren<StoryPageView>()!;
        page.Game = this;
        var service = Services.Resolve<StoryEventService>();
        await service.Build(Story).ConnectPlaybacks(SceneObject).StartStoryAsync();
    }
}
