using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A piece of a story's screen that is made only when a command first needs it.</summary>
public interface IDialogueViewFragment
{
    void OnInstantiated();
    void AttachPlayback(DialoguePlaybackBase playback);
    void AttachToView(IVisualCanvasBase view);
}

public sealed class DialogueFragmentReference<FragmentT>(StoryEventResources resource, string key, string address) where FragmentT : Component, IDialogueViewFragment
{
    /// <summary>None before it is made, or when there is no such template.</summary>
    public FragmentT? Fragment { get; private set; }

    public async Task InstantiateAsync(DialoguePlaybackBase playback)
    {
        if (Fragment.Live() is not null)
            return;
        var assets = new List<AssetInfo>();
        if (resource.AddAssetPath<SceneObject>(key, address, assets))
            await playback.Presenter!.LoadMissingAssetAssetsAsync(assets, showIndicator: true);
        if (resource.GetAssetOrDefault<SceneObject>(key) is not { } template || resource.Scope.InstantiatorBuild(template).Instantiate() is not { } made)
            return;
        if (made.GetComponent<FragmentT>() is not { } fragment)
        {
            Log.Error($"The template {address} has no {typeof(FragmentT).Name} on its object");
            made.Destroy();
            return;
        }
        Fragment = fragment;
        fragment.AttachPlayback(playback);
        if (playback.GetComponentInParent<IVisualCanvasBase>() is { } view)
            fragment.AttachToView(view);
        fragment.OnInstantiated();
    }
}
