using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

public enum FrameMatch
{
    MatchWidthOrHeight = 0,

    /// <summary>Covers the whole view.</summary>
    Expand = 1,

    /// <summary>Fits into the view.</summary>
    Shrink = 2,
}

/// <param name="Across">None where only the position counts.</param>
/// <param name="ParallaxPosition">None where the picture doesn't lag behind the camera; so with its scale.</param>
public readonly record struct FramePlacing(float? Across, float? Up, Vector3 ScaleFactor, Vector3 Position, float? ParallaxPosition, float? ParallaxScale);

/// <summary>Scales a picture of any size to what the scene's camera sees at its depth, and a little more when the camera trembles.</summary>
public sealed class DialogueFrame : Component
{
    private const float WidestUpright = 0.8f;

    [Authored] private FrameMatch matchMode;
    [Authored] private float matchWidthOrHeight;
    [Authored] private bool extendFrameSizeWithCameraNoise = true;
    [Authored] private float extendMultiplier = 1;
    [Authored] private Vector3 additiveScaleFactor = Vector3.One;
    [Authored] private bool applyLocalPositionParallax;
    [Authored] private Vector3 parallaxLocalPosition;
    [Authored] private bool applyLocalScaleParallax;
    [Authored] private float parallaxLocaleScale;
    private DialogueScene? rootScene;
    private bool knowsScene;
    private readonly float?[] alignment = new float?[2];
    private float lastBeside;

    /// <summary>On top of the scale that fits; for orthographic cameras only.</summary>
    public Vector3 AdditiveScaleFactor { get => additiveScaleFactor; set => additiveScaleFactor = value; }
    public bool ApplyLocalPositionParallax => applyLocalPositionParallax;
    public Vector3 ParallaxLocalPosition => parallaxLocalPosition;
    public bool ApplyLocalScaleParallax => applyLocalScaleParallax;

    /// <summary>At 1 the picture keeps its size on the screen while the camera zooms.</summary>
    public float ParallaxLocaleScale => parallaxLocaleScale;

    /// <summary>How its pictures lie on the stage, whatever their size.</summary>
    public FramePlacing Placing
    {
        get => new(
            alignment[0], alignment[1], additiveScaleFactor, Transform.LocalPosition,
            applyLocalPositionParallax ? parallaxLocalPosition.X : null, applyLocalScaleParallax ? parallaxLocaleScale : null);
        set
        {
            (alignment[0], alignment[1], additiveScaleFactor, Transform.LocalPosition) = (value.Across, value.Up, value.ScaleFactor, value.Position);
            SetParallax(value.ParallaxPosition, value.ParallaxScale);
            ForceResize();
            for (var axis = 0; axis < 2; axis++)
            {
                if (alignment[axis] is { } normalized)
                    SetNormalizedAlignment(axis, normalized);
            }
        }
    }

    private float Beside => RootScene?.Beside ?? 0;

    /// <summary>Without what trembling adds.</summary>
    public Vector2 FrameSize { get; private set; }
    public RectTransform RectTransform => Transform as RectTransform ?? SceneObject.AddComponent<RectTransform>();

    public DialogueScene? RootScene
    {
        get
        {
            if (!knowsScene)
                (rootScene, knowsScene) = (GetComponentInParent<DialogueScene>(), true);
            return rootScene != null ? rootScene : null;
        }
    }

    /// <summary>Raised whenever the size was found anew.</summary>
    public event Action? OnFrameSizeChanged;

    /// <summary>Fits now rather than in the next frame.</summary>
    public void ForceResize()
    {
        ConstrainZ();
        UpdateFrameAndTransformForZ();
    }

    /// <summary>Keeps the picture between the near and the far end of a perspective camera.</summary>
    public void ConstrainZ()
    {
        if (RootScene?.OutputCamera is not { Orthographic: false } camera)
            return;
        var near = camera.Transform.TransformPoint(new(0, 0, camera.NearClipPlane)).Z;
        var far = camera.Transform.TransformPoint(new(0, 0, camera.FarClipPlane)).Z;
        var at = Transform.Position;
        Transform.Position = at with { Z = Math.Clamp(at.Z, Math.Min(near, far), Math.Max(near, far)) };
    }

