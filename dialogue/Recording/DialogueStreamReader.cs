/*
 * Reads events from the stream that the recorder writes to, and passes them to the recorder's
 * callbacks. A replay begins with SetupStartingReplayStreamAtPosition; after that
 * ContinueFromRecording calls ReadNextEvent again and again, each time with the position at an
 * event's code. Every read moves the shared position on, and once it reaches the end the story is
 * live again. Snapshots are handed out to the participants one by one, each through a scope over
 * its own part.
 */
using System.Globalization;
using System.Text;

namespace Nightlore;

/// <summary>Reads a story's recording back, from a snapshot to its end.</summary>
public sealed class DialogueStreamReader(DialogueRunnerRecorder recorder, Stream stream) : IDisposable
{
    /// <summary>
    /// The stream stays open when the reader is disposed, since the recorder owns it and disposes
    /// it last.
    /// </summary>
    private readonly BinaryReader reader = new(stream, Encoding.UTF8, leaveOpen: true);

    /// <summary>The participants that are restored already: within one replay only the first snapshot counts.</summary>
    private readonly HashSet<int> snapshotWasRead = [];

    public DialogueRunnerRecorder ScriptPlayer { get; } = recorder;

    /// <summary>Where the present replay began.</summary>
    public long PlaybackPosition { get; private set; }

    public long Position
    {
        get => stream.Position;
        set => stream.Position = value;
    }

    /// <summary>
    /// The code isn't checked here; ReadNextEvent throws for one it doesn't know.
    /// </summary>
    public DialogueEventFormat BeginReadEvent() => (DialogueEventFormat)reader.ReadInt16();
    public bool ReadBoolean() => reader.ReadBoolean();
    public string ReadString() => reader.ReadString();
    public short ReadInt16() => reader.ReadInt16();
    public int ReadInt32() => reader.ReadInt32();
    public long ReadInt64() => reader.ReadInt64();
    public float ReadSingle() => reader.ReadSingle();
    public double ReadDouble() => reader.ReadDouble();
    public decimal ReadDecimal() => reader.ReadDecimal();
    public byte ReadByte() => reader.ReadByte();
    public byte[] ReadBytes(int count) => reader.ReadBytes(count);
    public char ReadChar() => reader.ReadChar();
    public char[] ReadChars(int count) => reader.ReadChars(count);
    public int Read(byte[] buffer, int index, int count) => reader.Read(buffer, index, count);
    public int Read(char[] buffer, int index, int count) => reader.Read(buffer, index, count);
    public int Read(Span<byte> buffer) => reader.Read(buffer);
    public int Read(Span<char> buffer) => reader.Read(buffer);
    public PropertyName ReadPropertyName() => new(reader.ReadInt32());
    /// <summary>
    /// Gives an empty string for an id whose text was never stored with GetPropertyName; the
    /// recorder logs an error then.
    /// </summary>
    public string ReadPropertyNameString() => TryGetPropertyNameString(ReadPropertyName(), out var text) ? text! : "";
    public bool TryGetPropertyNameString(PropertyName name, out string? text) => ScriptPlayer.TryGetPropertyNameString(name, out text);

    public void GotoMemoryStreamPositionUnsafe(long position)
    {
        // The end itself is refused too: there is no event to read there. Whether an event starts
        // at the place isn't checked, so callers must pass a place that was recorded.
        if (position < 0 || position >= stream.Length)
            throw new ArgumentOutOfRangeException(nameof(position), position.ToString(CultureInfo.InvariantCulture) + " is not in the memory");
        stream.Position = position;
    }

    public void SetupStartingReplayStreamAtPosition(long position)
    {
        // Goes first, so a place that is refused leaves the state of the present replay as it was.
        GotoMemoryStreamPositionUnsafe(position);
        PlaybackPosition = position;
        // Lets the participants be restored again, from the first snapshot of this new replay.
        snapshotWasRead.Clear();
    }

