using System.Numerics;

namespace Nightlore.Engine;

public enum CanvasMode
{
    /// <summary>Drawn over everything that cameras show.</summary>
    Overlay,

    /// <summary>Drawn by one camera, filling its view.</summary>
    Camera,

    /// <summary>Placed in the world by its transform.</summary>
    World,
}

/// <summary>
/// Decides where the graphics below it are drawn, and in which order. A canvas inside another costs nothing: it can sort its part anew,
/// and disabling it hides the part while its objects stay active.
/// </summary>
[TemplateName("Canvas")]
public sealed class Canvas : Component
{
    [Authored] private CanvasMode mode;
    [Authored] private int order;
    [Authored] private bool overrideSorting;
    [Authored] private int sortingLayer;
    [Authored] private float planeDistance = 1;
    [Authored] private Camera? camera;
    private Matrix4x4 fittedView;

    public CanvasMode Mode
    {
        get => mode;
        set => Set(ref mode, value);
    }

    /// <summary>Canvases with a higher order are drawn on top. Used for root canvases, and where <see cref="OverrideSorting"/> is set.</summary>
    public int SortingOrder { get => order; set => Set(ref order, value); }
    public bool OverrideSorting { get => overrideSorting; set => Set(ref overrideSorting, value); }
    public int SortingLayer { get => sortingLayer; set => Set(ref sortingLayer, value); }
    public float PlaneDistance { get => planeDistance; set => Set(ref planeDistance, value); }
    public Camera? WorldCamera { get => camera; set => Set(ref camera, value); }

    public bool IsRoot => Root == this;

    /// <summary>The outermost canvas of this one's hierarchy.</summary>
    public Canvas Root
    {
        get
        {
            var root = this;
            for (var at = Transform.Parent; at is not null; at = at.Parent)
                root = at.SceneObject.GetComponent<Canvas>() ?? root;
            return root;
        }
    }

    /// <summary>The size of the screen or camera view that shows the canvas, in the engine's units.</summary>
    public Vector2 DisplaySize => WorldCamera != null && Mode != CanvasMode.Overlay ? WorldCamera.PixelSize : Host.Part<GameScreen>().Size;

    /// <summary>Units of the screen per unit of the canvas.</summary>
    public float ScaleFactor { get; internal set; } = 1;

    protected override void OnCreated() => FitToDisplay();

    protected override void OnEnabled()
    {
        Host.Part<CanvasTree>().Add(this);
        FitToDisplay();
        SceneObject.BroadcastDown(Callbacks.CanvasChanged);
    }

    protected override void OnDisabled()
    {
        Host.Part<CanvasTree>().Remove(this);
        SceneObject.BroadcastDown(Callbacks.CanvasChanged);
    }

    protected override void OnParentChanged() => Host.Part<CanvasTree>().Invalidate();

    /// <summary>Makes a root canvas fill the screen, or its camera's view.</summary>
    internal void FitToDisplay()
    {
        fittedView = View;
        if (mode == CanvasMode.World || Transform is not RectTransform rect || !IsRoot)
            return;

        var size = DisplaySize;
        var scaler = GetComponent<CanvasScaler>();
        ScaleFactor = scaler is { Enabled: true } ? scaler.FactorFor(size) : 1;
        rect.AnchorMin = rect.AnchorMax = Vector2.Zero;
        rect.Pivot = new(0.5f);
        rect.SizeDelta = size / ScaleFactor;
        if (mode == CanvasMode.Overlay || camera == null)
        {
            // An overlay canvas covers the screen, wherever its parent is.
            rect.Position = new(size / 2, 0);
            rect.Rotation = Quaternion.Identity;
            rect.LocalScale = new(ScaleFactor);
            return;
        }

        var units = camera.HeightAt(planeDistance) / size.Y * ScaleFactor;
        rect.Position = camera.Transform.Position + camera.Transform.Forward * planeDistance;
        rect.Rotation = camera.Transform.Rotation;
        rect.LocalScale = new(units);
    }

    /// <summary>Fits the canvas to its camera, but only when the view has changed, so that the game may move the canvas within the view.</summary>
    internal void FollowCamera()
    {
        if (mode == CanvasMode.Camera && !fittedView.Equals(View))
            FitToDisplay();
    }

    private Matrix4x4 View => camera == null ? default : camera.WorldToTarget;

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (!IsRunning)
            return;
        Host.Part<CanvasTree>().Invalidate();
        FitToDisplay();
        SceneObject.BroadcastDown(Callbacks.CanvasChanged);
    }
}
