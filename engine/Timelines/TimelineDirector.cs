/*
 * Turns passing game time into calls on the clips, tracks and receivers of a timeline. Step,
 * through Evaluate, and a control clip's Follow both set the time and end in Look, which builds
 * the timeline on its first run, packs the times into one frame, shows it and then notifies of
 * markers. The current time, the shown time and a pending jump link one update to the next. Errors
 * are logged here, so that other tracks and receivers still run.
 */
namespace Nightlore.Engine;

/// <summary>
/// Plays a timeline while its object is active, and keeps the last state at the end. With speed 0, code can move through the timeline by setting the time,
/// which is still shown in each frame. A time that a clip or a receiver sets takes effect at the next update.
/// </summary>
public sealed class TimelineDirector : Component
{
    [Authored] private Timeline? timeline;
    [Authored] private double speed = 1;
    private double time;
    private double shownTime;
    private double duration;
    private bool isBuilt;
    private bool isJump;
    /// <summary>
    /// False until the first update that isn't a jump is done. It lets markers at 0 through at the
    /// start, when the previous time is 0 too.
    /// </summary>
    private bool hasBegun;

    public Timeline? Asset { get => timeline; set => timeline = value; }

    public double Time
    {
        get => time;
        set => (time, isJump) = (Math.Clamp(value, 0, Duration), true);
    }

    /// <summary>The time at the update before the latest one.</summary>
    public double PreviousTime { get; private set; }
    public double Speed { get => speed; set => speed = value; }
    public double Duration => isBuilt ? duration : timeline?.Duration ?? 0;
    public bool IsDone => time >= Duration;

    /// <summary>True if a control clip of another timeline sets the time.</summary>
    internal bool IsDriven { get; set; }

    /// <summary>Moves on by the seconds given, multiplied by the speed, and shows the result. The engine does so in each frame.</summary>
    public void Evaluate(double seconds = 0)
    {
        // A time that was set is shown as it is: after Time = 2, Evaluate(0.5) shows 2 and not
        // 2.5.
        if (!isJump)
            time = Math.Clamp(time + seconds * speed, 0, Duration);
        Look(seconds, speed);
    }

    internal void Step()
    {
        // A driven timeline gets its time through Follow and would otherwise move twice in a
        // frame.
        if (!IsDriven)
            Evaluate(Host.Time.Delta);
    }

    /// <summary>Shows the time that a control clip sets.</summary>
    internal void Follow(double at, in TimelineFrame frame)
    {
        isJump |= frame.IsJump;
        time = Math.Clamp(at, 0, Duration);
        // The time is already given, so the speeds only tell clips the pace: 2 outside and 0.5
        // here make 1.
        Look(frame.Delta, frame.Speed * speed);
    }

    private void Look(double seconds, double pace)
    {
        if (timeline is null)
            return;
        Build(timeline);
        var frame = new TimelineFrame(time, shownTime, seconds, pace, isJump);
        // Cleared before clips and receivers run, so that a time set by one of them marks the next
        // update as a jump.
        isJump = false;
        (PreviousTime, shownTime) = (shownTime, time);
        Show(timeline, frame);
        if (frame.IsJump)
            return;
        Notify(timeline, frame);
        hasBegun = true;
    }

    protected override void OnEnabled() => Host.Part<Timelines>().Add(this);

    protected override void OnDisabled() => Host.Part<Timelines>().Remove(this);

    protected override void OnDestroyed()
    {
        // Clips and tracks that never got OnBuilt aren't told of the end either.
        if (!isBuilt)
            return;
        foreach (var track in timeline!.Tracks)
        {
            foreach (var clip in track.Clips)
                Guard(track, clip.OnDestroyed);
            Guard(track, track.OnDestroyed);
        }
    }

    /// <summary>
    /// Runs once. The duration is stored first, because Settle gives it as the end to clips that
    /// have none. Clips settle in list order, because the fade-in of each reads the end of the one
    /// before.
    /// </summary>
    private void Build(Timeline now)
    {
        if (isBuilt)
            return;
        (isBuilt, duration) = (true, now.Duration);
        now.Sort();
        foreach (var track in now.Tracks)
        {
            for (var i = 0; i < track.Clips.Count; i++)
            {
                var clip = track.Clips[i];
                clip.Settle(i > 0 ? track.Clips[i - 1] : null, i + 1 < track.Clips.Count ? track.Clips[i + 1] : null, duration);
                if (clip.Length <= 0 || i > 0 && clip.Start < track.Clips[i - 1].Start)
                    Host.Part<TemplateMistakes>().Tell(this,
                        $"has a clip in {track}, number {i + 1}, that {(clip.Length <= 0 ? "ends before it starts" : "starts before the one ahead of it")}");
                Guard(track, () => clip.OnBuilt(this));
            }
            Guard(track, () => track.OnBuilt(this));
        }
    }

    /// <summary>
    /// Works in two passes, so that tracks late in the list have moved their clips before the first
    /// track is shown. Guard can't be used here, because a lambda can't capture an in parameter.
    /// </summary>
    private void Show(Timeline now, in TimelineFrame frame)
    {
        var tracks = now.Tracks;
        for (var i = 0; i < tracks.Count; i++)
        {
            try
            {
                Prepare(tracks[i], frame);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{tracks[i]} of {this}");
            }
        }
        for (var i = 0; i < tracks.Count; i++)
        {
            try
            {
                Show(tracks[i], frame);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{tracks[i]} of {this}");
            }
        }
    }

    private void Prepare(TimelineTrack track, in TimelineFrame frame)
    {
        var clips = track.Clips;
        for (var i = 0; i < clips.Count; i++)
        {
            var clip = clips[i];
            // A clip that is active both before and after the move gets neither call, even if the
            // time jumped.
            var was = clip.IsActive;
            clip.MoveTo(frame.Time, duration);
            if (was && !clip.IsActive)
                clip.OnLeft(this, frame);
            else if (!was && clip.IsActive)
                clip.OnEntered(this, frame);
        }
        track.Prepare(this, frame);
        for (var i = 0; i < clips.Count; i++)
            clips[i].Prepare(this, frame);
    }

    private void Show(TimelineTrack track, in TimelineFrame frame)
    {
        var clips = track.Clips;
        for (var i = 0; i < clips.Count; i++)
        {
            if (clips[i].IsActive)
                clips[i].Show(this, frame);
        }
        track.Mix(this, frame);
    }

    private void Notify(Timeline now, in TimelineFrame frame)
    {
        for (var i = 0; i < now.Markers.Count; i++)
        {
            var marker = now.Markers[i];
            // Build sorted the markers, so the rest are later too.
            if (marker.Time > frame.Time)
                return;
            // Lets through markers after the previous time and up to the current one. Between 1.0
            // and 1.5, a marker at 1.5 is told now and skipped in the next update, whose previous
            // time is 1.5.
            if (marker.Time <= frame.Previous && (hasBegun || marker.Time > 0))
                continue;
            for (var j = 0; j < SceneObject.Components.Count; j++)
            {
                if (SceneObject.Components[j] is not ITimelineReceiver receiver)
                    continue;
                try
                {
                    receiver.OnNotify(this, marker);
                }
                catch (Exception e)
                {
                    Log.Exception(e, $"{receiver}, told of a marker at {marker.Time} s");
                }
            }
        }
    }

    private void Guard(TimelineTrack track, Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"{track} of {this}");
        }
    }
}

/// <summary>Moves all timelines on, once per frame.</summary>
internal sealed class Timelines(Host host) : SteppedComponents<TimelineDirector>(host, FrameStep.Timelines, static x => x.Step());
