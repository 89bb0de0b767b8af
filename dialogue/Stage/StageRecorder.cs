namespace Nightlore;

/// <summary>Writes a stage into the recorder's snapshots, and restores it when the reader goes back to an earlier line.</summary>
public sealed class StageRecorder(DialogueScenePlaybackController stage)
{
    private readonly Dictionary<string, int> replayIds = [];
    private readonly HashSet<int> notInSnapshot = [];
    private bool isOrderLeft;

    public ReplayRecorderHandler RecorderHandler { get; private set; }

    /// <summary>Actors by the ids under which the recorder keeps them.</summary>
    public Dictionary<int, DialogueActor> PlaybackObjects { get; } = [];

    private IEnumerable<IPlaybackValue> Values => [.. stage.Arrangement.Recorded, .. stage.Background.Recorded, .. stage.Cameras.Recorded, stage.Cast.Recorded];

    internal void Join(DialogueScriptPresenterBase presenter)
    {
        RecorderHandler = presenter
            .CreateReplayRecorderHandler(nameof(DialogueScenePlaybackController), stage.SceneObject, SnapshotSceneWriteHandler, SnapshotSceneReadHandler)
            .OnCompletedRead(SnapshotSceneReadCompletedHandler);
        presenter.CreateReplayRecorderHandler(nameof(DialogueScene), stage.SceneObject, stage.Picture.Write, stage.Picture.Read)
            .OnCompletedRead(stage.Picture.PutBackObjects);
    }

    /// <summary>A name keeps its id when its actor is destroyed and created again.</summary>
    /// <returns>0 while nothing is recorded.</returns>
    internal int RecordActor(string actorName, DialogueActor actor)
    {
        if (!replayIds.TryGetValue(actorName, out var id))
        {
            var handler = stage.Presenter!.CreateReplayRecorderHandler(actorName, stage.SceneObject, ActorWriteSnapshot, ActorReadSnapshot);
            if (!handler.IsValid)
                return 0;
            replayIds[actorName] = id = handler.Id;
        }
        PlaybackObjects[id] = actor;
        return id;
    }

    private void SnapshotSceneWriteHandler(SnapshotWriterScope writer)
    {
        stage.Background.WritePlacing();
        stage.Arrangement.WriteOrder();
        foreach (var value in Values)
            value.Write(writer);
    }

    /// <summary>Comes before the actors, so that an actor who is created here finds its own part of the snapshot.</summary>
    private void SnapshotSceneReadHandler(SnapshotReaderScope reader)
    {
        // Here, and not at the start of each snapshot: later ones of the same replay restore no actors.
        notInSnapshot.UnionWith(PlaybackObjects.Keys);
        foreach (var value in Values)
            value.Read(reader);
        stage.Cameras.UpdateNoiseFromSnapshot();
        stage.Background.UpdateBackgroundFromSnapshot();

        var key = stage.Cast.CurrentActorKey;
        if (key is null)
            stage.Cast.CurrentActor = null;
        else if (stage.Cast.TryGetOrCreateActor<DialogueActor>(key, null, out var actor))
        {
            stage.Cast.CurrentActor = actor;
            stage.Presenter!.Log($"Playback with new selected actors {actor.SceneObject.Name}");
        }
        isOrderLeft = true;
    }

    /// <summary>Destroys actors who came after this moment; the story will bring them again.</summary>
    private void SnapshotSceneReadCompletedHandler()
    {
        foreach (var id in notInSnapshot)
        {
            if (PlaybackObjects.TryGetValue(id, out var actor))
                stage.Cast.DestroyActor(actor);
        }
        notInSnapshot.Clear();
        if (!isOrderLeft)
            return;
        isOrderLeft = false;
        stage.Arrangement.RestoreOrder();
    }

    private void ActorWriteSnapshot(SnapshotWriterScope writer)
    {
        // An empty part means that no actor of this name was on stage.
        if (!PlaybackObjects.TryGetValue(writer.Id, out var actor))
            return;
        writer.Write(actor.DialogueRenderer is { IsVanishing: false } body ? body.Opacity : 0);
        foreach (var component in actor.SceneObject.GetComponents<IDialogueComponentSnapshotHandler>())
            component.WriteSnapshot(writer);
    }

    private void ActorReadSnapshot(SnapshotReaderScope reader)
    {
        if (reader.BytesWritten == 0 || Recall(reader.Id) is not { } actor)
            return;
        notInSnapshot.Remove(reader.Id);
        stage.Cast.EndFade(actor);
        var opacity = reader.ReadSingle();
        if (actor.DialogueRenderer is { } renderer)
            renderer.Opacity = opacity;
        foreach (var component in actor.SceneObject.GetComponents<IDialogueComponentSnapshotHandler>())
            component.ReadSnapshot(reader);
    }

    /// <summary>Creates an actor who has been destroyed since anew, without making it the current one.</summary>
    private DialogueActor? Recall(int id)
    {
        if (PlaybackObjects.TryGetValue(id, out var actor))
            return actor;
        var speaker = stage.Cast.CurrentActor;
        actor = stage.Cast.CreateActor(replayIds.First(x => x.Value == id).Key, null);
        stage.Cast.CurrentActor = speaker;
        return actor;
    }
}
