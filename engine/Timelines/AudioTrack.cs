namespace Nightlore.Engine;

/// <summary>Plays sounds in step with the timeline, through an audio source of the scene.</summary>
public sealed class AudioTrack : TimelineTrack<AudioTrackClip>
{
    [Authored] private AudioSource bound = null!;

    public AudioSource Binding => bound;

    protected internal override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        AudioTrackClip? heard = null;
        for (var i = 0; i < Clips.Count; i++)
            heard = Clips[i].IsActive ? Clips[i] : heard;
        if (heard is null || frame.Speed <= 0)
        {
            if (bound.IsPlaying)
                bound.Stop();
            return;
        }
        bound.Volume = heard.Weight;
        if (bound.IsPlaying && bound.Clip == heard.Sound && !frame.IsJump)
            return;
        // The source only starts at the time set below if it is stopped first.
        bound.Stop();
        if (heard.LocalTime >= heard.Sound.Length)
            return;
        bound.Clip = heard.Sound;
        bound.Time = heard.LocalTime;
        bound.Play();
    }
}

public sealed class AudioTrackClip : TimelineClip
{
    [Authored] private AudioClip sound = null!;

    public AudioClip Sound => sound;

    protected override double? NaturalLength => sound.Length;
}
