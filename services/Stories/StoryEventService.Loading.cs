/*
 * Turns the name of a story into headers and resources, and keeps a chapter loaded ahead.
 * GetStoryEventScriptAsync loads the asset and applies the presets, and CreateResourcesAsync gives
 * the headers a scope of their own. LoadNextStoryAsync puts such a pair into preloadedStories,
 * where a later start finds the headers and CreateOrGetPreloadedResourcesAsync takes out the
 * resources. As long as a pair is in that list, the service has to dispose it; whoever takes the
 * resources out takes over that duty.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class StoryEventService
{
    private readonly List<(StoryEventHeaderBase Headers, StoryEventResources Resources)> preloadedStories = [];
    private StandardAssetScope? storyAssetScope;

    /// <summary>For assets that outlive a single story.</summary>
    public IAssetScope AssetScope
    {
        get
        {
            // Created and retained once, at the first use; later reads give the same scope.
            if (storyAssetScope is null)
            {
                storyAssetScope = CreateAssetScope("StoryEventService Global Scope");
                storyAssetScope.Retain();
            }
            return storyAssetScope;
        }
    }

    public StandardAssetScope CreateAssetScope(string debugName)
    {
        var scope = assetService.CreateScope<StandardAssetScope>();
        scope.DebugName = debugName;
        return scope;
    }

    /// <summary>The story's program or sequence with all that its presets add; none when it can't be loaded.</summary>
    public async Task<StoryEventHeaderBase?> GetStoryEventScriptAsync(string name, StoryType storyType)
    {
        StoryEventHeaderBase? headers = null;
        if (storyType == StoryType.StoryEvent)
        {
            // A handle that leads to no program is released at once. Otherwise the headers receive
            // it along with the function that releases it, and it lives as long as they do.
            var (program, handle) = await assetService.LoadAssetByLocaleAsync<StoryProgram>(name, null);
            if (program is null)
                assetService.Release(handle);
            else
                headers = new StoryEventScriptHeaders(name, handle, assetService.Release);
        }
        else
        {
            var (template, handle) = await assetService.LoadAssetByLocaleAsync<SceneObject>(name, null);
            // An object that loads but has no ControlSequenceDirector is treated like one that is
            // missing.
            if (template?.GetComponentInChildren<ControlSequenceDirector>() is null)
                assetService.Release(handle);
            else
                headers = new StorySequenceHeaders(name, handle, assetService.Release);
        }
        if (headers is null)
        {
            logger.LogError(Tag,
                $"Unable to load script project or manga sequence from {name}{NearMiss.Hint(name, host.Part<AssetLibrary>().AddressesOf(typeof(StoryProgram)))}");
            return null;
        }
        try
        {
            var presets = await GetStoryPresetsAsync();
            headers.ApplyPresets(presets);
            if (headers is StoryEventScriptHeaders script)
            {
                // Mistakes in the script are only logged; the story is still returned and can
                // play.
                foreach (var mistake in Words.FindMistakes(script, presets))
                    logger.LogWarning(Tag, $"{mistake}");
            }
            return headers;
        }
        catch (Exception)
        {
            // The headers own the loaded asset, so they are disposed before the exception goes on.
            // A story that isn't found gives null, but presets that can't be read reach the caller
            // as an exception.
            headers.Dispose();
            throw;
        }
    }

    /// <summary>Fills headers that the file leaves out, such as presenter and popup, from the preset of its kind.</summary>
    public async Task<StoryPresets> GetStoryPresetsAsync()
    {
        var presets = await presetsSource.ReadAsync();
        presets.Headers ??= [];
        foreach (var (name, usual) in DialoguePresetDefaults.DefaultHeaders)
        {
            if (!presets.Headers.TryGetValue(name, out var own))
            {
                presets.Headers.Add(name, usual);
                continue;
            }
            // Each value is filled on its own: a preset that names a popup but no scene keeps its
            // popup and takes the usual scene.
            own.Presenter ??= usual.Presenter;
            own.Popup ??= usual.Popup;
            own.Scene ??= usual.Scene;
        }
        return presets;
    }

    public async Task<StoryEventResources> CreateResourcesAsync(StoryEventHeaderBase headers)
    {
        var resources = new StoryEventResources(headers.Address, await GetStoryPresetsAsync(), CreateAssetScope(headers.Address), localization);
        InitializeVoicesLocation(resources, headers);
        return resources;
    }

    public Task<StoryEventResources> CreateOrGetPreloadedResourcesAsync(StoryEventHeaderBase headers)
    {
        var index = preloadedStories.FindIndex(x => x.Headers.Address == headers.Address);
        if (index < 0)
            return CreateResourcesAsync(headers);
        // Taken off the list, so that ReleasePreloadedStories can't dispose resources that are now
        // in use. They may still be loading, since they are listed before their preload starts.
        var resources = preloadedStories[index].Resources;
        preloadedStories.RemoveAt(index);
        return Task.FromResult(resources);
    }

    /// <summary>They play on a screen that has its own resources, and are its own from now on.</summary>
    private void ForgetPreloaded(StoryEventHeaderBase headers)
    {
        // Only the resources are disposed. The headers are still needed: StartAsync queues them on
        // the playing presenter right after this call.
        foreach (var (_, resources) in preloadedStories.FindAll(x => x.Headers == headers))
            resources.Dispose();
        preloadedStories.RemoveAll(x => x.Headers == headers);
    }

    /// <summary>Loads a chapter ahead, so that it starts at once.</summary>
    public async Task LoadNextStoryAsync(string? name)
    {
        if (string.IsNullOrEmpty(name) || preloadedStories.Any(x => x.Headers.Address == name))
            return;
        logger.Log(Tag, $"Preloading {name} story");
        if (await GetStoryEventScriptAsync(name, StoryType.StoryEvent) is not { } headers)
            return;
        var resources = await CreateResourcesAsync(headers);
        // Asked again because of the awaits above: meanwhile another call may have listed the same
        // chapter, or the service may have been disposed, and then nobody would release this pair.
        if (disposed || preloadedStories.Any(x => x.Headers.Address == name))
        {
            resources.Dispose();
            headers.Dispose();
            return;
        }
        // One is enough, since players read one story at a time, and each holds all its assets.
        ReleasePreloadedStories();
        // Listed before the preload, so that a start in the meantime finds the pair and a second
        // call for the same name returns early. A failed preload throws nothing here; the error
        // stays in the resources.
        preloadedStories.Add((headers, resources));
        await PreloadAllResources(resources, headers);
    }

    private void ReleasePreloadedStories()
    {
        foreach (var (headers, resources) in preloadedStories)
        {
            headers.Dispose();
            resources.Dispose();
        }
        preloadedStories.Clear();
    }

    /// <summary>Of a story of any kind.</summary>
    public async Task<bool> IsValidStoryEventNameAsync(string name)
    {
        foreach (var kind in (Type[])[typeof(StoryProgram), typeof(SceneObject)])
        {
            // Looks up locations without loading the asset. A yes therefore means that the address
            // exists, while GetStoryEventScriptAsync may still refuse an object that has no
            // director.
            var lookup = assetService.LoadResourceLocationsAsync(name, kind);
            var isKnown = await lookup.WaitAsync() is { Count: > 0 };
            assetService.Release(lookup);
            if (isKnown)
                return true;
        }
        return false;
    }
}
