using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The actors of a stage: finds and creates them, fades them in and out, and destroys them.</summary>
public sealed class StageCast(DialogueScenePlaybackController stage)
{
    /// <summary>The narrator has a voice and no actor.</summary>
    private const string Narrator = DialogueScriptConstants.OverrideNameTagNAR;

    /// <summary>By an actor's name, the template from which it was created, where the two differ.</summary>
    private readonly Dictionary<string, string> templateKeys = [];
    private readonly StringPlaybackValue currentActorKey = new("currentActorKey", null);
    private DialogueActor? currentActor;

    public event Action<DialogueActor>? OnActorCreated;

    /// <summary>In drawing order: the last one is in front.</summary>
    public List<DialogueActor> Actors { get; } = [];

    /// <summary>The actor who speaks the next lines.</summary>
    public DialogueActor? CurrentActor
    {
        get => currentActor != null ? currentActor : null;
        set
        {
            if (ReferenceEquals(currentActor, value))
                return;
            currentActor = value;
            CurrentActorKey = value?.ActorKeyName;
        }
    }

    public string? CurrentActorKey { get => currentActorKey.Value; set => currentActorKey.Value = value; }

    internal IPlaybackValue Recorded => currentActorKey;

    /// <summary>The actor, or one of its components.</summary>
    public bool TryGetActor<T>(string? actorName, [NotNullWhen(true)] out T? found) where T : class
    {
        var actor = string.IsNullOrEmpty(actorName) ? null : Actors.Find(x => x != null && x.ActorKeyName == actorName);
        return (found = actor as T ?? actor?.GetComponent<T>()) is not null;
    }

    public bool TryGetActor<T>(DialogueLocalizedLine? line, [NotNullWhen(true)] out T? found) where T : class => TryGetActor(line.GetActorName(), out found);

    public bool TryGetOrCreateActor<T>(string? name, string? templateName, [NotNullWhen(true)] out T? found) where T : class
    {
        found = null;
        if (string.IsNullOrEmpty(name) || name == Narrator)
            return false;
        if (!TryGetActor<DialogueActor>(name, out var actor))
            actor = CreateActor(name, templateName);
        return (found = actor as T ?? actor?.GetComponent<T>()) is not null;
    }

    public bool TryGetOrCreateActor<T>(DialogueLocalizedLine? line, [NotNullWhen(true)] out T? found) where T : class =>
        TryGetOrCreateActor(line.GetActorName(), line.GetActorName(), out found);

    /// <summary>Loads the template of an actor who isn't on stage yet.</summary>
    public Task LoadActorAync(string? actorName, string? asActorKey, string address)
    {
        var template = asActorKey ?? actorName;
        return string.IsNullOrEmpty(template) || template == Narrator || TryGetActor<DialogueActor>(template, out _)
            ? Task.CompletedTask
            : stage.Presenter!.Resources.LoadSingleMissingAssetAsync(template, address, typeof(SceneObject));
    }

    /// <param name="asActorKey">The template's key; without one, the template that this name had the last time.</param>
    /// <returns>None when the template isn't loaded.</returns>
    public DialogueActor? CreateActor(string actorName, string? asActorKey)
    {
        var template = asActorKey ?? templateKeys.GetValueOrDefault(actorName, actorName);
        if (stage.Presenter!.Resources.GetAssetOrDefault<SceneObject>(template) is not { } original)
            return null;
        var scene = stage.Scene;
        var actor = stage.Instantiator.Builder(original).Rename(actorName).SetParent(scene.Transform).Instantiate()?.GetComponent<DialogueActor>();
        if (actor is null)
        {
            stage.Presenter.LogError($"The template '{template}' makes no actor: it needs a {nameof(DialogueActor)} on its root.");
            return null;
        }
        if (template != actorName)
            templateKeys[actorName] = template;

        Actors.Add(actor);
        var id = stage.Recorder.RecordActor(actorName, actor);
        stage.Arrangement.UpdateActorsSorting();
        actor.OnActorCreated(id, actorName);
        foreach (var component in actor.SceneObject.GetComponents<IDialogueSceneObject>())
            component.OnSceneObjectCreated();
        actor.SceneObject.SetLayerDescending(scene.SceneObject.Layer);
        CurrentActor = actor;
        OnActorCreated.Tell(actor, "a new actor");
        return actor;
    }

