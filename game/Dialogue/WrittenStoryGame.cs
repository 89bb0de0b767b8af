/*
 * Opens a WrittenStoryView, which reads and plays the story itself. AddServices brings the story
 * service that the view has injected, and AddRoutes enters the template under the view's type
 * name, by which StartAsync opens it.
 */
using Autofac;
using Brindle;

namespace Nightlore;

/// <summary>Plays the story that the command line names.</summary>
public sealed class WrittenStoryGame : SampleGame
{
    private const string Template = "Gallery/WrittenStory";

    protected override void AddServices(ContainerBuilder builder) => StoryServices.AddSample(builder, Host);

    protected override void AddRoutes(PopupViewsConfigurationAsset table) => table.TemplateAssetReferences.Add(new()
    {
        Name = "WrittenStory", Address = Template, AssetReference = new(Template), ViewTypeName = nameof(WrittenStoryView),
        History = new(HistoryStackOption.Replace, []),
    });

    protected override Task StartAsync() => Popups.ChangeToPopupAsync<WrittenStoryView>();
}
