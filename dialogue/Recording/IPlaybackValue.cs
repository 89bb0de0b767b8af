namespace Nightlore;

/// <summary>
/// State of a component that must look right when the story is replayed from an earlier line: it has a copy for the live story
/// and one for the replay.
/// </summary>
public interface IPlaybackValue
{
    /// <summary>Unique among the values of one participant.</summary>
    string Key { get; }
    object? ClonedValue { get; }

    /// <summary>The snapshot for which it was last kept, or -1.</summary>
    int ReplayIndex { get; set; }
    object? ReplayValue { get; set; }
    void Write(SnapshotWriterScope scope);
    void Read(SnapshotReaderScope scope);
    bool IsCurrentEqual(object? other);

    /// <summary>Whose story decides which copy counts. Set by the first snapshot.</summary>
    DialoguePresenterRunner? Runner { get; set; }
}