    public void DestroyActor(DialogueActor? actor)
    {
        if (actor == null)
            return;
        if (ReferenceEquals(currentActor, actor))
            CurrentActor = null;
        stage.Recorder.PlaybackObjects.Remove(actor!.PlaybackId);
        Actors.Remove(actor);
        actor.SceneObject.Destroy();
        stage.Arrangement.HideBehindCloseUp();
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

    public void DestroyActors(IEnumerable<DialogueActor> actors)
    {
        foreach (var actor in actors)
            DestroyActor(actor);
    }

    public void DestroyAllActors() => DestroyActors(Actors.ToArray());

    public void DestroyCurrentActor() => DestroyActor(CurrentActor);

    public void DestroyClearedActors() => DestroyActors(Actors.FindAll(static x => x.DialogueTransform is { Destination.Cleared: true }));

    /// <summary>Includes actors that have left this slot.</summary>
    public IEnumerable<DialogueActor> GetActorsAtPosition(DialoguePositionSlot slot, bool ignoreInactive) =>
        Actors.Where(x => x.DialogueTransform?.Destination.Slot == slot && (!ignoreInactive || x.SceneObject.ActiveSelf));

    /// <summary>Fades out and clears all actors at this slot but one.</summary>
    public IEnumerator ClearActorsAt(DialoguePositionSlot slot, float duration, string? excludeActor, RoutineCancellationToken token)
    {
        var leaving = Actors.FindAll(x => x.DialogueTransform?.Destination is { Cleared: false } place && place.Slot == slot && x.ActorKeyName != excludeActor);
        if (leaving.Count > 0 && duration > 0)
            yield return RunFadeOutForActorsList(leaving, duration, token);
        foreach (var actor in leaving)
        {
            // Destroyed, or called back during the fade.
            if (actor == null || duration > 0 && actor.DialogueTransform is { Destination.Cleared: false })
                continue;
            actor.DialogueTransform?.Clear();
            if (actor.DialogueRenderer is { } renderer)
                renderer.Opacity = 1;
            // An actor who left in a pose comes back without it.
            (actor.DialogueRenderer as DialogueLayeredModelController)?.EnqueueDefaultAnimation(0, clearCurrent: true, 1, skippable: false);
        }
    }

    /// <summary>Ends the actor's fade at once.</summary>
    public void EndFade(Component actor)
    {
        stage.RenderTextureFadeService.ForceCompleteFade(actor.SceneObject);
        actor.GetComponent<IDialogueActorRenderer>()?.IsVanishing = false;
    }

    public IEnumerator RunFadeInForSelectedActors(float duration, RoutineCancellationToken token)
    {
        if (CurrentActor?.DialogueRenderer is { } renderer)
            yield return stage.StartRoutine(renderer.StartFadeInRoutine(duration, token));
    }

    public IEnumerator RunFadeOutForSelectedActors(float duration, RoutineCancellationToken token)
    {
        if (CurrentActor?.DialogueRenderer is { } renderer)
            yield return stage.Presenter!.StartRoutine(renderer.StartFadeOutRoutine(duration, token, null));
    }

    /// <summary>Fades all of them out at the same time. Behind a close-up that goes, the others come into sight.</summary>
    public IEnumerator RunFadeOutForActorsList(IReadOnlyList<DialogueActor> actors, float duration, RoutineCancellationToken token)
    {
        var fades = new List<Routine>();
        foreach (var actor in actors)
        {
            if (actor is { DialogueTransform.Destination.Cleared: false, DialogueRenderer: { } renderer })
                fades.Add(stage.Presenter!.StartRoutine(renderer.StartFadeOutRoutine(duration, token, null)));
        }
        stage.Arrangement.HideBehindCloseUp(duration);
        foreach (var fade in fades)
            yield return fade;
    }
}
