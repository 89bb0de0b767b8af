/*
 * Performs single story commands on a stage, with no story script running. OpenAsync has to finish
 * first: it acquires the resources, sets the headers and fetches the asset loaders. After that
 * PerformAsync parses a command, loads the assets it lacks, dispatches it and waits until its
 * routines stop.
 */
using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class StoryStagePagePresenter : DialogueScriptPresenterBase
{
    private IEnumerable<IStoryCommandAssetProvider> loaders = [];

    public async Task OpenAsync(ILifetimeScope services)
    {
        var presets = await services.Resolve<IStoryPresetsSource>().ReadAsync();
        AcquireResources(new(nameof(StoryStagePage), presets, services.Resolve<StandardAssetScope>(), services.Resolve<IEngineLocalization>()));
        Open(null);
        loaders = services.Resolve<IEnumerable<IStoryCommandAssetProvider>>();
    }

    /// <summary>With a program it can play lines, and go back among them.</summary>
    public void Open(StoryProgram? program)
    {
        var headers = new StoryEventScriptHeaders(nameof(StoryStagePage), program);
        headers.SetBoolValue(nameof(headers.EnableRecording), true);
        InitializeHeaders(headers);
    }

    public async Task PerformAsync(string text)
    {
        if (!DialogueUtility.TryCreateCommand(text, out var command))
            return;
        var missing = new List<AssetInfo>();
        // A loader is asked when the command answers to its command name or to one of its aliases.
        foreach (var loader in loaders.Where(x => x.Key.Aliases.Append(x.Key.CommandName).Any(command.EqualsAliasName)))
            loader.CollectAsset(Resources, "", command, missing);
        await LoadMissingAssetAssetsAsync(missing, false);
        CommandDispatcher.RunCommand(text, out var routines);
        // A null list of routines counts as finished, so there is nothing to wait for.
        await Wait.Until(() => routines?.TrueForAll(static x => !x.IsRunning) ?? true);
    }

    public override Task OnBuildAsync(object storyEventBuilder) => Task.CompletedTask;
}
