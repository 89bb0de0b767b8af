/*
 * Finds out which assets a story needs and loads them into its StoryEventResources, and keeps the
 * audio scope that stories share. PreloadAllResources loads the texts first and then the assets.
 * Both steps catch their exceptions, put them into PreloadingError and answer false, so callers
 * must look at the result and not wait for a throw. CollectAssets fills the list of wanted assets,
 * PreloadAssets works through it, and ReadAheadAsync adds the pixels for the lines that come next.
 */
using System.Diagnostics;
using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class StoryEventService
{
    private const float IndicatorDelay = 3;

    /// <summary>The number of lines whose pictures are read ahead: a second or two for a fast reader.</summary>
    private const int LinesAhead = 6;

    private StoryAssetCollection? collection;
    private StoryWords? words;
    private IAudioScope? storyEventAudioScope;

    public IAudioScope CurrentAudioScope
    {
        get
        {
            // Reading this property has an effect: a usable scope is moved to the top, and one
            // that is missing, invalid or disposed is replaced by a new one.
            if (storyEventAudioScope is { IsValid: true, IsDisposed: false } scope)
                scope.MoveToTop();
            else
                storyEventAudioScope = audioManager.CreateScope();
            return storyEventAudioScope!;
        }
    }

    /// <summary>
    /// Gives null while no presenter is tracked, so that a question through the interface neither
    /// creates a scope nor moves one.
    /// </summary>
    IAudioScope? IStoryAudio.CurrentAudioScope => activePresenters.Count > 0 ? CurrentAudioScope : null;

    private StoryAssetCollection Collection => collection ??= new(assetProviders);
    private StoryWords Words => words ??= new(lifetimeScope.Resolve<IEnumerable<StoryCommandKeyBase>>(), host.Part<TemplateLibrary>(), popupFactory);

    public T CreateCommandKey<T>() where T : StoryCommandKeyBase => lifetimeScope.Resolve<T>();

    public void RegisterForAudioScope(SceneObject item, DialogueHeaderAudioScopeOptions? option)
    {
        // A missing option counts as StoryEvent. With any other option the object doesn't become
        // an owner, and the shared scope isn't even created.
        if (option is null or DialogueHeaderAudioScopeOptions.StoryEvent)
            CurrentAudioScope.AddOwner(item);
    }

    public void InitializeVoicesLocation(StoryEventResources? resources, StoryEventHeaderBase? headers)
    {
        if (headers is not null)
            resources?.InitializeVoicesLocation(headers);
    }

    /// <summary>
    /// Headers that aren't those of a script have no program, so the collection gets null for them.
    /// </summary>
    public void CollectAssets(StoryEventResources resources, StoryEventHeaderBase headers) =>
        Collection.CollectAssets(resources, (headers as StoryEventScriptHeaders)?.Project);

    /// <summary>The story's attribution events.</summary>
    public void CollectAttributionEvents(StoryEventResources resources, StoryEventHeaderBase headers)
    {
        if (headers is not StoryEventScriptHeaders { Project: { } program })
            return;
        foreach (var operation in StoryAssetCollection.SearchProgramForCommands(program))
        {
            // Text that can't be parsed as a command is passed over here without a log entry.
            if (operation.Instruction != AssetInfoInstruction.RunCommand || !DialogueUtility.TryCreateCommand(operation.Value, out var command))
                continue;
            if (command.EqualsKeyName(AttributionCommandKey.COMMAND_NAME) && AttributionCommandKey.GetEventName(command) is { Length: > 0 } name)
                resources.AttributionEvents.Add(name);
        }
    }

    /// <summary>A new attempt begins with a clean slate: what failed before may work now.</summary>
    public async Task<bool> PreloadAllResources(StoryEventResources resources, StoryEventHeaderBase headers)
    {
        resources.ClearLoadException();
        var began = Stopwatch.GetTimestamp();
        // A failure of the texts doesn't keep the assets from being tried. If both fail,
        // PreloadAssets joins the two errors in one AggregateException, so a single attempt
        // reports both.
        var hasTexts = await TryPreloadLocalizationAsync(resources, headers);
        logger.Log(headers.Address, $"Preloaded localization in {(long)Stopwatch.GetElapsedTime(began).TotalMilliseconds}ms");
        var hasAssets = await PreloadAssets(resources, headers);
        return hasTexts && hasAssets;
    }

    public async Task<bool> TryPreloadLocalizationAsync(StoryEventResources resources, StoryEventHeaderBase headers)
    {
        try
        {
            // Tables that are already loaded are left out, so a repeated attempt fetches just the
            // missing ones. Without the header there is nothing to wait for, and the result is
            // true.
            await Task.WhenAll((headers.HeaderValue(StoryEventHeaderKeys.Localization) ?? [])
                .Where(x => x.Length > 0 && !resources.LocalizationTableLoaded(x)).Select(resources.LoadLocalizationAsync));
            return true;
        }
        catch (Exception e)
        {
            logger.LogException(e);
            resources.PreloadingError = e;
            return false;
        }
    }

    /// <summary>Reads the pictures that come with the next lines: all of a story would take a hundred megabytes.</summary>
    public async Task ReadAheadAsync(StoryEventResources resources, StoryProgram program, string? node, int step = 0)
    {
        var isWide = host.Part<GameScreen>().Room > 0;
        await Task.WhenAll(Collection.AssetsOf(resources, program.CommandsFrom(node, step, LinesAhead))
            // A wide window shows the wide picture of a place, never the upright one.
            .Where(x => !isWide || WidePlace.Find(host.Part<AssetLibrary>(), x.Address) is null)
            .Select(x => AssetLibrary.LoadPixelsAsync(resources.GetAssetOrDefault(x.Key!, x.Type!))));
    }

    /// <summary>All at once. Voices that are known to be there may arrive while the story plays.</summary>
    public async Task<bool> PreloadAssets(StoryEventResources resources, StoryEventHeaderBase headers)
    {
        try
        {
            CollectAssets(resources, headers);
            // Asks for all voice paths at once to learn which recordings exist. The answer is kept
            // in the resources, so later calls skip the lookup unless it found nothing.
            if (resources is { VoicePaths.Count: > 0, VoiceLocations.Count: 0 })
            {
                var locations = assetService.LoadResourceLocationsAsync(resources.VoicePaths.Values, MergeMode.Union, typeof(AudioClip));
                resources.VoiceLocations.UnionWith((await locations.WaitAsync() ?? []).Select(x => x.PrimaryKey));
                assetService.Release(locations);
            }

            var awaited = new List<(AssetInfo Info, Task Load)>();
            var voices = resources.VoicePaths.Values.ToHashSet();
            // Entries without key, address or type are dropped here, and the null-forgiving
            // operators in the loop rely on that.
            foreach (var info in resources.CollectedAssetInfo.Where(x => x is { Key: not null, Address: not null, Type: not null }).ToArray())
            {
                // A line without a recording is silent.
                if (voices.Contains(info.Address!) && !resources.VoiceLocations.Contains(info.Address!))
                    continue;
                // This handle is requested before the story's own load and let go only after that
                // load has been started, so that the asset is already asked for without its
                // pixels. ReadAheadAsync brings the pixels in later.
                var asleep = host.Part<AssetLibrary>().LoadWithoutPixels(info.Address, info.Type!);
                var load = resources.LoadSingleMissingAssetAsync(info.Key!, info.Address!, info.Type!);
                host.Part<AssetLibrary>().Release(asleep);
                var isVoice = info.Type == typeof(AudioClip) && resources.VoiceLocations.Contains(info.Address!);
                // What isn't put on the awaited list can't fail this preload: its errors don't
                // reach the WhenAll below, and RefuseUnreadable doesn't look at it.
                if (isVoice || resources.SkipPreloadWait(info.Key!, info.Type!))
                    load.Forget();
                else
                    awaited.Add((info, load));
            }
            var all = Task.WhenAll(awaited.Select(static x => x.Load));
            // With this header, true means only that loading has begun. The check for unreadable
            // files and the reading ahead are skipped, and the collected entries stay in the list.
            if (headers.StartScriptWhileResourcesLoading)
            {
                all.Forget();
                return true;
            }
            await all;
            // A load can end without throwing while its handler holds a failure, so the handlers
            // are examined once all loads are done.
            RefuseUnreadable(resources, awaited.Select(static x => x.Info));
            // The next chapter's pictures are read when it begins.
            if (headers is StoryEventScriptHeaders { Project: { } program } script && !preloadedStories.Any(x => x.Resources == resources))
                await ReadAheadAsync(resources, program, script.StartNode);
            // Reached only after success; a failed attempt leaves the entries in place.
            resources.CollectedAssetInfo.Clear();
            return true;
        }
        catch (Exception e)
        {
            resources.PreloadingError = resources.PreloadingError is { } earlier ? new AggregateException(earlier, e) : e;
            return false;
        }
    }

    /// <summary>
    /// A file that is there and can't be read may be read at the next attempt. A name that leads nowhere stays a writer's mistake: the story does without.
    /// </summary>
    private void RefuseUnreadable(StoryEventResources resources, IEnumerable<AssetInfo> wanted)
    {
        var failures = new List<Exception>();
        foreach (var (_, address, type, _) in wanted)
        {
            // Three things must hold for a refusal: the scope has a handler, the handler holds a
            // failure, and the address has at least one location. A misspelt address has 0
            // locations and is passed over.
            if (!resources.Scope.TryGetHandler(address!, out var load) || load.Failure is not { } failure
                || assetService.LoadResourceLocationsAsync(address!, type!).Result is not { Count: > 0 })
            {
                continue;
            }
            // Without this the scope would find the failed handler again at the next attempt.
            resources.Scope.RemoveHandlerFromScopeLookup(address!);
            failures.Add(failure);
        }
        // Thrown after the loop, so that each failed handler has been removed before PreloadAssets
        // catches the exception.
        if (failures.Count > 0)
            throw new AggregateException(failures);
    }

    public void ShowLoadingIndicator() => inputService.ShowIAPIndicator(true, IndicatorDelay);

    public void StopLoadingIndicator() => inputService.ShowIAPIndicator(false);
}
