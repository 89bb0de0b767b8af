/*
 * Keeps a single value twice, as current for the live story and as replayed for a replay, and lets
 * the runner's IsLive choose between them. Snapshots store ClonedValue when IsCurrentEqual says it
 * has changed, and a replay puts it back through ReplayValue. Both setters end in OnChanged,
 * through which ModelPlaybackValue passes the new value on to its model.
 */
namespace Nightlore;

/// <summary>One value. Objects are kept by reference.</summary>
public class PlaybackValue<T>(string key, T initial) : IPlaybackValue
{
    private T current = initial;
    private T? replayed;

    public string Key { get; } = key;
    public int ReplayIndex { get; set; } = -1;
    public DialoguePresenterRunner? Runner { get; set; }
    public bool IsLive => Runner == null || Runner.IsLive;

    public T Value
    {
        get => IsLive ? current : replayed!;
        // Writes go to the copy that reads come from, so what is assigned during a replay leaves
        // the live value alone.
        set
        {
            if (IsLive)
                Current = value;
            else
                ReplayValue = value;
        }
    }

    public T Current
    {
        get => current;
        set
        {
            // While replaying, a direct write would alter the live story unseen; Value is the way
            // in that works in both states.
            if (!IsLive)
                throw new InvalidOperationException("Trying to update the current value when we're in recording state");
            current = value;
            OnChanged(value);
        }
    }

    public T ReplayValue
    {
        get => replayed!;
        set
        {
            replayed = value;
            OnChanged(value);
        }
    }

    object? IPlaybackValue.ReplayValue
    {
        get => replayed;
        set => ReplayValue = (T)value!;
    }

    public virtual object? ClonedValue => current;

    public virtual void Write(SnapshotWriterScope scope) => scope.WritePlaybackValue(this);

    public virtual void Read(SnapshotReaderScope scope) => scope.ReadPlaybackValue(this);

    public virtual bool IsCurrentEqual(object? other) => Equals(current, other);

    protected virtual void OnChanged(T value) { }

    public override string ToString() => $"{Value}";
}

/// <summary>A value that belongs to another object, which is notified of each change.</summary>
public class ModelPlaybackValue<TModel, T>(string key, TModel model, Action<TModel, T> callback, T initial) : PlaybackValue<T>(key, initial)
{
    public TModel Model { get; } = model;
    public Action<TModel, T> Callback { get; } = callback;

    /// <summary>
    /// Runs for live and replayed values alike, so the model follows a replay, too. The initial
    /// value goes straight into the field and triggers no call.
    /// </summary>
    protected override void OnChanged(T value) => Callback(Model, value);
}

/// <summary>
/// Lines count as the same when their TextID matches, so other differences alone cause no new entry
/// in a snapshot.
/// </summary>
public sealed class DialogueLocalizedLinePlaybackList(string key) : PlaybackList<DialogueLocalizedLine>(key)
{
    protected override bool IsSame(DialogueLocalizedLine a, DialogueLocalizedLine b) => a.TextID == b.TextID;
}

public sealed class BoolPlaybackValue(string key, bool initial) : PlaybackValue<bool>(key, initial);

public sealed class ShortPlaybackValue(string key, short initial) : PlaybackValue<short>(key, initial);

public sealed class IntPlaybackValue(string key, int initial) : PlaybackValue<int>(key, initial);

public sealed class LongPlaybackValue(string key, long initial) : PlaybackValue<long>(key, initial);

public sealed class FloatPlaybackValue(string key, float initial) : PlaybackValue<float>(key, initial);

public sealed class DoublePlaybackValue(string key, double initial) : PlaybackValue<double>(key, initial);

public sealed class StringPlaybackValue(string key, string? initial) : PlaybackValue<string?>(key, initial);
