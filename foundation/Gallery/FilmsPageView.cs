/*
 * Plays two films, generated in memory, through one player whose output texture the image shows.
 * The waiting film loops until Open turns looping off; it then finishes its round, and FollowUp,
 * called whenever a clip ends, starts the opening film. When that ends as well only the text
 * changes, and Again returns to the start. The view owns the films and the texture, and disposes
 * them after stopping the player.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Repeats a film until a button is pressed, then plays another film once.</summary>
public sealed class FilmsPageView : Component
{
    private const int Frames = 24;

    [Authored] private VideoPlayer player = null!;
    [Authored] private RawImage image = null!;
    [Authored] private Label told = null!;

    private readonly RenderTexture picture = new(720, 1080);
    private VideoClip waiting = null!;
    private VideoClip opening = null!;
    private int rounds;

    [Wired]
    public void Open()
    {
        // Doesn't stop the film. FollowUp finds the flag off at the end of the round and moves on
        // to the opening.
        player.IsLooping = false;
        told.Text = "It opens after this round.";
    }

    [Wired]
    public void Again()
    {
        rounds = 0;
        Play(waiting, isLooping: true);
    }

    protected override void OnCreated()
    {
        // This light goes from 0.3 up to 0.7 in the middle and back to 0.3, so that the rounds
        // join without a jump.
        waiting = Film("Waiting", 0.4f, x => 0.5f - 0.5f * MathF.Cos(x * MathF.Tau) * 0.4f, 330);
        // This light only grows, from 0.5 towards 2, because the film is not repeated.
        opening = Film("Opening", 0.8f, x => 0.5f + x * x * 1.5f, 495);
        (player.TargetTexture, image.Texture) = (picture, picture);
        player.AudioOutput = SceneObject.AddComponent<AudioSource>();
        player.ClipEnded += _ => FollowUp();
        Again();
    }

    protected override void OnDestroyed()
    {
        player.Stop();
        picture.Dispose();
        waiting.Dispose();
        opening.Dispose();
    }

    private void FollowUp()
    {
        // The event also comes at the end of a looped round. The player goes on by itself then, so
        // the round is only counted.
        if (player.IsLooping)
            told.Text = $"Round {++rounds}";
        else if (player.Clip == waiting)
            Play(opening, isLooping: false);
        else
            told.Text = "The end";
    }

    private void Play(VideoClip clip, bool isLooping)
    {
        (player.Clip, player.IsLooping) = (clip, isLooping);
        player.Play();
        told.Text = clip.Name;
    }

    /// <summary>Creates a film of a lamp whose light follows a curve, with a tone that swells and fades.</summary>
    private static VideoClip Film(string name, float loudness, Func<float, float> light, float tone)
    {
        const double Each = 1 / 24.0;
        var pictures = new List<Texture>();
        for (var i = 0; i < Frames; i++)
        {
            var frame = new RenderTexture(180, 270, 1);
            var painter = frame.Begin(new Color(0.05f, 0.1f, 0.14f));
            var radius = 60 * light((float)i / Frames) + 20;
            // The rings shrink from 4/3 to 1/3 of the radius. Being translucent, they add up
            // towards the centre and make a soft glow.
            for (var ring = 4; ring > 0; ring--)
                painter.FillOval(new Rect(90 - radius * ring / 3, 135 - radius * ring / 3, radius * ring / 1.5f, radius * ring / 1.5f),
                    new Color(1, 0.75f, 0.4f, 0.3f));
            painter.FillOval(new Rect(70, 115, 40, 40), new Color(1, 0.95f, 0.85f));
            frame.End();
            pictures.Add(frame);
        }
        var film = VideoClip.Encode(pictures, Each);
        // The frames serve only the encoding, and each holds a texture that must be given back.
        pictures.ForEach(x => x.Dispose());

        // 24 frames of 1/24 second need one second of samples, so sound and pictures end together.
        var samples = new float[(int)(Frames * Each * Mixer.SampleRate)];
        for (var i = 0; i < samples.Length; i++)
        {
            var t = (float)i / samples.Length;
            // The first sine is the envelope: it is 0 at both ends and 1 in the middle, so the
            // tone doesn't click when the film repeats.
            samples[i] = 0.2f * loudness * MathF.Sin(t * MathF.PI) * MathF.Sin(tone * i / Mixer.SampleRate * MathF.Tau);
        }
        return new(name, film, new(name, 1, Mixer.SampleRate, samples));
    }
}
