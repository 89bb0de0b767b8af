/*
 * Appends a story's events to one memory stream and plays them back from it. Writer and reader
 * share that stream, and its position decides the mode: at the end the story is live and the
 * Record methods append; before the end they do nothing, and ContinueFromRecording reads events
 * until one is presented or the end is reached. The places of nodes, lines and snapshots are kept
 * in lists beside the stream, so that a replay can begin at a snapshot near a line or node.
 * Participants join through CreateReplayRecorderHandler, and their writers are called when a
 * snapshot is taken.
 */
using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Writes down in memory what a story does, with snapshots of the screen between its lines, and replays it from an earlier line.
/// The story itself is never wound back: at the end of the recording it goes on where it was.
/// </summary>
public sealed partial class DialogueRunnerRecorder : IDisposable
{
    private readonly MemoryStream stream = new();
    private readonly DialogueStreamWriter writer;
    private readonly DialogueStreamReader reader;
    private readonly List<IDToStreamPosition> nodeEventLocations = [];
    private readonly List<IDToStreamPosition> lineEventLocations = [];
    /// <summary>
    /// Ascending, because snapshots are appended; the binary searches for the closest one rely on
    /// that.
    /// </summary>
    private readonly List<long> snapshotPositions = [];
    /// <summary>
    /// From a property name's id back to its text, as the id alone can't give it.
    /// </summary>
    private readonly Dictionary<int, string> propertyNameToString = [];
    private int playbackIds;
    private bool initialized;
    /// <summary>
    /// True while ContinueFromRecording runs its loop. A call from within then just sets wantsMore,
    /// and the loop reads on instead of nesting.
    /// </summary>
    private bool isReading;
    private bool wantsMore;
    /// <summary>
    /// Makes IsLive false even at the end of the stream, so nothing is recorded while a recorded
    /// line is being made.
    /// </summary>
    private bool isMakingLine;

    private readonly record struct IDToStreamPosition(string Id, long Position);

    public DialogueRunnerRecorder(DialoguePresenterRunner runner)
    {
        Runner = runner;
        writer = new(this, stream);
        reader = new(this, stream);
    }

    public DialoguePresenterRunner Runner { get; }
    public DialogueScriptPresenterBase? Presenter => Runner.Presenter.Live();
    public bool Enabled { get; set; } = true;
    public bool Logging { get; set; }
    public bool DebugLogShowStreamPosition { get; set; }

    /// <summary>How many events were written.</summary>
    public int WriteCount { get; internal set; }

    /// <summary>How many snapshots were taken.</summary>
    public int ReplayTrackCount { get; private set; }
    /// <summary>
    /// Set both by recording and by replay, so going back starts from what was shown last. While it
    /// is empty, GotoPreviousLine counts from the last recorded line.
    /// </summary>
    public string LastVisibleLineId { get; internal set; } = "";
    public string LastVisibleNodeName { get; internal set; } = "";
    public long PlaybackStartedAtFrame { get; private set; }

    /// <summary>The story itself plays, rather than its recording.</summary>
    public bool IsLive => !Enabled || stream.Position == stream.Length && !isMakingLine;
    public bool IsPlayback => !IsLive;

    public Func<string, string[], DialogueLocalizedLine>? GetLocalizedLineFunc { get; private set; }
    public Func<IEnumerator, Routine>? StartRoutineFunc { get; private set; }
    public List<int> ReplayHandlerIds { get; } = [];
    public Dictionary<int, ReplayRecorderEntry> ReplayHandlerEntries { get; } = [];

    public Action? OnStartDialogue { get; set; }
    public Action? OnCompleteDialogue { get; set; }
    public Action<string>? OnStartNode { get; set; }
    public Action<string>? OnCompleteNode { get; set; }
    public Action<string, string[]>? OnRunPlaybackLine { get; set; }
    public Action<DialogueOptionPlaybackState>? OnOptions { get; set; }
    public Action<string>? OnCommand { get; set; }
    public Action? OnBeforeRunPlaybackLine { get; set; }
    public Action? OnStartPlayback { get; set; }

