using Brindle;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>What mixing, moving and fading cost.</summary>
public static class SoundFigures
{
    public static void Run()
    {
        Mix(Mixer.SampleRate, "32 sources, a frame's 800 samples");
        Mix(44100, "the same at another sample rate");
        Move();
        Fade();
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

    private static void Fade()
    {
        using var host = new Host();
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new(0, 0, -100);
        using var picture = new RenderTexture(1080, 2340, 0.5f);
        host.Part<GameScreen>().PixelsPerUnit = 0.5f;
        var renderer = host.Part<SceneRenderer>();
        void Draw()
        {
            renderer.DrawFrame(picture.Begin(Color.Black));
            picture.End();
        }
        Measure.Print("empty screen in memory, 540 x 1170", Draw);
        new RenderTextureFadeService(new()).FadeOut(new SceneObject("Figure"), camera, 1000, 0, 0);
        Measure.Print("the same with a full-screen stage that fades", Draw);
    }
}
