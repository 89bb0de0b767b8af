/*
 * Gives one participant access to its own stretch of a snapshot, bounded by the start position and
 * the number of bytes written. Plain values are read from the stream in the order in which they
 * were written. Playback values take no bytes there: they come from the recorder's tracks, looked
 * up by participant, key and snapshot index. Disposing the scope moves the stream to the end of
 * the stretch.
 */
namespace Nightlore;

/// <summary>One participant's part of a snapshot, while it is read.</summary>
public sealed class SnapshotReaderScope : IDisposable
{
    internal SnapshotReaderScope(int id, DialogueStreamReader reader, int replayTrackIndex, long bytesWritten)
    {
        (Id, Reader, ReplayTrackIndex, BytesWritten) = (id, reader, replayTrackIndex, bytesWritten);
        // The reader must already stand behind the length that the writer scope puts in front,
        // since BytesWritten doesn't count those eight bytes.
        StartPosition = reader.Position;
    }

    public int Id { get; }
    public DialogueStreamReader Reader { get; }
    public DialogueRunnerRecorder Recorder => Reader.ScriptPlayer;
    public int ReplayTrackIndex { get; }
    public long StartPosition { get; }
    public long BytesWritten { get; }

    public long Position
    {
        get => Reader.Position;
        set => Reader.Position = value;
    }

    public bool ReadBoolean() => Reader.ReadBoolean();
    public string ReadString() => Reader.ReadString();
    public short ReadInt16() => Reader.ReadInt16();
    public int ReadInt32() => Reader.ReadInt32();
    public long ReadInt64() => Reader.ReadInt64();
    public float ReadSingle() => Reader.ReadSingle();
    public double ReadDouble() => Reader.ReadDouble();
    public decimal ReadDecimal() => Reader.ReadDecimal();
    public byte ReadByte() => Reader.ReadByte();
    public byte[] ReadBytes(int count) => Reader.ReadBytes(count);
    public char ReadChar() => Reader.ReadChar();
    public char[] ReadChars(int count) => Reader.ReadChars(count);
    public PropertyName ReadPropertyName() => Reader.ReadPropertyName();
    public string ReadPropertyNameString() => Reader.ReadPropertyNameString();
    public bool TryGetPropertyNameString(PropertyName name, out string? text) => Reader.TryGetPropertyNameString(name, out text);

    /// <summary>Restores the value of this snapshot: the last one that was kept until then.</summary>
    public void ReadPlaybackValue(IPlaybackValue value)
    {
        value.Runner = Recorder.Runner;
        // Without a track, or with entries from later snapshots only, ReplayValue stays as it was.
        if (!Recorder.TryGetReplayValuesTrack(Id, value.Key, out var track))
            return;
        // Searches backwards, relying on ascending keys: with entries at 0, 3 and 7 and a
        // ReplayTrackIndex of 5, it skips 7 and takes 3.
        for (var i = track!.Count - 1; i >= 0; i--)
        {
            if (track.GetKeyAtIndex(i) > ReplayTrackIndex)
                continue;
            value.ReplayValue = track.GetValueAtIndex(i);
            return;
        }
    }

    /// <summary>Goes to the end of this part, so that a component that reads too much or too little spoils only its own part.</summary>
    public void Dispose()
    {
        var end = StartPosition + BytesWritten;
        if (Reader.Position == end)
            return;
        Recorder.Presenter?.LogError($"Snapshot {Id} was not read correctly. Expected to be at {end} but was at {Reader.Position}");
        Reader.Position = end;
    }
}