    /// <summary>Reads the next event and passes it to the recorder's listeners.</summary>
    /// <returns>Whether a component now presents something, after which the story asks again.</returns>
    internal bool ReadNextEvent()
    {
        var player = ScriptPlayer;
        // Events that take no time return false, and the caller's loop reads on at once. Lines,
        // options and commands return true, and the loop stops unless more was asked for
        // meanwhile.
        switch (BeginReadEvent())
        {
            case DialogueEventFormat.DialogueStart:
                LogPlayback("Dialogue Start");
                player.OnStartDialogue?.Invoke();
                return false;
            case DialogueEventFormat.DialogueComplete:
                LogPlayback("Dialogue Complete");
                player.OnCompleteDialogue?.Invoke();
                return false;
            case DialogueEventFormat.StartNode:
                var started = ReadString();
                LogPlayback($"Start Node {started}");
                // Set before the callback, so that listeners already see the new node.
                player.LastVisibleNodeName = started;
                player.OnStartNode?.Invoke(started);
                return false;
            case DialogueEventFormat.CompleteNode:
                var completed = ReadString();
                LogPlayback($"Complete Node {completed}");
                player.OnCompleteNode?.Invoke(completed);
                return false;
            case DialogueEventFormat.Line:
                var (id, substitutions) = DialogueScriptReaderUtility.ReadLineInternal(this);
                LogPlayback($"Line {id}");
                player.LastVisibleLineId = id;
                player.OnRunPlaybackLine?.Invoke(id, substitutions);
                return true;
            case DialogueEventFormat.OptionSelected:
                var options = DialogueScriptReaderUtility.ReadScriptOptionSelected(this, player);
                LogPlayback($"Option Selected {options.SelectedOption}");
                player.OnOptions?.Invoke(options);
                return true;
            case DialogueEventFormat.Snapshot:
                ReadSnapshot();
                return false;
            case DialogueEventFormat.Command:
                player.OnCommand?.Invoke(ReadString());
                return true;
            default:
                // The two bytes of the code are read already, so they are taken off to name the
                // place where it began: at 42 the message says 40.
                throw new InvalidDataException($"The story's recording is broken at {stream.Position - sizeof(short)}.");
        }
    }

    public void ReadSnapshot()
    {
        // Read from left to right, as WriteSnapshot wrote them. The length is used for the log
        // alone; the participants' own lengths lead through the data.
        var (index, length, count) = (ReadInt32(), ReadInt64(), ReadInt32());
        LogPlayback($"Snapshot sz={length}, ids={count}");
        ScriptPlayer.PlaybackObjectReadStartedHandler?.Invoke(count);
        // Goes to all present participants, also those that the snapshot doesn't hold. The copy
        // lets a callback add or remove some.
        foreach (var entry in ScriptPlayer.ReplayHandlerEntries.Values.ToArray())
            entry.OnStartedRead?.Invoke();

        // The count is that of the recording, so parts of participants that have since gone are
        // still stepped over.
        for (var i = 0; i < count; i++)
            ReadParticipant(ReadInt32(), index);

        ScriptPlayer.PlaybackObjectReadCompletedHandler?.Invoke();
        // Runs after the last part was read, so a participant may rely here on the others having
        // had their turn.
        foreach (var entry in ScriptPlayer.ReplayHandlerEntries.Values.ToArray())
            entry.OnCompletedRead?.Invoke();
    }

    /// <summary>Null, and the part is skipped, for participants that are restored already or gone.</summary>
    public SnapshotReaderScope? SnapshotObjectReadScope(int id, int replayIndex, bool force)
    {
        // Must be read in either case, as it stands between the id and the data. To skip, it is
        // added to the position: with 40 bytes of data from 108 on, the next id is at 148.
        var length = ReadInt64();
        if (ScriptPlayer.ReplayHandlerEntries.ContainsKey(id) && (force || !snapshotWasRead.Contains(id)))
            return new(id, this, replayIndex, length);
        stream.Position += length;
        return null;
    }

    /// <summary>A participant that fails doesn't keep the others from being restored.</summary>
    private void ReadParticipant(int id, int index)
    {
        using var scope = SnapshotObjectReadScope(id, index, force: false);
        // Comes after the scope was asked for, which would otherwise find the id here and skip the
        // part. It comes before the reading, so a participant that fails isn't tried again at a
        // later snapshot of this replay.
        snapshotWasRead.Add(id);
        if (scope is null)
            return;
        try
        {
            ScriptPlayer.ReplayHandlerEntries[id].Reader?.Invoke(scope);
        }
        catch (Exception e)
        {
            Engine.Log.Exception(e, $"'{ScriptPlayer.NameOf(id)}' going back to an earlier line");
        }
    }

    public void LogPlayback(string message)
    {
        // The position shown is how far reading has got, not where the event began.
        if (ScriptPlayer.Logging)
            ScriptPlayer.Presenter?.Log(ScriptPlayer.DebugLogShowStreamPosition ? $"{message} {stream.Position}/{stream.Length}" : message);
    }

    public void Dispose() => reader.Dispose();
}
