using Nightlore.Engine;

namespace Nightlore;

/// <summary>Who takes part in snapshots, and how.</summary>
public sealed class ReplayRecorderEntry
{
    public required int Id { get; init; }
    public required string Name { get; init; }
    public required DialogueRunnerRecorder Recorder { get; init; }
    public SceneObject? Owner { get; init; }
    public Action<SnapshotWriterScope>? Writer { get; set; }
    public Action<SnapshotReaderScope>? Reader { get; set; }
    public Action? OnStartedRead { get; set; }
    public Action? OnCompletedRead { get; set; }
}

/// <summary>What a participant keeps of its registration. Empty while nothing is recorded; then all that is set on it counts for nothing.</summary>
public readonly record struct ReplayRecorderHandler(int Id, string? Name, DialogueRunnerRecorder? Recorder)
{
    public bool IsValid => Entry is not null;

    private ReplayRecorderEntry? Entry => Recorder?.ReplayHandlerEntries.GetValueOrDefault(Id);

    public ReplayRecorderHandler OnWrite(Action<SnapshotWriterScope>? write)
    {
        Entry?.Writer = write;
        return this;
    }

    public ReplayRecorderHandler OnRead(Action<SnapshotReaderScope>? read)
    {
        Entry?.Reader = read;
        return this;
    }

    public ReplayRecorderHandler OnStartedRead(Action? started)
    {
        Entry?.OnStartedRead = started;
        return this;
    }

    public ReplayRecorderHandler OnCompletedRead(Action? completed)
    {
        Entry?.OnCompletedRead = completed;
        return this;
    }
}

/// <summary>Writes a part of a participant, such as the face of an actor.</summary>
public interface IDialogueComponentSnapshotHandler
{
    void ReadSnapshot(SnapshotReaderScope scope);
    void WriteSnapshot(SnapshotWriterScope scope);
}