    public void UpdateFrameAndTransformForZ()
    {
        if (RootScene is not { } scene)
            return;
        if (scene.OutputCamera is { Orthographic: true })
            UpdateFrameAndTransformForOrtho();
        else
            UpdateFrameAndTransformForZPersp();
    }

    public void UpdateFrameAndTransformForOrtho()
    {
        if (RootScene is not { } scene)
            return;
        var view = scene.TargetWorldSize;
        var scale = SetFrameSize(view);
        if (TryGetExtendedOffsetByCameraNoise(out var extended))
        {
            scale = GetFrameScaleFactor(view + extended);
            if (applyLocalScaleParallax)
                scale /= (scene.CameraZoom - 1) * parallaxLocaleScale + 1;
        }
        Transform.LocalScale = scale * additiveScaleFactor;
    }

    public void UpdateFrameAndTransformForZPersp()
    {
        if (RootScene is not { } scene || !scene.TryGetCameraLens(out var fieldOfView, out var aspect))
            return;
        var target = scene.TargetWorldSize;
        var distance = DialogueScene.CalculatePerspectiveDepthZForSize(fieldOfView, aspect, target);
        var view = DialogueScene.CalculatePerspectiveSizeAtCamZ(fieldOfView, target.X / target.Y, Transform.Position.Z + distance);
        var scale = SetFrameSize(view);
        if (TryGetExtendedOffsetByCameraNoise(out var extended))
            scale = GetFrameScaleFactor(view + extended);
        Transform.LocalScale = new(scale);
    }

    /// <summary>What the scene's camera sees at a distance.</summary>
    public Vector2 SizeAtZ(float z) => RootScene is { } scene && scene.TryGetCameraLens(out var fieldOfView, out var aspect)
        ? DialogueScene.CalculatePerspectiveSizeAtCamZ(fieldOfView, aspect, z)
        : default;

    /// <summary>On a stage that takes a whole window, an upright picture fills the middle.</summary>
    public float GetFrameScaleFactor(Vector2 screenSize)
    {
        var size = RectTransform.Size;
        if (RootScene is { Beside: > 0 and var beside } && size.X < size.Y * WidestUpright)
            screenSize.X -= 2 * beside;
        return CalculateScaleFactor(matchMode, matchWidthOrHeight, screenSize, size);
    }

    public Vector2 GetLocalFrameSize(Vector2 screenSize) => RectTransform.Size * GetFrameScaleFactor(screenSize);

    public static float CalculateScaleFactor(FrameMatch mode, float match, Vector2 view, Vector2 rect)
    {
        if (rect.X == 0 || rect.Y == 0)
            return 1;
        var ratio = view / rect;
        return mode switch
        {
            FrameMatch.MatchWidthOrHeight => MathF.Pow(2, float.Lerp(MathF.Log2(ratio.X), MathF.Log2(ratio.Y), Math.Clamp(match, 0, 1))),
            FrameMatch.Expand => Math.Max(ratio.X, ratio.Y),
            FrameMatch.Shrink => Math.Min(ratio.X, ratio.Y),
            _ => 1,
        };
    }

    /// <summary>How much wider and higher the view gets by the trembling of the scene's camera.</summary>
    public bool TryGetExtendedOffsetByCameraNoise(out Vector2 extended)
    {
        extended = default;
        if (!extendFrameSizeWithCameraNoise || RootScene?.Noise?.Profile is not { } profile)
            return false;
        for (var i = 0; i < profile.Position.Count; i++)
        {
            var (x, y, _) = profile.Position[i];
            extended = Vector2.Max(extended, Vector2.Abs(new Vector2(x.Amplitude, y.Amplitude) * extendMultiplier));
        }
        return true;
    }

    public void AlignLeft() => SetNormalizedAlignment(0, 0);

    public void AlignRight() => SetNormalizedAlignment(0, 1);

