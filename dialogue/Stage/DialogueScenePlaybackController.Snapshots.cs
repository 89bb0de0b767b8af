using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the stage tells the recorder, so that the story can go back to an earlier line.</summary>
public sealed partial class DialogueScenePlaybackController
{
    private readonly PlaybackValue<Sprite?> background = new("background", null);
    private readonly FloatPlaybackValue backgroundOpacity = new("backgroundOpacity", 0);

    /// <summary>How the place lies on the stage, and what brings the next one there that is still to come.</summary>
    private readonly PlaybackValue<(FramePlacing Placing, Action? Arrive)> placing = new("placing", default);
    private readonly StringPlaybackValue currentActorKey = new("currentActorKey", null);
    private readonly StringPlaybackValue actorAlwaysOnTop = new("actorAlwaysOnTop", null);
    private readonly FloatPlaybackValue noiseScalor = new("noiseScalor", 1);
    private readonly PlaybackValue<NoiseProfile?> noiseSettings = new("noiseSettings", null);
    private readonly PlaybackValue<Vector3?> cameraFocusOverride = new("cameraFocusOverride", null);
    private readonly Dictionary<string, int> replayIds = [];
    private readonly HashSet<int> notInSnapshot = [];

    /// <summary>As they were drawn, back to front.</summary>
    private readonly PlaybackValue<string[]> drawingOrder = new("drawingOrder", []);
    private bool isOrderLeft;

    public ReplayRecorderHandler RecorderHandler { get; set; }

    /// <summary>Actors by the ids under which the recorder knows them.</summary>
    public Dictionary<int, DialogueActor> PlaybackObjects { get; } = [];

    public string? CurrentActorKey { get => currentActorKey.Value; set => currentActorKey.Value = value; }

    /// <summary>Who is drawn in front of all others.</summary>
    public string? ActorAlwaysOnTop
    {
        get => actorAlwaysOnTop.Value;
        set
        {
            actorAlwaysOnTop.Value = value;
            UpdateActorsSorting();
        }
    }

    /// <summary>Weights of the left, center and right place while a script holds the camera. Going back in the story leaves them.</summary>
    public Vector3? CameraFocusOverride { get => cameraFocusOverride.Value; set => cameraFocusOverride.Value = value; }

    public Sprite? Background { get => background.Value; set => background.Value = value; }
    public float BackgroundOpacity { get => backgroundOpacity.Value; set => backgroundOpacity.Value = value; }

    private IPlaybackValue[] StageValues => [actorAlwaysOnTop, background, backgroundOpacity, placing, noiseSettings, noiseScalor, currentActorKey, drawingOrder];

    public void SnapshotSceneWriteHandler(SnapshotWriterScope writer)
    {
        placing.Value = (Scene.BackgroundFrame?.Placing ?? default, arrive);
        drawingOrder.Value = [.. Actors.Select(static x => x.ActorKeyName)];
        foreach (var value in StageValues)
            value.Write(writer);
    }

    /// <summary>Comes before the actors, so that one who is made here finds its own part.</summary>
    public void SnapshotSceneReadHandler(SnapshotReaderScope reader)
    {
        // Here, and not at the start of each snapshot: later ones in the same telling put nobody back.
        notInSnapshot.UnionWith(PlaybackObjects.Keys);
        foreach (var value in StageValues)
            value.Read(reader);
        Scene.SetNoiseSettings(noiseSettings.Value);
        Scene.SetNoiseScalor(noiseScalor.Value);
        UpdateBackgroundFromSnapshot();

        var key = CurrentActorKey;
        if (key is null)
            CurrentActor = null;
        else if (TryGetOrCreateActor<DialogueActor>(key, null, out var actor))
        {
            CurrentActor = actor;
            Log($"Playback with new selected actors {actor.SceneObject.Name}");
        }
        isOrderLeft = true;
    }

    public void ActorWriteSnapshot(SnapshotWriterScope writer)
    {
        if (!PlaybackObjects.TryGetValue(writer.Id, out var actor))
            return;
        // An empty part means that nobody of this name was on stage.
        writer.Write(actor.DialogueRenderer is { IsVanishing: false } body ? body.Opacity : 0);
        foreach (var component in actor.SceneObject.GetComponents<IDialogueComponentSnapshotHandler>())
            component.WriteSnapshot(writer);
    }

    public void ActorReadSnapshot(SnapshotReaderScope reader)
    {
        if (reader.BytesWritten == 0 || Recall(reader.Id) is not { } actor)
            return;
        notInSnapshot.Remove(reader.Id);
        EndFade(actor);
        var opacity = reader.ReadSingle();
        if (actor.DialogueRenderer is { } renderer)
            renderer.Opacity = opacity;
        foreach (var component in actor.SceneObject.GetComponents<IDialogueComponentSnapshotHandler>())
            component.ReadSnapshot(reader);
    }

    public void UpdateBackgroundFromSnapshot()
    {
        (arrive, _) = (null, ++backgroundChanges);
        Scene.EndBackgroundFades();
        Scene.SetBackgroundSprite(Background);
        Scene.BackgroundFrame?.Placing = placing.Value.Placing;
        placing.Value.Arrive?.Invoke();
        Scene.SetBackgroundAlpha(BackgroundOpacity);
    }

    private void JoinRecorder(DialogueScriptPresenterBase presenter)
    {
        RecorderHandler = presenter
            .CreateReplayRecorderHandler(nameof(DialogueScenePlaybackController), SceneObject, SnapshotSceneWriteHandler, SnapshotSceneReadHandler)
            .OnCompletedRead(SnapshotSceneReadCompletedHandler);
        presenter.CreateReplayRecorderHandler(nameof(DialogueScene), SceneObject, WritePicture, ReadPicture).OnCompletedRead(PutBackObjects);
    }

    /// <summary>Whoever came later has not come yet, and will come as they did.</summary>
    private void SnapshotSceneReadCompletedHandler()
    {
        foreach (var id in notInSnapshot)
        {
            if (PlaybackObjects.TryGetValue(id, out var actor))
                DestroyActor(actor);
        }
        notInSnapshot.Clear();
        if (!isOrderLeft)
            return;
        isOrderLeft = false;
        Actors.Sort((a, b) => Array.IndexOf(drawingOrder.ReplayValue, a.ActorKeyName).CompareTo(Array.IndexOf(drawingOrder.ReplayValue, b.ActorKeyName)));
        UpdateActorsSorting();
    }

    /// <summary>Who was destroyed since comes back, and takes the word from nobody.</summary>
    private DialogueActor? Recall(int id)
    {
        if (PlaybackObjects.TryGetValue(id, out var actor))
            return actor;
        var speaker = CurrentActor;
        actor = CreateActor(replayIds.First(x => x.Value == id).Key, null);
        CurrentActor = speaker;
        return actor;
    }

    /// <summary>A name keeps its id when its actor goes and comes again. 0 while nothing is recorded.</summary>
    private int RecordActor(string actorName, DialogueActor actor)
    {
        if (!replayIds.TryGetValue(actorName, out var id))
        {
            var handler = Presenter!.CreateReplayRecorderHandler(actorName, SceneObject, ActorWriteSnapshot, ActorReadSnapshot);
            if (!handler.IsValid)
                return 0;
            replayIds[actorName] = id = handler.Id;
        }
        PlaybackObjects[id] = actor;
        return id;
    }
}
