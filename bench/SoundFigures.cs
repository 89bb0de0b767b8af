using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures the mixing of sounds, and animations.</summary>
public static class SoundFigures
{
    public static void Run()
    {
        Mix(Mixer.SampleRate, "32 sources, a frame's 800 samples");
        Mix(44100, "the same at another sample rate");
        Move();
    }

    private static void Mix(int rate, string what)
    {
        using var host = new Host();
        var clip = new AudioClip("Noise", 2, rate, Enumerable.Range(0, rate * 2).Select(x => MathF.Sin(x) * 0.01f).ToArray());
        for (var i = 0; i < 32; i++)
        {
            var source = new SceneObject("Source").AddComponent<AudioSource>();
            (source.Clip, source.Loop, source.Output) = (clip, true, host.Part<Mixer>().FindGroup("SFX"));
            source.Play();
        }
        Measure.Print(what, () => host.Step());
    }

    private static void Move()
    {
        using var host = new Host();
        for (var i = 0; i < 800; i++)
            Tween.MoveLocalX(new SceneObject("Moved").Transform, 100, 1).Ease("OutCubic").PingPong();
        Measure.Print("800 tweens, a frame", () => host.Step());
    }
}