    /// <summary>Called when the recording is at its end and no component presents anything: the story itself goes on.</summary>
    public Action? OnPlaybackEnded { get; set; }
    public Action<int>? PlaybackObjectReadStartedHandler { get; set; }
    public Action? PlaybackObjectReadCompletedHandler { get; set; }

    /// <summary>
    /// False during a replay: replayed steps pass through the same story code, and writing them
    /// would overwrite the recording in the middle.
    /// </summary>
    private bool CanRecord => Enabled && IsLive;

    public void Initialize(Func<IEnumerator, Routine> startRoutine, Func<string, string[], DialogueLocalizedLine> getLocalizedLine)
    {
        if (initialized)
            return;
        // The first call wins; later ones change nothing.
        initialized = true;
        (StartRoutineFunc, GetLocalizedLineFunc) = (startRoutine, getLocalizedLine);
    }

    public void RecordDialogueStart() => Record(DialogueEventFormat.DialogueStart, "Dialogue Start");

    public void RecordDialogueComplete() => Record(DialogueEventFormat.DialogueComplete, "Dialogue Complete");

    public void RecordNodeStartAndSnapshots(string node)
    {
        if (!CanRecord)
            return;
        // The snapshot must come before the node's event, as a replay of the node looks for the
        // last snapshot before its place. With snapshots at 0 and 100 and the node at 180, it
        // finds the one at 100.
        RecordSnapshot();
        LastVisibleNodeName = node;
        nodeEventLocations.Add(new(node, stream.Position));
        writer.BeginWriteEvent(DialogueEventFormat.StartNode);
        writer.Write(node);
        writer.LogRecording($"Node {node}");
    }

    public void RecordNodeComplete(string node)
    {
        if (!CanRecord)
            return;
        writer.BeginWriteEvent(DialogueEventFormat.CompleteNode);
        writer.Write(node);
        writer.LogRecording($"Node {node} Complete");
    }

    public void RecordLine(string id, string[] substitutions)
    {
        if (!CanRecord)
            return;
        LastVisibleLineId = id;
        // Taken before the event is written, so it is the place of the event's code and not of its
        // data.
        lineEventLocations.Add(new(id, stream.Position));
        writer.BeginWriteEvent(DialogueEventFormat.Line);
        RecordLineNoHeader(id, substitutions);
    }

    /// <summary>
    /// Writes id, count and values in the order in which ReadLineInternal reads them. Options use
    /// it too, for a line inside their own event, which is why it writes no code.
    /// </summary>
    public void RecordLineNoHeader(string id, string[] substitutions)
    {
        if (!CanRecord)
            return;
        writer.Write(id);
        writer.Write(substitutions.Length);
        foreach (var value in substitutions)
            writer.Write(value);
    }

    public void RecordOptionSelected(DialogueOptionPlayback[] options, int selected)
    {
        if (!CanRecord)
            return;
        // ReadScriptOptionSelected reads the fields back in this same order, so a change here
        // needs the same change there. There are no field names or marks in the stream to find the
        // way by.
        writer.BeginWriteEvent(DialogueEventFormat.OptionSelected);
        writer.Write(selected);
        writer.Write(options.Length);
        foreach (var option in options)
        {
            RecordLineNoHeader(option.Line.TextID, option.Line.Substitutions);
            writer.Write(option.DialogueOptionID);
            writer.Write(option.TextID);
            writer.Write(option.IsAvailable);
        }
        writer.LogRecording("Options");
    }

    public void RecordCommand(string text)
    {
        if (!CanRecord)
            return;
        writer.BeginWriteEvent(DialogueEventFormat.Command);
        writer.Write(text);
        writer.LogRecording(text);
    }

    /// <summary>
    /// Records how all participants look now. One that can't be written leaves nothing behind: half a snapshot would spoil all that follows.
    /// </summary>
    /// <returns>Its place, or 0 when nothing was written.</returns>
    public long RecordSnapshot()
    {
        if (!CanRecord)
            return 0;
        OnBeforeRunPlaybackLine?.Invoke();
        var position = stream.Position;
        try
        {
            WriteSnapshot();
        }
        catch (Exception e)
        {
            Log.Exception(e, "The snapshot of a story");
            // Cuts off the half-written part and puts the position back at the end, which keeps
            // the story live. The snapshot's number isn't given back, so numbers can have gaps and
            // are not indexes into snapshotPositions.
            stream.SetLength(position);
            stream.Position = position;
            return 0;
        }
        // Added after the writing has succeeded, so no replay can start at a snapshot that was
        // dropped.
        snapshotPositions.Add(position);
        return position;
    }

