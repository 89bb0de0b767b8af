/*
 * Runs an actor's fades as routines that wait while an entry of the fade service holds the actor.
 * Both first activate the object and settle its place, then ask for an entry; without a camera or
 * an entry they go to the final state at once. Out marks the actor as leaving or vanishing, and
 * its local Leave finishes the job; In takes these marks back. Cancelling ends the waiting only,
 * not the entry.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Fades an actor as one picture, in the same way for every kind of renderer.</summary>
internal static class DialogueActorFade
{
    /// <param name="fades">None, or none that is free: the actor is there at once.</param>
    public static IEnumerator In(
        Component body, IDialogueActorRenderer renderer, RenderTextureFadeService? fades, float duration, RoutineCancellationToken token)
    {
        var item = body.SceneObject;
        item.SetActive(true);
        renderer.IsVanishing = false;
        // A cleared destination with a place still held means that the actor was on its way out.
        // Setting the same place again calls that off.
        if (item.GetComponent<IDialogueTransform>() is { Destination.Cleared: true, CurrentPositionInfo: { Cleared: false } place } transform)
            transform.SetPosition(place);
        var camera = CameraOf(item);
        if (camera == null || fades?.FadeIn(item, camera!, duration, renderer.SortingLayerID, renderer.SortingOrder) is not { } entry)
        {
            renderer.Opacity = 1;
            yield break;
        }
        ShowOnceStarted(entry, item, renderer);
        while (entry.Holds(item) && !token.IsCancellationRequested)
            yield return null;
    }

    public static IEnumerator Out(
        Component body, IDialogueActorRenderer renderer, RenderTextureFadeService? fades, float duration,
        RoutineCancellationToken token, DialogueFadeContext? context)
    {
        var item = body.SceneObject;
        item.SetActive(true);
        var transform = item.GetComponent<IDialogueTransform>();
        // An actor without a transform has no place to give up, so it vanishes where it is.
        if (context is { DisableFadeOutClearing: true } || transform is null)
            renderer.IsVanishing = true;
        else
            transform.Leave();
        var camera = CameraOf(item);
        if (camera == null || fades?.FadeOut(item, camera!, duration, renderer.SortingLayerID, renderer.SortingOrder) is not { } entry)
        {
            Leave();
            yield break;
        }
        ShowOnceStarted(entry, item, renderer);
        // A listener rather than code after the loop, so that the actor also leaves when the
        // routine has been cancelled.
        entry.AddCompleteListener(item, Leave);
        while (entry.Holds(item) && !token.IsCancellationRequested)
            yield return null;

        void Leave()
        {
            // Looks at the marks again, since In may have brought the actor back meanwhile; then
            // neither test holds and it stays.
            if (renderer.IsVanishing)
                (renderer.Opacity, renderer.IsVanishing) = (0, false);
            if (transform is { Destination.Cleared: true })
                transform.Clear();
        }
    }

    /// <summary>The stage's picture carries the fade, so the actor itself is drawn in full.</summary>
    private static void ShowOnceStarted(RenderTextureFadingEntry entry, SceneObject item, IDialogueActorRenderer renderer) => entry.AddStartListener(() =>
    {
        // The fade may start later, when the actor is already destroyed.
        if (item != null)
            renderer.Opacity = 1;
    });

    private static Camera? CameraOf(SceneObject item) => item.GetComponentInParent<IDialogueStage>()?.OutputCamera;
}
