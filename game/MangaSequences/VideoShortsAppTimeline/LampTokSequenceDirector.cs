/*
 * Owns the app's view within a comic: loads its template, places it under this component and
 * destroys it again. Tracks reach it through Of and may call StartApp or StopApp on every frame,
 * since isCreatingView makes repeated calls do nothing. Loading is asynchronous, so callers must
 * expect View to be null for a while. Timeline signals arrive in OnNotify, which starts chat lines
 * or switches the hearts.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the app for short films inside a comic and reacts to the timeline's signals for it.</summary>
public sealed class LampTokSequenceDirector : Component, ITimelineReceiver
{
    [Inject] private IEngineLocalization localization = null!;
    [Inject] private IAssetCatalogService assetCatalogService = null!;
    [Inject] private InjectableInstantiator instantiator = null!;
    private LampTokFragment? view;
    /// <summary>
    /// Stays true after loading has finished, until StopApp; it means that the app is wanted, not
    /// only that it is loading.
    /// </summary>
    private bool isCreatingView;
    /// <summary>
    /// Kept apart from the view, so that a hearts signal received during loading still takes effect
    /// in CreateAsync.
    /// </summary>
    private bool showHearts;

    /// <summary>Number of the present request for the app. One that finishes loading after a newer request isn't shown.</summary>
    private int generation;

    public IEngineLocalization Localization => localization;

    /// <summary>Null while the app loads.</summary>
    public LampTokFragment? View => view.Live();

    public static LampTokSequenceDirector? Of(TimelineDirector director) =>
        director.GetControlSequenceDirector()?.GetOrCreateExtension<LampTokSequenceDirector>();

    public void StartApp()
    {
        if (isCreatingView)
            return;
        isCreatingView = true;
        CreateAsync(++generation).Forget();
    }

    /// <summary>
    /// The result can be null on the first call, because StartApp doesn't wait for the asset.
    /// </summary>
    public LampTokFragment? GetOrShowView()
    {
        StartApp();
        return View;
    }

    public void StopApp()
    {
        if (!isCreatingView)
            return;
        // Outdates a load still under way: start gives 1, stop 2, a new start 3, so the load
        // holding 1 is dropped when it ends.
        generation++;
        isCreatingView = false;
        View?.SceneObject.Destroy();
        view = null;
    }

    public void SetUserNameLocalizeKey(string key) => View?.SetNameKey(key);

    public void SetMessageLocalizeKey(string key) => View?.SetMessageKey(key);

    public void OnNotify(TimelineDirector origin, TimelineMarker marker)
    {
        switch ((marker as SignalMarker)?.Signal)
        {
            // A dialogue signal without a view matches no case and is dropped; otherwise the
            // marker's name serves as the text key.
            case "LampTokDialogue" when View is { } app:
                StartRoutine(Say(app.Chat, marker.Name));
                break;
            case "LampTokHeartsShow":
                ShowHearts(true);
                break;
            case "LampTokHeartsHide":
                ShowHearts(false);
                break;
        }
    }

    protected override void OnDestroyed() => StopApp();

    private void ShowHearts(bool on)
    {
        showHearts = on;
        View?.EnableHeartsParticles(on);
    }

    private async Task CreateAsync(int wanted)
    {
        if (assetCatalogService.GetScope(SceneObject) is not { } scope)
            return;
        var template = await scope.LoadAssetAssetAsync<SceneObject>(LampTokCommandKey.FRAGMENT_ADDRESS);
        // Everything may have changed during the await, so this check must come before the view is
        // created.
        if (template is null || wanted != generation || IsDestroyed)
            return;
        view = instantiator.Builder(template).SetParent(Transform).Instantiate()?.GetComponent<LampTokFragment>();
        if (view is null)
            return;
        view.AttachToLayout(GetComponent<IVisualCanvasBase>());
        (view.Root.Alpha, view.Root.Interactable, view.Root.BlocksRaycasts) = (1, false, false);
        view.EnableHeartsParticles(showHearts);
    }

    private IEnumerator Say(StoryChatSubLineView chat, string key)
    {
        // The chat's opening routine has to finish before the line is presented.
        yield return chat.BeginViewRoutine(null);
        var text = localization.GetLocalizedString(key) ?? "";
        yield return chat.PresentLine(new() { TextID = key, RawText = text, Text = new(text, []) });
    }
}
