/*
 * Creates and releases render textures, each with a rotating lamp on a layer of its own. AddStage
 * takes a stage from the provider, and RemoveStage gives back the latest one. The layer ties the
 * parts together: it names the lamp, picks its colour and selects the image that shows the
 * texture.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Adds and removes stages, of which there can be eight. Each draws a lamp of its own.</summary>
public sealed class StagesPageView : Component
{
    [Authored] private List<RuntimeRenderTextureRawImageController> images = [];
    [Authored] private Label told = null!;

    private readonly RenderTextureProvider provider = new();
    private readonly Stack<RuntimeRenderTextureData> stages = new();
    private SceneObject world = null!;
    private Camera view = null!;

    [Wired]
    public void AddStage()
    {
        // Null means that no stage could be had, and nothing has been changed by then.
        if (provider.Create((420, 420)) is not { } stage)
        {
            told.Text = "All eight stages are in use.";
            return;
        }

        var lamp = new SceneObject($"Lamp {stage.Layer}", world.Transform);
        // Layers 0 to 7 become fractions 0 to 1, from warm yellow to blue.
        lamp.AddComponent<Lamp>().Color = Color.Lerp(new(1, 0.84f, 0.56f), new(0.35f, 0.6f, 0.92f), stage.Layer / 7f);
        stage.SetCullingLayerForSceneObject(lamp, recursively: true);
        stage.CreateRenderTextureCameraFrom(view);
        stages.Push(stage);
        // The layer is the index, so the list needs an image for each layer in use.
        images[stage.Layer].RuntimeRenderTextureData = stage;
        Tween.Value(lamp, 0, 360, 4, x => lamp.Transform.LocalEulerAngles = new(0, 0, x)).Repeat();
        told.Text = $"{provider.Count} of {RenderTextureProvider.MaxRenderTextureCount}";
    }

    [Wired]
    public void RemoveStage()
    {
        if (!stages.TryPop(out var stage))
            return;
        // Removed at once, so that a later lamp of the same name can't be confused with it.
        world.Transform.Find($"Lamp {stage.Layer}")!.SceneObject.DestroyNow();
        stage.Release();
        told.Text = $"{provider.Count} of {RenderTextureProvider.MaxRenderTextureCount}";
    }

    protected override void OnCreated()
    {
        world = new SceneObject("World");
        view = new SceneObject("View", world.Transform).AddComponent<Camera>();
        view.Transform.LocalPosition = new(0, 0, -100);
        (view.OrthographicSize, view.Aspect, view.CullingMask) = (210, 1, 0);
        // This camera only serves as the model for the stages' cameras, so it doesn't render
        // itself.
        view.Enabled = false;
    }

    protected override void OnDestroyed()
    {
        foreach (var stage in stages)
            stage.Release();
        // The world has no parent, so it wouldn't go with the page.
        world.Destroy();
    }

    private sealed class Lamp : WorldRenderer
    {
        /// <summary>
        /// Has to enclose all that Draw paints; the largest oval reaches 180 from the centre.
        /// </summary>
        protected override Rect Bounds => new(-200, -200, 400, 400);

        protected override void Draw(Painter painter)
        {
            painter.FillOval(new(-180, -180, 360, 360), Color with { A = 0.25f });
            painter.FillOval(new(-90, -20, 180, 180), Color);
            painter.DrawLine(new(0, 0), new(0, -170), 24, Color);
        }
    }
}
