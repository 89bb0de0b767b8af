/*
 * Brings the actors of a stage on, orders, lights and fades them, points the camera at them and
 * takes them off again. The list Actors is shared by nearly all of it: its order is the drawing
 * order, and UpdateActorsSorting turns it into sorting orders for the renderers. CreateActor adds
 * to the list and makes the newcomer the current actor; DestroyActor(DialogueActor) undoes both.
 * Lighting, close-ups and camera focus are worked out anew from the list and from each actor's
 * Destination, so they have to be called again after a change.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialogueScenePlaybackController
{
    /// <summary>The narrator has a voice and no body.</summary>
    private const string Narrator = DialogueScriptConstants.OverrideNameTagNAR;
    /// <summary>
    /// The place in the drawing order is multiplied by this: place 2 gets sorting order 1000.
    /// </summary>
    private const int ActorsSortingOrderScalor = 500;

    /// <summary>
    /// Actor name to template key, noted where the two differ. Entries outlive the actor, so that
    /// one who comes back can be made from the same template.
    /// </summary>
    private readonly Dictionary<string, string> templateKeys = [];
    private DialogueActor? currentActor;

    public event Action<DialogueActor>? OnActorCreated;

    /// <summary>In drawing order: the last one stands in front.</summary>
    public List<DialogueActor> Actors { get; } = [];

    /// <summary>Who speaks the lines that come.</summary>
    public DialogueActor? CurrentActor
    {
        // The list and this field can hold an actor that is destroyed and compares equal to null;
        // callers get a real null for it, on which ?. and patterns work.
        get => currentActor != null ? currentActor : null;
        set
        {
            // Setting the same actor again leaves CurrentActorKey as it is.
            if (ReferenceEquals(currentActor, value))
                return;
            currentActor = value;
            CurrentActorKey = value?.ActorKeyName;
        }
    }

    /// <summary>The actor, or a component that it has.</summary>
    public bool TryGetActor<T>(string? actorName, [NotNullWhen(true)] out T? found) where T : class
    {
        // Names are compared exactly, with case. Of several with one name, the one farthest back
        // is found.
        var actor = string.IsNullOrEmpty(actorName) ? null : Actors.Find(x => x != null && x.ActorKeyName == actorName);
        return (found = actor as T ?? actor?.GetComponent<T>()) is not null;
    }

    public bool TryGetActor<T>(DialogueLocalizedLine? line, [NotNullWhen(true)] out T? found) where T : class => TryGetActor(line.GetActorName(), out found);

    public bool TryGetOrCreateActor<T>(string? name, string? templateName, [NotNullWhen(true)] out T? found) where T : class
    {
        // The result is set before the early return, so that the narrator and an empty name give
        // false and null.
        found = null;
        if (string.IsNullOrEmpty(name) || name == Narrator)
            return false;
        // Somebody who is on stage is taken as he is, and templateName then plays no part.
        if (!TryGetActor<DialogueActor>(name, out var actor))
            actor = CreateActor(name, templateName);
        // False can also mean that the actor is there, perhaps just created, but has no T.
        return (found = actor as T ?? actor?.GetComponent<T>()) is not null;
    }

    public bool TryGetOrCreateActor<T>(DialogueLocalizedLine? line, [NotNullWhen(true)] out T? found) where T : class =>
        TryGetOrCreateActor(line.GetActorName(), line.GetActorName(), out found);

    /// <summary>Loads the template of somebody who isn't on stage yet.</summary>
    public Task LoadActorAync(string? actorName, string? asActorKey, string address)
    {
        var template = asActorKey ?? actorName;
        return string.IsNullOrEmpty(template) || template == Narrator || TryGetActor<DialogueActor>(template, out _)
            ? Task.CompletedTask
            : Resources.LoadSingleMissingAssetAsync(template, address, typeof(SceneObject));
    }

    /// <summary>None when the template isn't loaded. Without a key it is the one from which this actor came the last time.</summary>
    public DialogueActor? CreateActor(string actorName, string? asActorKey)
    {
        // The given key comes first, then the noted one, then the actor's own name.
        // CreateActor("Ann", "Bob") notes Bob for Ann, so a later CreateActor("Ann", null) builds
        // from Bob again.
        var template = asActorKey ?? templateKeys.GetValueOrDefault(actorName, actorName);
        if (Resources.GetAssetOrDefault<SceneObject>(template) is not { } original)
            return null;
        var actor = instantiator.Builder(original).Rename(actorName).SetParent(Scene.Transform).Instantiate()?.GetComponent<DialogueActor>();
        if (actor is null)
        {
            LogError($"The template '{template}' makes no actor: it needs a {nameof(DialogueActor)} on its root.");
            return null;
        }
        if (template != actorName)
            templateKeys[actorName] = template;

        // The end of the list is the front of the stage. This has to come before
        // UpdateActorsSorting, which numbers those who are in the list.
        Actors.Add(actor);
        var id = RecordActor(actorName, actor);
        UpdateActorsSorting();
        actor.OnActorCreated(id, actorName);
        foreach (var component in actor.SceneObject.GetComponents<IDialogueSceneObject>())
            component.OnSceneObjectCreated();
        actor.SceneObject.SetLayerDescending(Scene.SceneObject.Layer);
        CurrentActor = actor;
        // Told last, so that listeners find the actor in the list, with its id and as
        // CurrentActor.
        OnActorCreated.Tell(actor, "a new actor");
        return actor;
    }

    /// <summary>
    /// Gives the renderers their sorting order by the place in Actors, without changing the list.
    /// With three actors and the one at index 0 in the middle between the others, that one gets 3 *
    /// 500 = 1500, the others 500 and 1000, and ActorAlwaysOnTop would get 4 * 500 = 2000, above
    /// all.
    /// </summary>
    public void UpdateActorsSorting()
    {
        for (var i = 0; i < Actors.Count; i++)
            SetOrder(Actors[i], IsBetweenOthers(Actors[i]) ? Actors.Count : i);
        // After the loop, because it overwrites the order that the loop gave to this actor.
        if (TryGetActor<DialogueActor>(ActorAlwaysOnTop, out var top))
            SetOrder(top, Actors.Count + 1);

        static void SetOrder(DialogueActor actor, int order)
        {
            if (actor.DialogueRenderer is { } renderer)
                renderer.SortingOrder = order * ActorsSortingOrderScalor;
        }
    }

    /// <summary>From behind, nobody would see the face in the middle.</summary>
    private bool IsBetweenOthers(DialogueActor actor) =>
        StandsAt(actor, DialoguePositionSlot.Center) && Actors.Exists(static x => StandsAt(x, DialoguePositionSlot.Left)) && Actors.Exists(static x => StandsAt(x, DialoguePositionSlot.Right));

    /// <summary>
    /// A place that has been cleared keeps its Destination, so Cleared must be asked as well.
    /// </summary>
    private static bool IsInCloseUp(DialogueActor actor) => actor.DialogueTransform is { Destination: { IsCloseUp: true, Cleared: false } };

    /// <summary>
    /// Whoever is in close-up or has left doesn't count as standing in a slot.
    /// </summary>
    private static bool StandsAt(DialogueActor actor, DialoguePositionSlot slot) =>
        actor.DialogueTransform?.Destination is { Cleared: false, IsCloseUp: false } place && place.Slot == slot;

    /// <summary>Whoever listens stands a little darker. While nobody on stage speaks, all are equal.</summary>
    private void LightSpeakers(DialogueLocalizedLine line)
    {
        // Stays null when the line's actor is not on stage; the set below then holds a null, which
        // matches no actor that has a key.
        TryGetActor<DialogueActor>(line, out var speaker);
        var speaks = new HashSet<string?>((line.Speakers ?? []).Append(speaker?.ActorKeyName));
        // If Ann and Bob speak and Cleo is there too, Cleo alone is darkened. If the speakers are
        // all off stage, this is false and nobody is.
        var isSpoken = !line.DontSpeak && Actors.Exists(x => speaks.Contains(x.ActorKeyName));
        foreach (var actor in Actors)
        {
            if (actor.DialogueRenderer is DialogueLayeredModelController body)
                body.IsListening = isSpoken && !speaks.Contains(actor.ActorKeyName);
        }
    }

    /// <summary>A close-up shows one face and not half of another; behind it, all are there again.</summary>
    public void HideBehindCloseUp()
    {
        // Without a close-up this is false, and the loop makes all bodies visible again. Several
        // actors in close-up all stay in sight.
        var hasCloseUp = Actors.Exists(IsInCloseUp);
        foreach (var actor in Actors)
        {
            if (actor.DialogueRenderer is DialogueLayeredModelController body)
                body.IsOutOfSight = hasCloseUp && !IsInCloseUp(actor);
        }
    }

    public void SetDrawOrderInFront(string? actorName) => SetDrawOrderAt(actorName, int.MaxValue);

    public void SetDrawOrderInBack(string? actorName) => SetDrawOrderAt(actorName, 0);

    /// <summary>0 is farthest back.</summary>
    public void SetDrawOrderAt(string? actorName, int order)
    {
        // An unknown name changes nothing.
        if (!TryGetActor<DialogueActor>(actorName, out var actor))
            return;
        Actors.Remove(actor);
        // Clamped after the removal, so that Count is the number of the others. With three actors,
        // int.MaxValue becomes 2, which is the end of the two that are left.
        Actors.Insert(Math.Clamp(order, 0, Actors.Count), actor);
        UpdateActorsSorting();
    }

    /// <summary>The camera looks at those who are there, and a little more at who speaks.</summary>
    public void SetAutoCameraFocus()
    {
        // X, Y and Z are the weights of left, center and right. The center starts with 1, so the
        // sum isn't zero on an empty stage. With Ann on the left, Bob on the right and Ann
        // speaking, it becomes (2, 1, 1).
        var weights = new Vector3(0, 1, 0);
        // In a close-up the center alone counts.
        if (!Actors.Exists(IsInCloseUp))
        {
            foreach (var actor in Actors)
                weights += WeightOf(actor);
            if (Presenter.Live()?.CurrentLine is { DontSpeak: false } line)
            {
                // This may create the speaker, which adds to Actors and changes CurrentActor, so
                // it must stay outside the loop over Actors above.
                if (TryGetOrCreateActor<DialogueActor>(line, out var speaker))
                    weights += WeightOf(speaker);
                foreach (var name in line.Speakers ?? [])
                {
                    // The speaker has had the extra weight already and may be named in Speakers
                    // again.
                    if (name != speaker?.ActorKeyName && TryGetActor<DialogueActor>(name, out var other))
                        weights += WeightOf(other);
                }
            }
        }
        Scene.SetFocusWeights(weights.X, weights.Y, weights.Z);

        // An actor without a place, or with one that is cleared, adds nothing.
        static Vector3 WeightOf(DialogueActor actor) => actor.DialogueTransform is not { Destination: { Cleared: false } place } ? default : place.Slot switch
        {
            DialoguePositionSlot.Left => Vector3.UnitX,
            DialoguePositionSlot.Center => Vector3.UnitY,
            DialoguePositionSlot.Right => Vector3.UnitZ,
            _ => default,
        };
    }

    /// <summary>The camera looks here, whoever speaks.</summary>
    public void FocusOverride(float left, float center, float right, bool instant)
    {
        CameraFocusOverride = new(left, center, right);
        Scene.SetFocusWeights(left, center, right);
        if (instant)
            Scene.InstantCameraStateInvalidation();
    }

    /// <summary>The camera stays where it looks now.</summary>
    public void FocusLockOverride()
    {
        // The weights are in force already, so they are just kept as the override and not set
        // again.
        var (left, center, right) = Scene.GetFocusWeights();
        CameraFocusOverride = new(left, center, right);
    }

    public void ClearFocusOverride(bool instant)
    {
        // From here the weights come from the actors and the current line again.
        CameraFocusOverride = null;
        SetAutoCameraFocus();
        if (instant)
            Scene.InstantCameraStateInvalidation();
    }

    /// <summary>
    /// Takes an actor off the stage and out of the records. Null, or one that is destroyed already,
    /// is passed over.
    /// </summary>
    public void DestroyActor(DialogueActor? actor)
    {
        if (actor == null)
            return;
        // Set through the property, so that CurrentActorKey is emptied too.
        if (ReferenceEquals(currentActor, actor))
            CurrentActor = null;
        PlaybackObjects.Remove(actor!.PlaybackId);
        Actors.Remove(actor);
        actor.SceneObject.Destroy();
        // After the removal from Actors: if this one was in close-up, the others come into sight
        // again.
        HideBehindCloseUp();
    }

    public void DestroyActor(string? actorName)
    {
        if (TryGetActor<DialogueActor>(actorName, out var actor))
            DestroyActor(actor);
    }

    public void DestroyActors(IEnumerable<string> names)
    {
        foreach (var name in names)
            DestroyActor(name);
    }

    /// <summary>
    /// The sequence must not read from Actors while it runs, since each removal changes that list
    /// and the enumeration would throw. The result of GetActorsAtPosition is such a sequence and
    /// has to be copied first.
    /// </summary>
    public void DestroyActors(IEnumerable<DialogueActor> actors)
    {
        foreach (var actor in actors)
            DestroyActor(actor);
    }

    /// <summary>
    /// Copied, because DestroyActor removes from the list.
    /// </summary>
    public void DestroyAllActors() => DestroyActors(Actors.ToArray());

    public void DestroyCurrentActor() => DestroyActor(CurrentActor);

    public void DestroyClearedActors() => DestroyActors(Actors.FindAll(static x => x.DialogueTransform is { Destination.Cleared: true }));

    /// <summary>Those who have left the slot count as well.</summary>
    public IEnumerable<DialogueActor> GetActorsAtPosition(DialoguePositionSlot slot, bool ignoreInactive) =>
        Actors.Where(x => x.DialogueTransform?.Destination.Slot == slot && (!ignoreInactive || x.SceneObject.ActiveSelf));

    /// <summary>Whoever stands there fades and leaves, but for the one named.</summary>
    public IEnumerator ClearActorsAt(DialoguePositionSlot slot, float duration, string? excludeActor, RoutineCancellationToken token)
    {
        // Chosen before the fade, so whoever enters the slot during it is left alone.
        var leaving = Actors.FindAll(x => x.DialogueTransform?.Destination is { Cleared: false } place && place.Slot == slot && x.ActorKeyName != excludeActor);
        if (leaving.Count > 0 && duration > 0)
            yield return RunFadeOutForActorsList(leaving, duration, token);
        foreach (var actor in leaving)
        {
            // The fade takes several frames, in which an actor can be destroyed. After a fade, one
            // whose place is still not cleared is passed over and keeps it; with no duration there
            // was no fade, and all of them are cleared here.
            if (actor == null || duration > 0 && actor.DialogueTransform is { Destination.Cleared: false })
                continue;
            actor.DialogueTransform?.Clear();
            // Opaque again, so that the next entrance doesn't start invisible.
            if (actor.DialogueRenderer is { } renderer)
                renderer.Opacity = 1;
            // Whoever left with folded arms comes back without.
            (actor.DialogueRenderer as DialogueLayeredModelController)?.EnqueueDefaultAnimation(0, clearCurrent: true, 1, skippable: false);
        }
    }

    /// <summary>Whoever fades is there at once.</summary>
    public void EndFade(Component actor)
    {
        RenderTextureFadeService.ForceCompleteFade(actor.SceneObject);
        actor.GetComponent<IDialogueActorRenderer>()?.IsVanishing = false;
    }

    /// <summary>
    /// Waits until the current actor's fade has ended; without an actor or renderer it ends at
    /// once.
    /// </summary>
    public IEnumerator RunFadeInForSelectedActors(float duration, RoutineCancellationToken token)
    {
        if (CurrentActor?.DialogueRenderer is { } renderer)
            yield return StartRoutine(renderer.StartFadeInRoutine(duration, token));
    }

    public IEnumerator RunFadeOutForSelectedActors(float duration, RoutineCancellationToken token)
    {
        if (CurrentActor?.DialogueRenderer is { } renderer)
            yield return Presenter!.StartRoutine(renderer.StartFadeOutRoutine(duration, token, null));
    }

    /// <summary>All together.</summary>
    public IEnumerator RunFadeOutForActorsList(IReadOnlyList<DialogueActor> actors, float duration, RoutineCancellationToken token)
    {
        // All fades are started before the first is waited for, so three of half a second take
        // about half a second together. Actors whose place is cleared, or who have no renderer,
        // are left out.
        var fades = new List<Routine>();
        foreach (var actor in actors)
        {
            if (actor is { DialogueTransform.Destination.Cleared: false, DialogueRenderer: { } renderer })
                fades.Add(Presenter!.StartRoutine(renderer.StartFadeOutRoutine(duration, token, null)));
        }
        foreach (var fade in fades)
            yield return fade;
    }
}
