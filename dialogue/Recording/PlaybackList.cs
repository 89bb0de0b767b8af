/*
 * Keeps one list for the live story and a second for a replay; Value returns the first while the
 * runner is live or not yet set, the second otherwise. Because owners change Current in place,
 * ClonedValue hands a snapshot its own copy, and IsCurrentEqual compares contents to decide
 * whether a new copy is due.
 */
namespace Nightlore;

/// <summary>A list that its owner changes in place.</summary>
public class PlaybackList<T>(string key) : IPlaybackValue
{
    private List<T>? replayed;

    public string Key { get; } = key;
    public int ReplayIndex { get; set; } = -1;
    public DialoguePresenterRunner? Runner { get; set; }
    public bool IsLive => Runner == null || Runner.IsLive;
    public List<T>? Current { get; set; } = [];
    public List<T>? Value => IsLive ? Current : replayed;

    public IEnumerable<T>? ReplayValue
    {
        get => replayed;
        set => replayed = value is null ? null : [.. value];
    }

    object? IPlaybackValue.ReplayValue
    {
        get => replayed;
        set => ReplayValue = (IEnumerable<T>?)value;
    }

    public virtual object? ClonedValue => Current is null ? null : new List<T>(Current);

    public virtual void Write(SnapshotWriterScope scope) => scope.WritePlaybackValue(this);

    public virtual void Read(SnapshotReaderScope scope) => scope.ReadPlaybackValue(this);

    /// <summary>
    /// Zip stops at the shorter list, so the counts are compared first; [1, 2] and [2, 1] differ.
    /// </summary>
    public virtual bool IsCurrentEqual(object? other) =>
        other is List<T> list ? Current is not null && Current.Count == list.Count && Current.Zip(list, IsSame).All(x => x) : Current is null;

    protected virtual bool IsSame(T a, T b) => EqualityComparer<T>.Default.Equals(a, b);

    public override string ToString() => $"{Value?.Count ?? 0} x {typeof(T).Name}";
}
