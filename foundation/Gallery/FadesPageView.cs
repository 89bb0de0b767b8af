/*
 * Compares two ways to fade a figure made of overlapping discs. OnCreated builds a world of its
 * own with a background and two figures, and a camera that draws it into a texture for the stage.
 * The buttons hand the left figure to a fade service, which treats it as one picture, and tween
 * the alpha of each disc in the right one, where covered discs then show through. The host ticks
 * the service until OnDestroyed takes everything down.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows the same figure twice: the left one fades as one picture, by a stage; in the right one, each part fades by itself.</summary>
public sealed class FadesPageView : Component
{
    private const float Seconds = 1.5f;

    [Authored] private RectTransform stage = null!;

    private readonly RenderTextureProvider provider = new();
    private RenderTextureFadeService fades = null!;
    private RenderTexture picture = null!;
    private SceneObject world = null!;
    private SceneObject whole = null!;
    private SceneObject parts = null!;
    private Camera view = null!;
    private IDisposable? step;

    [Wired]
    public void FadeOut()
    {
        // Switched off only on completion, since an inactive figure would vanish at once instead
        // of fading.
        fades.FadeOut(whole, view, Seconds, 0, 100)!.OnComplete += () => whole.SetActive(false);
        foreach (var part in parts.GetComponentsInChildren<Disc>())
            Tween.Alpha(part, 0, Seconds);
    }

    [Wired]
    public void FadeIn()
    {
        // A finished fade-out has left the figure inactive, so it must be switched on before it
        // can fade in.
        whole.SetActive(true);
        fades.FadeIn(whole, view, Seconds, 0, 100);
        foreach (var part in parts.GetComponentsInChildren<Disc>())
            Tween.Alpha(part, 1, Seconds);
    }

    protected override void OnCreated()
    {
        fades = new(provider);
        // Kept for OnDestroyed, because the host would otherwise go on ticking the service after
        // the page is gone.
        step = Host.On(FrameStep.LateTicks, fades.PostLateTick);

        // The world has no parent, so it doesn't go away with the page, and OnDestroyed has to
        // destroy it.
        world = new SceneObject("World");
        // The twelve discs stand 90 apart, from -495 to 495, alternating between the heights -80
        // and 80.
        for (var i = 0; i < 12; i++)
            Disc.Add(world, new(i * 90 - 495, i % 2 * 160 - 80), 70, new(0.16f, 0.3f, 0.4f));
        whole = Figure("Whole", -230);
        parts = Figure("Parts", 230);

        // The camera's size of 492 is half of this height, so the two should be changed together.
        picture = new(920, 984);
        view = new SceneObject("View", world.Transform).AddComponent<Camera>();
        view.Transform.LocalPosition = new(0, 0, -100);
        (view.TargetTexture, view.OrthographicSize, view.CullingMask) = (picture, 492, Layers.MaskOf(Layers.Default));
        stage.GetComponentInChildren<RawImage>()!.Texture = picture;
    }

    protected override void OnDestroyed()
    {
        // Fades are ended first, while the figures and the texture they work with still exist.
        fades.ForceCompleteAllFades();
        step?.Dispose();
        world.SetActive(false);
        world.Destroy();
        picture.Dispose();
    }

    private SceneObject Figure(string name, float x)
    {
        var figure = new SceneObject(name, world.Transform);
        figure.Transform.LocalPosition = new(x, 0, -10);
        // The order of these calls is the order of drawing: Add takes the number of children as
        // sorting order, so the discs get 1 to 6 and the small dark ones, added last, lie on top.
        // The background's discs all have 0 and stay behind.
        Disc.Add(figure, new(0, -170), 170, new(0.94f, 0.66f, 0.29f));
        Disc.Add(figure, new(-80, 170), 50, new(0.94f, 0.66f, 0.29f));
        Disc.Add(figure, new(80, 170), 50, new(0.94f, 0.66f, 0.29f));
        Disc.Add(figure, new(0, 60), 130, new(1, 0.84f, 0.56f));
        Disc.Add(figure, new(-45, 80), 18, new(0.08f, 0.16f, 0.21f));
        Disc.Add(figure, new(45, 80), 18, new(0.08f, 0.16f, 0.21f));
        return figure;
    }

    private sealed class Disc : WorldRenderer
    {
        private float radius;

        protected override Rect Bounds => new(-radius, -radius, 2 * radius, 2 * radius);

        public static void Add(SceneObject parent, Vector2 at, float radius, Color color)
        {
            var disc = new SceneObject("Disc", parent.Transform).AddComponent<Disc>();
            disc.Transform.LocalPosition = new(at, 0);
            (disc.radius, disc.Color, disc.SortingOrder) = (radius, color, parent.Name == "World" ? 0 : parent.Transform.ChildCount);
        }

        protected override void Draw(Painter painter) => painter.FillOval(Bounds, Color);
    }
}
