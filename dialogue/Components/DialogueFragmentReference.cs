using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A piece of a story's screen that is made only when a command first needs it.</summary>
public interface IDialogueViewFragment
{
    void OnInstantiated();
    void AttachPlayback(DialoguePlaybackBase playback);
    void AttachToView(IVisualCanvasBase view);

    /// <summary>Puts a new object on the story's screen. One without such a fragment at its root is destroyed.</summary>
    static FragmentT? Attach<FragmentT>(SceneObject made, string template, DialoguePlaybackBase playback) where FragmentT : Component, IDialogueViewFragment
    {
        if (made.GetComponent<FragmentT>() is not { } fragment)
        {
            Log.Error($"The template '{template}' has no {typeof(FragmentT).Name} at its root");
            made.Destroy();
            return null;
        }
        fragment.AttachPlayback(playback);
        if (playback.GetComponentInParent<IVisualCanvasBase>() is { } view)
            fragment.AttachToView(view);
        fragment.OnInstantiated();
        return fragment;
    }
}

public sealed class DialogueFragmentReference<FragmentT>(StoryEventResources resource, string key, string address)
    where FragmentT : Component, IDialogueViewFragment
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
        if (resource.GetAssetOrDefault<SceneObject>(key) is { } template && resource.Scope.InstantiatorBuild(template).Instantiate() is { } made)
            Fragment = IDialogueViewFragment.Attach<FragmentT>(made, address, playback);
    }
}
