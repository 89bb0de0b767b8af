using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One film, which keeps to the timeline's time. It is decoded from a moment before it is seen.</summary>
public sealed class BVideoClipAsset : TimelineClip
{
    private const float TextureWidth = 1080;
    private const float TextureHeight = 2340;

    [Authored] private VideoClip? videoClip;
    [Authored] private bool mute;
    [Authored] private bool loop = true;
    [Authored] private double preloadTime = 0.3;
    [Authored] private VideoAspect aspectRatio = VideoAspect.FitHorizontally;

    /// <summary>Shows the film.</summary>
    [Authored] private RawImage? targetImage;

    /// <summary>Plays the film's sound. Without one, the film has its own.</summary>
    [Authored] private AudioSource? audioSource;
    private VideoPlayer? videoPlayer;
    private RenderTexture? texture;
    private double shownTime;
    private bool hasPicture;

    public VideoPlayer? Player => videoPlayer;

    protected override double? NaturalLength => videoClip?.Length;

    /// <summary>Seconds into the film: round and round, or at rest on its last picture.</summary>
    private double FilmTime => loop ? LocalTime % videoClip!.Length : Math.Min(LocalTime, videoClip!.Length);

    internal bool IsDueSoon(double time) => !IsActive && time > Start - Math.Max(0, preloadTime) && time <= Start;

    internal void PrepareVideo()
    {
        if (videoPlayer is not { IsDestroyed: false, IsPrepared: false } player)
            return;
        player.Frame = videoClip!.FrameAt(ClipIn);
        player.Prepare();
    }

    internal void SetPause(bool enabled)
    {
        if (audioSource is not { IsDestroyed: false } source)
            return;
        if (enabled)
            source.Pause();
        else
            source.UnPause();
    }

    internal void ShowWeight()
    {
        // A jump forgets the film's place, but not what the texture shows.
        hasPicture |= videoPlayer is { HasPicture: true };
        if (targetImage is { IsDestroyed: false } image)
            image.Color = image.Color.WithAlpha(hasPicture ? Weight : 0);
    }

    protected override void OnBuilt(TimelineDirector director)
    {
        if (videoClip is not { } film)
            return;
        // In the shape of the panel, so that nothing is drawn that can't be seen.
        var size = targetImage?.SceneObject.Rect.Rect.Size is { X: > 0, Y: > 0 } shown ? shown : new(TextureWidth, TextureHeight);
        texture = new((int)size.X, (int)size.Y);
        var item = new SceneObject(film.Name, director.Transform);
        videoPlayer = item.AddComponent<VideoPlayer>();
        (videoPlayer.PlayOnAwake, videoPlayer.Clip, videoPlayer.IsLooping, videoPlayer.TargetTexture) = (false, film, loop, texture);
        (videoPlayer.Clock, videoPlayer.Aspect) = (() => shownTime, aspectRatio);
        if (!mute)
            videoPlayer.AudioOutput = audioSource ??= MakeSource(item);
        if (targetImage is { } image)
            image.Texture = texture;
    }

    protected override void OnEntered(TimelineDirector director, in TimelineFrame frame) => Follow();

    protected override void Show(TimelineDirector director, in TimelineFrame frame)
    {
        // Also where a film that goes round begins anew.
        if (frame.IsJump || FilmTime < shownTime)
            Follow();
        shownTime = FilmTime;
        if (audioSource is { IsDestroyed: false } source)
            source.Volume = Weight;
    }

    protected override void OnLeft(TimelineDirector director, in TimelineFrame frame)
    {
        if (videoPlayer is { IsDestroyed: false } player)
            player.Stop();
    }

    protected override void OnDestroyed()
    {
        if (videoPlayer is { IsDestroyed: false } player)
            player.SceneObject.Destroy();
        texture?.Dispose();
    }

    private static AudioSource MakeSource(SceneObject item)
    {
        var source = item.AddComponent<AudioSource>();
        (source.PlayOnAwake, source.Output) = (false, Host.Current.Part<Mixer>().FindGroup(nameof(AudioChannelType.Ambient)));
        return source;
    }

    private void Follow()
    {
        if (videoPlayer is not { IsDestroyed: false } player)
            return;
        shownTime = FilmTime;
        player.Pause();
        audioSource?.Stop();
        player.Frame = videoClip!.FrameAt(shownTime);
        player.Play();
    }
}
