/*
 * Writes one participant's part of a snapshot as a length of eight bytes followed by the data. The
 * length is unknown at first, so the constructor reserves its place and Dispose fills it in; the
 * scope must therefore be disposed before anything else is written. Playback values go into tracks
 * of the recorder instead, under the index of the newest snapshot.
 */
namespace Nightlore;

/// <summary>One participant's part of a snapshot, while it is written.</summary>
public sealed class SnapshotWriterScope : IDisposable
{
    private readonly long writeBytesPosition;

    internal SnapshotWriterScope(int id, DialogueStreamWriter writer, int replayTrackIndex)
    {
        (Id, Writer, ReplayTrackIndex) = (id, writer, replayTrackIndex);
        writeBytesPosition = writer.Position;
        // Has to be a long: Dispose overwrites exactly these eight bytes.
        writer.Write(0L);
    }

    public int Id { get; }
    public DialogueStreamWriter Writer { get; }
    public DialogueRunnerRecorder Recorder => Writer.ScriptPlayer;
    public int ReplayTrackIndex { get; }

    public long Position
    {
        get => Writer.Position;
        set => Writer.Position = value;
    }

    public void Write(string value) => Writer.Write(value);
    public void Write(int value) => Writer.Write(value);
    public void Write(bool value) => Writer.Write(value);
    public void Write(float value) => Writer.Write(value);
    public void Write(long value) => Writer.Write(value);
    public void Write(decimal value) => Writer.Write(value);
    public void Write(byte value) => Writer.Write(value);
    public void Write(short value) => Writer.Write(value);
    public void Write(char value) => Writer.Write(value);
    public void Write(char[] value) => Writer.Write(value);
    public void Write(byte[] value) => Writer.Write(value);
    public void WritePropertyName(string name) => Writer.WritePropertyName(name);
    public void Write(PropertyName name) => Writer.Write(name);
    public PropertyName GetPropertyName(string name) => Writer.GetPropertyName(name);
    public bool TryGetPropertyNameString(PropertyName name, out string? text) => Writer.TryGetPropertyNameString(name, out text);

    /// <summary>Kept beside the recording, and only when it has changed since.</summary>
    public void WritePlaybackValue(IPlaybackValue value)
    {
        value.Runner = Recorder.Runner;
        var track = Recorder.GetOrCreateReplayValuesTrack(Id, value.Key);
        // An unchanged value adds no entry, which is why the reader searches back for an earlier
        // one.
        if (track.Count > 0 && value.IsCurrentEqual(track.GetValueAtIndex(track.Count - 1)))
            return;

        var index = Recorder.ReplayTrackCount - 1;
        // The index is taken if another value with this key was stored in the same snapshot.
        if (!track.TryAdd(index, value.ClonedValue))
        {
            var message = $"{Recorder.NameOf(Id)}:{value}@{index}";
            Recorder.Presenter?.LogError(message);
            throw new InvalidOperationException($"{message}: two values of one participant are called '{value.Key}'.");
        }
        value.ReplayIndex = index;
    }

    public void Dispose()
    {
        // If the part began at 100 and ends at 128, this writes 20 at 100 and returns to 128, so
        // that the next part is appended behind it.
        var end = Writer.Position;
        Writer.Position = writeBytesPosition;
        Writer.Write(end - writeBytesPosition - sizeof(long));
        Writer.Position = end;
    }
}
