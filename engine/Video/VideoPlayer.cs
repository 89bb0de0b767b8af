using System.Numerics;

namespace Nightlore.Engine;

/// <summary>How a film fits into a texture of another shape.</summary>
public enum VideoAspect
{
    /// <summary>In its own size.</summary>
    NoScaling,
    FitVertically,
    FitHorizontally,

    /// <summary>All of it is seen.</summary>
    FitInside,

    /// <summary>It fills the texture, and its edges are cut off.</summary>
    FitOutside,
    Stretch,
}

/// <summary>
/// Plays a film into a texture, and its sound into a source. It runs on real time, kept in step with the sound,
/// or on a clock that the caller sets.
/// </summary>
public sealed class VideoPlayer : Component
{
    /// <summary>The difference in seconds between picture and sound that viewers don't notice.</summary>
    private const double Tolerance = 0.08;

    [Authored] private VideoClip? clip;
    [Authored] private bool looping;
    [Authored] private bool playOnAwake = true;
    [Authored] private AudioSource? output;
    private VideoDecoder? decoder;
    private Texture? picture;
    private double time;
    private long rounds;
    private long shown = -1;
    private bool isMuted;

    /// <summary>Raised at every end of the clip, in a loop too.</summary>
    public event Action<VideoPlayer>? ClipEnded;

    /// <summary>Raised when the clip can't be played, with the reason.</summary>
    public event Action<VideoPlayer, string>? Failed;

    public VideoClip? Clip
    {
        get => clip;
        set
        {
            if (ReferenceEquals(clip, value))
                return;
            Stop();
            clip = value;
        }
    }

    public RenderTexture? TargetTexture { get; set; }
    public VideoAspect Aspect { get; set; } = VideoAspect.FitOutside;
    public bool IsLooping
    {
        get => looping;
        set
        {
            looping = value;
            if (output != null)
                output!.Loop = false;
        }
    }

    public bool PlayOnAwake { get => playOnAwake; set => playOnAwake = value; }

    /// <summary>The source that plays the sound, which also sets the mixer group.</summary>
    public AudioSource? AudioOutput { get => output; set => output = value; }

    public bool IsMuted
    {
        get => isMuted;
        set
        {
            isMuted = value;
            if (output != null)
                output!.Mute = value;
        }
    }

    /// <summary>A clock of the caller that returns the seconds into the clip; null for real time.</summary>
    public Func<double>? Clock { get; set; }

    public bool IsPrepared => decoder is { HasFrame: true } || shown >= 0;
    public bool IsPlaying { get; private set; }

    /// <summary>True once the texture shows a frame of the clip instead of its former picture.</summary>
    public bool HasPicture => shown >= 0;

    /// <summary>Seconds into the clip.</summary>
    public double Time => time;

    /// <summary>The frame that is shown.</summary>
    public int Frame
    {
        get => clip is null || shown < 0 ? 0 : (int)(shown % clip.FrameCount);
        set
        {
            if (clip is null)
                return;
            var frame = Math.Clamp(value, 0, clip.FrameCount - 1);
            (time, rounds, shown) = (clip.StartOf(frame), 0, -1);
            decoder?.Seek(frame);
            if (output != null && output!.Clip == clip.Sound)
                output.Time = time;
        }
    }

    /// <summary>Begins to decode, so that the first frame is there when it is needed.</summary>
    public void Prepare()
    {
        if (clip is not null)
            decoder ??= new(clip, clip.FrameAt(time));
    }

    public void Play()
    {
        if (clip is null || IsPlaying)
            return;
        if (time >= clip.Length)
            Frame = 0;
        Prepare();
        IsPlaying = true;
        StartSound();
    }

    public void Pause()
    {
        IsPlaying = false;
        if (output != null)
            output!.Pause();
    }

    /// <summary>Stops the film and drops the decoded frames. The texture keeps its picture.</summary>
    public void Stop()
    {
        IsPlaying = false;
        (time, rounds, shown) = (0, 0, -1);
        decoder?.Dispose();
        decoder = null;
        if (output != null && clip?.Sound is { } sound && output!.Clip == sound)
            output.Stop();
    }

    protected override void OnEnabled()
    {
        if (playOnAwake)
            Play();
    }

    protected override void OnDisabled() => Stop();

    protected override void OnDestroyed() => picture?.Dispose();

    protected override void OnLateUpdate()
    {
        if (decoder is null || clip is null)
            return;
        if (decoder.Failure is { } failure)
        {
            Fail(failure.Message);
            return;
        }
        if (IsPlaying)
            Advance(clip);
        if (decoder is not null)
            Show(clip);
    }

    private void Advance(VideoClip playing)
    {
        Host.Part<Display>().TellPlaying();
        var before = time;
        time = Clock?.Invoke() ?? time + Host.Time.UnscaledDelta;
        if (Clock is null && output != null && output!.IsPlaying && output.Clip == playing.Sound && Math.Abs(output.Time - time) > Tolerance)
            time = Math.Max(before, output.Time);
        if (time < playing.Length)
            return;

        if (looping)
        {
            time %= playing.Length;
            rounds++;
            StartSound();
        }
        else
        {
            time = playing.Length;
            IsPlaying = false;
        }
        ClipEnded?.Invoke(this);
    }

    private void StartSound()
    {
        if (output == null || clip?.Sound is not { } sound)
            return;
        var source = output!;
        if (source.IsPaused && source.Clip == sound)
        {
            source.UnPause();
            return;
        }
        source.Stop();
        (source.Clip, source.Loop, source.Mute) = (sound, false, isMuted);
        source.Time = time;
        source.Play();
    }

    private void Show(VideoClip playing)
    {
        var wanted = rounds * playing.FrameCount + playing.FrameAt(time);
        if (wanted == shown)
            return;
        // Without a sound device, as in tests, this waits for the decoder, so that no frame is missed.
        if (decoder!.Take(wanted, waits: !Host.Part<Mixer>().HasDevice) is not { } pixels)
            return;

        shown = wanted;
        if (picture is not null && picture.Size == new Vector2(playing.Width, playing.Height))
            picture.SetPixels(pixels.AsSpan());
        else
        {
            picture?.Dispose();
            picture = Texture.FromPixels(playing.Width, playing.Height, pixels.AsSpan());
        }
        decoder.GiveBack(pixels);
        Draw(picture);
    }

    private void Draw(Texture film)
    {
        if (TargetTexture is not { } target)
            return;
        var (across, down) = (target.Width / film.Width, target.Height / film.Height);
        var size = Aspect switch
        {
            VideoAspect.NoScaling => film.Size,
            VideoAspect.FitVertically => film.Size * down,
            VideoAspect.FitHorizontally => film.Size * across,
            VideoAspect.FitInside => film.Size * Math.Min(across, down),
            VideoAspect.Stretch => new(target.Width, target.Height),
            _ => film.Size * Math.Max(across, down),
        };
        var painter = target.Begin();
        painter.DrawTexture(film, new Rect((target.Width - size.X) / 2, (target.Height - size.Y) / 2, size.X, size.Y));
        target.End();
    }

    private void Fail(string why)
    {
        Log.Error($"The film '{clip}' can't be played: {why}");
        Stop();
        Failed?.Invoke(this, why);
    }
}