    public void AlignCenter() => SetNormalizedAlignment(0, 0.5f);

    /// <summary>Pictures of another size that come later are aligned in the same way.</summary>
    /// <param name="axis">0 across, 1 up.</param>
    /// <param name="normalized">0 holds the left or lower sides of frame and parent together, 1 the others.</param>
    public void SetNormalizedAlignment(int axis, float normalized)
    {
        CheckAxis(axis);
        alignment[axis] = normalized;
        if (GetParentRectTransform() is not { } parent)
            return;
        var at = RectTransform.AnchoredPosition;
        at[axis] = (1 - 2 * Math.Clamp(normalized, 0, 1)) * (Inner(axis) - Outer(parent, axis));
        RectTransform.AnchoredPosition = at;
    }

    public float NormalizedPosition(int axis)
    {
        CheckAxis(axis);
        if (GetParentRectTransform() is not { } parent)
            return 0;
        var (inner, outer) = (Inner(axis), Outer(parent, axis));
        return inner == outer ? 0 : 1 - (inner + RectTransform.AnchoredPosition[axis] - outer) / (2 * (inner - outer));
    }

    public RectTransform? GetParentRectTransform()
    {
        for (var at = Transform.Parent; at is not null; at = at.Parent)
        {
            if (at is RectTransform rect)
                return rect;
        }
        return null;
    }

    public void SetParallax(float? position, float? scale)
    {
        (parallaxLocaleScale, applyLocalScaleParallax) = (scale ?? 0, scale is not null);
        (parallaxLocalPosition, applyLocalPositionParallax) = (new(position ?? 0, position ?? 0, 0), position is not null);
    }

    protected override void OnUpdate()
    {
        if (RootScene is not null)
            ForceResize();
    }

    protected override void OnParentChanged() => knowsScene = false;

    private float SetFrameSize(Vector2 view)
    {
        var (scale, before, hasMoved) = (GetFrameScaleFactor(view), FrameSize, Beside != lastBeside);
        lastBeside = Beside;
        FrameSize = RectTransform.Size * scale;
        for (var axis = 0; axis < 2; axis++)
        {
            if ((hasMoved || FrameSize[axis] != before[axis]) && alignment[axis] is { } normalized)
                SetNormalizedAlignment(axis, normalized);
        }
        OnFrameSizeChanged.Tell("another size of a frame");
        return scale;
    }

    private float Inner(int axis) => FrameSize[axis] * RectTransform.Pivot[axis];

    /// <summary>A stage that takes a whole window shows more than its own width.</summary>
    private float Outer(RectTransform parent, int axis) => parent.Size[axis] * parent.Pivot[axis] + (axis == 0 ? Beside : 0);

    private static void CheckAxis(int axis)
    {
        if (axis is not (0 or 1))
            throw new ArgumentOutOfRangeException(nameof(axis), axis, "A frame has an axis 0 (across) and an axis 1 (up).");
    }
}

/// <summary>Gives the rect of a sprite renderer the size of each new sprite.</summary>
public sealed class DialogueSpriteRendererFrameSizer : Component
{
    private SpriteRenderer? spriteRenderer;

    public SpriteRenderer? SpriteRenderer => spriteRenderer != null ? spriteRenderer : spriteRenderer = GetComponent<SpriteRenderer>();
    public RectTransform RectTransform => Transform as RectTransform ?? SceneObject.AddComponent<RectTransform>();

    protected override void OnEnabled()
    {
        if (SpriteRenderer is { } renderer)
            renderer.SpriteChanged += Resize;
    }

    protected override void OnDisabled()
    {
        if (SpriteRenderer is { } renderer)
            renderer.SpriteChanged -= Resize;
    }

    private void Resize(SpriteRenderer renderer)
    {
        if (renderer.Shown is not { } sprite)
            return;
        RectTransform.SetSizeWithCurrentAnchors(0, sprite.WorldBounds.Width);
        RectTransform.SetSizeWithCurrentAnchors(1, sprite.WorldBounds.Height);
    }
}