    public ReplayRecorderHandler CreateReplayRecorderHandler(
        string name, SceneObject? owner, Action<SnapshotWriterScope>? write, Action<SnapshotReaderScope>? read)
    {
        // Ids start at 1 and are not used again after a removal, so an old snapshot can't hand its
        // data to a newer participant.
        var id = ++playbackIds;
        ReplayHandlerIds.Add(id);
        ReplayHandlerEntries.Add(id, new() { Id = id, Name = name, Recorder = this, Owner = owner });
        return new ReplayRecorderHandler(id, name, this).OnWrite(write).OnRead(read);
    }

    public void RemoveReplayRecorderHandler(ReplayRecorderHandler handler)
    {
        if (ReplayHandlerEntries.Remove(handler.Id))
            ReplayHandlerIds.Remove(handler.Id);
    }

    public PropertyName GetPropertyName(string name)
    {
        var id = PropertyName.Of(name);
        // The first text stored for an id stays.
        propertyNameToString.TryAdd(id.Id, name);
        return id;
    }

    public bool TryGetPropertyNameString(PropertyName name, out string? text)
    {
        if (propertyNameToString.TryGetValue(name.Id, out text))
            return true;
        Presenter?.LogError($"Could not find property name '{name.Id}'! Since property names have no way of returning the original string, "
            + "we MUST always generate a property name from string so that we can store the pairing! Call WritePropertyName instead");
        return false;
    }

    public void Dispose()
    {
        writer.Dispose();
        reader.Dispose();
        stream.Dispose();
    }

    internal string NameOf(int id) => ReplayHandlerEntries.TryGetValue(id, out var entry) ? entry.Name : $"{id}";

    private void Record(DialogueEventFormat code, string message)
    {
        if (!CanRecord)
            return;
        writer.BeginWriteEvent(code);
        writer.LogRecording(message);
    }

    /// <summary>
    /// Layout: code, number, length, count of participants, then each one's id and data.
    /// </summary>
    private void WriteSnapshot()
    {
        writer.BeginWriteEvent(DialogueEventFormat.Snapshot);
        // The number written is the one before the increment, so from here on ReplayTrackCount - 1
        // is the present snapshot; TryWritePlaybackValue counts on that.
        writer.Write(ReplayTrackCount++);
        var lengthAt = stream.Position;
        // Holds eight bytes free for the length, which isn't known until all participants have
        // written.
        writer.Write(0L);
        var from = stream.Position;
        writer.Write(ReplayHandlerIds.Count);
        // A copy, because a writer may add or remove participants during the loop. It has as many
        // ids as the count just written.
        foreach (var id in ReplayHandlerIds.ToArray())
        {
            writer.Write(id);
            // After an append the position is at the end. If it isn't, the id went into the middle
            // of the recording; the exception makes RecordSnapshot drop the snapshot.
            if (stream.Position < stream.Length)
                throw new InvalidOperationException("Cannot write snapshot while in a read state");
            using var scope = new SnapshotWriterScope(id, writer, ReplayTrackCount - 1);
            // A participant without a writer still gets its scope, as the reader expects a length
            // after each id.
            ReplayHandlerEntries.GetValueOrDefault(id)?.Writer?.Invoke(scope);
        }

        var end = stream.Position;
        // Goes back to fill in the length, then returns to the end; without the return the story
        // would count as being replayed. With the length at 100 and the end at 208, the data
        // starts at 108 and 100 is written.
        stream.Position = lengthAt;
        writer.Write(end - from);
        stream.Position = end;
        writer.LogRecording($"Snapshot, sz={end - from}, ids={ReplayHandlerIds.Count}");
    }
}
