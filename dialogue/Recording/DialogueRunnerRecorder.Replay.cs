namespace Nightlore;

public sealed partial class DialogueRunnerRecorder
{
    /// <summary>By participant and by value: the value at each snapshot at which it had changed.</summary>
    public Dictionary<int, Dictionary<string, SortedList<int, object?>>> ReplayTrack { get; } = [];

    /// <summary>
    /// Presents the next recorded step. False when there is none: then the story itself goes on.
    /// The presenting component may ask for more within the call; hundreds of steps that take no time then follow each other without nesting.
    /// </summary>
    public bool ContinueFromRecording()
    {
        if (isReading)
        {
            wantsMore = true;
            return true;
        }
        isReading = true;
        try
        {
            while (!IsLive)
            {
                wantsMore = false;
                if (reader.ReadNextEvent() && !wantsMore)
                    return true;
            }
            return false;
        }
        finally
        {
            isReading = false;
        }
    }

    /// <summary>
    /// Makes a recorded line from the state of that time, also the one at the recording's end: the story itself has used that state up
    /// when it showed the line for the first time.
    /// </summary>
    public T MakeLine<T>(Func<T> make)
    {
        isMakingLine = true;
        try
        {
            return make();
        }
        finally
        {
            isMakingLine = false;
        }
    }

    /// <param name="position">That of a snapshot.</param>
    public void StartReplayAtStreamPosition(long position)
    {
        reader.SetupStartingReplayStreamAtPosition(position);
        OnStartPlayback?.Invoke();
        GoOn();
    }

    /// <summary>Ends the replay; the story itself is next.</summary>
    public void EndPlayback() => stream.Position = stream.Length;

    /// <summary>The snapshot before the line's first appearance.</summary>
    public bool TryGetReplayStreamPositionForLine(string lineId, out long position)
    {
        position = 0;
        var index = lineEventLocations.FindIndex(x => x.Id == lineId);
        if (index < 0 || snapshotPositions.Count == 0)
            return false;
        if (index == 0)
        {
            position = snapshotPositions[0];
            return true;
        }
        return TryGetSnapshot(ClosestSnapshotIndex(lineEventLocations[index].Position, after: false), out position);
    }

    public bool TryGetReplayStreamPositionForNode(string node, out long position)
    {
        position = 0;
        var index = nodeEventLocations.FindIndex(x => x.Id == node);
        return index >= 0 && TryGetSnapshot(ClosestSnapshotIndex(nodeEventLocations[index].Position, after: false), out position);
    }

    /// <summary>The last snapshot before a place, or the first one after it; -1 or their count when there is none.</summary>
    public int ClosestSnapshotIndex(long position, bool after) =>
        after ? ClosestIndexAfter(snapshotPositions, position) : ClosestIndexBefore(snapshotPositions, position);

    public void GotoPreviousLine() => GotoPrevious(lineEventLocations, LastVisibleLineId, after: false);

    public void GotoPreviousNode() => GotoPrevious(nodeEventLocations, LastVisibleNodeName, after: true);

    public void GotoBeginning()
    {
        if (!Enabled || stream.Length == 0)
            return;
        stream.Position = 0;
        GoOn();
    }

    public void PlaybackStartAndNotify()
    {
        if (!Enabled)
            return;
        PlaybackStartedAtFrame = Runner.Host.Time.Frame;
        OnStartPlayback?.Invoke();
    }

    public SortedList<int, object?> GetOrCreateReplayValuesTrack(int id, string key)
    {
        if (!ReplayTrack.TryGetValue(id, out var tracks))
            ReplayTrack.Add(id, tracks = []);
        if (!tracks.TryGetValue(key, out var track))
            tracks.Add(key, track = []);
        return track;
    }

    public bool TryGetReplayValuesTrack(int id, string key, out SortedList<int, object?>? track)
    {
        track = null;
        return ReplayTrack.TryGetValue(id, out var tracks) && tracks.TryGetValue(key, out track);
    }

    public bool TrySetPlaybackValue(int id, string key, int index, object? value)
    {
        GetOrCreateReplayValuesTrack(id, key)[index] = value;
        return true;
    }

    /// <summary>Keeps a copy for the present snapshot, unless nothing has changed since the last one.</summary>
    public void TryWritePlaybackValue(int id, string key, Func<object?, bool> hasChanged, Func<object?> copy)
    {
        var track = GetOrCreateReplayValuesTrack(id, key);
        if (track.Count == 0 || hasChanged(track.GetValueAtIndex(track.Count - 1)))
            track[ReplayTrackCount - 1] = copy();
    }

    public bool TryGetPlaybackValue(int id, string key, int index, out object? value)
    {
        value = null;
        return TryGetReplayValuesTrack(id, key, out var track) && track!.TryGetValue(index, out value);
    }

    internal static int ClosestIndexBefore(List<long> positions, long position)
    {
        var index = positions.BinarySearch(position);
        return (index < 0 ? ~index : index) - 1;
    }

    internal static int ClosestIndexAfter(List<long> positions, long position)
    {
        var index = positions.BinarySearch(position);
        return index < 0 ? ~index : index + 1;
    }

    private void GoOn()
    {
        if (!ContinueFromRecording())
            OnPlaybackEnded?.Invoke();
    }

    private void GotoPrevious(List<IDToStreamPosition> locations, string last, bool after)
    {
        if (!Enabled || stream.Length == 0 || locations.Count == 0)
            return;
        var current = last.Length == 0 ? locations.Count - 1 : locations.FindLastIndex(x => x.Id == last);
        var target = locations[Math.Max(0, current - 1)];
        if (target.Id.Length == 0)
            return;
        var index = ClosestSnapshotIndex(target.Position, after);
        if (TryGetSnapshot(index, out var position))
            StartReplayAtStreamPosition(position);
        else
            Presenter?.Log($"There was a problem getting the snapshot {index}");
    }

    private bool TryGetSnapshot(int index, out long position)
    {
        var isThere = index >= 0 && index < snapshotPositions.Count;
        position = isThere ? snapshotPositions[index] : 0;
        return isThere;
    }
}
