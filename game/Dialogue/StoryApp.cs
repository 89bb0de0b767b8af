using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the phone shows in a story's screen: made from its template when a command first needs it, and anew when one names another template.</summary>
public sealed class StoryApp<T>(DialoguePlaybackBase playback, InjectableInstantiator instantiator, string usualTemplate)
    where T : Component, IDialogueViewFragment
{
    private T? fragment;
    private bool isLoading;

    /// <summary>None while there is no need for it, or no such template.</summary>
    public T? Fragment => fragment.Live();
    public string? Template { get; private set; }

    private StoryEventResources Resources => playback.Presenter!.Resources;

    /// <param name="template">None keeps the one that is there.</param>
    public IEnumerator OpenRoutine(string? template)
    {
        // Another command may be loading it at the moment.
        while (isLoading)
            yield return null;
        if (Fragment is not null && (string.IsNullOrEmpty(template) || template == Template))
            yield break;
        Destroy();
        isLoading = true;
        try
        {
            var key = string.IsNullOrEmpty(template) ? usualTemplate : template;
            yield return Resources.LoadMissingAssetAssetsRoutine([Resources.GetAssetInfo(key, typeof(SceneObject))]);
            Open(key);
        }
        finally
        {
            isLoading = false;
        }
    }

    /// <summary>At once, for a template that the story has loaded.</summary>
    public T? Restore(string template)
    {
        if (Fragment is null || template != Template)
        {
            Destroy();
            Open(template);
        }
        return Fragment;
    }

    public void Destroy()
    {
        Fragment?.SceneObject.Destroy();
        (fragment, Template) = (null, null);
    }

    private void Open(string template)
    {
        if (!Resources.TryGetAsset<SceneObject>(template, out var original) || instantiator.Builder(original!).Instantiate() is not { } made)
        {
            Log.Error($"There is no template '{template}' for the phone of a story.");
            return;
        }
        fragment = IDialogueViewFragment.Attach<T>(made, template, playback);
        Template = fragment is null ? null : template;
    }
}
