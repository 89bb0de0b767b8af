namespace Nightlore.Engine;

/// <summary>Clips of one kind, most often for one object.</summary>
public abstract class TimelineTrack
{
    [Authored] private string name = "";

    public string Name => name;
    public abstract IReadOnlyList<TimelineClip> Clips { get; }

    protected internal virtual void OnBuilt(TimelineDirector director) { }

    /// <summary>Called in each frame before the clips of any track are shown.</summary>
    protected internal virtual void Prepare(TimelineDirector director, in TimelineFrame frame) { }

    /// <summary>Called in each frame after the track's clips are shown, to mix them by their weights.</summary>
    protected internal virtual void Mix(TimelineDirector director, in TimelineFrame frame) { }
    protected internal virtual void OnDestroyed() { }

    /// <summary>The sum of the clips' weights, but at most 1.</summary>
    protected float TotalWeight
    {
        get
        {
            var sum = 0f;
            for (var i = 0; i < Clips.Count; i++)
                sum += Clips[i].Weight;
            return Math.Min(sum, 1);
        }
    }

    public override string ToString() => name.Length > 0 ? $"{GetType().Name} '{name}'" : GetType().Name;
}

public abstract class TimelineTrack<TClip> : TimelineTrack where TClip : TimelineClip
{
    [Authored] private List<TClip> clips = [];

    public override IReadOnlyList<TClip> Clips => clips;
}
