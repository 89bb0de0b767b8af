/*
 * Demonstrates audio scopes with melodies computed in code. OnCreated builds a container, takes
 * the audio manager from it and opens the first screen; each further screen gets its own scope,
 * numbered by the height of the stack. OnUpdate lists the music that is audible at the moment, and
 * OnDestroyed disposes the container.
 */
using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Opens screens one over the other, each with an intro and a loop of its own. Only the top one is heard.</summary>
public sealed class SoundPageView : Component
{
    [Authored] private Label heard = null!;

    private readonly AudioClip tap = Melody("Tap", 0.06f, [880]);
    private readonly Stack<SceneObject> screens = new();
    private IContainer? container;
    private IAudioManager? manager;

    [Wired]
    public void OpenScreen()
    {
        var screen = new SceneObject($"Screen {screens.Count + 1}", Transform.Parent);
        // Pushed first, because the pitch and scope number below count this screen too.
        screens.Push(screen);
        // The root rises by a fifth and repeats after three screens: 220, 330, 495, then 220
        // again.
        var root = 220 * MathF.Pow(1.5f, (screens.Count - 1) % 3);
        manager!.CreateScope(screens.Count, screen).Play(Melody(screen.Name, 0.3f, [root, root * 1.25f, root * 1.5f, root * 2]), AudioChannelType.BGM, new()
        {
            LoopForever = true,
            fadeIn = 0.5f,
            prePlay = Melody("Intro", 0.15f, [root * 2, root * 1.5f, root * 1.25f, root]),
        });
    }

    [Wired]
    public void CloseScreen()
    {
        // The first screen stays, so the stack is never emptied by closing.
        if (screens.Count > 1)
            screens.Pop().Destroy();
    }

    [Wired]
    public void Tap() => manager!.PlayAudioClip(tap, AudioChannelType.SFX, default, manager.GetTopScope());

    [Wired]
    public void SetMaster(float volume) => manager!.SetVolume(AudioChannelType.Master, volume);

    [Wired]
    public void SetMusic(float volume) => manager!.SetVolume(AudioChannelType.BGM, volume);

    [Wired]
    public void SetEffects(float volume) => manager!.SetVolume(AudioChannelType.SFX, volume);

    protected override void OnCreated()
    {
        var builder = new ContainerBuilder();
        builder.RegisterAudioManager(Host.Part<Mixer>(), SceneObject.AddComponent<AudioListener>());
        builder.RegisterInstance<IRoutineFactory>(new RoutineFactory(SceneObject));
        builder.RegisterType<FrameEntryPoints>().SingleInstance();
        container = builder.Build();
        // Resolved only so that the instance is created; the result isn't used here.
        container.Resolve<FrameEntryPoints>();
        manager = container.Resolve<IAudioManager>();
        // Needs the manager, so it comes last.
        OpenScreen();
    }

    protected override void OnUpdate()
    {
        // Scopes without music give null and drop out, as do those at a volume of 0.01 or less.
        // During a crossfade two names can show.
        var playing = manager!.Scopes.Select(x => x.FindAudioUnit(AudioChannelType.BGM)).Where(x => x is { SourceVolume: > 0.01f });
        heard.Text = string.Join("  +  ", playing.Select(x => x!.ToString()));
    }

    protected override void OnDestroyed() => container?.Dispose();

    /// <summary>Creates a clip of plucked notes, one after another.</summary>
    private static AudioClip Melody(string name, float secondsPerNote, ReadOnlySpan<float> notes)
    {
        var length = (int)(secondsPerNote * Mixer.SampleRate);
        var samples = new float[length * notes.Length];
        for (var i = 0; i < samples.Length; i++)
        {
            var t = (float)(i % length) / Mixer.SampleRate;
            // Rises over the first 5 ms and falls towards zero at the note's end, which avoids
            // clicks where notes meet.
            var fade = MathF.Min(t * 200, 1) * (1 - (float)(i % length) / length);
            // Time restarts with each note, and i / length picks the note that sample i belongs
            // to.
            samples[i] = 0.25f * fade * MathF.Sin(notes[i / length] * t * MathF.Tau);
        }
        return new(name, 1, Mixer.SampleRate, samples);
    }
}
