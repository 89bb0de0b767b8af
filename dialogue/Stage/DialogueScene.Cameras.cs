using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialogueScene
{
    private const float ToRadians = MathF.PI / 180;
    private const float Rounding = 0.001f;
    private const int MostChannels = 16;

    private CustomBlends? blendOverride;
    private CustomBlends? savedBlends;
    private CameraNoise? noise;

    /// <summary>Trembling of the main virtual camera.</summary>
    public CameraNoise? Noise => Alive(noise) ?? (noise = DefaultVirtualCamera?.GetComponent<CameraNoise>());

    public TargetGroup? TargetGroup { get => Alive(targetGroup); set => targetGroup = value; }
    public IReadOnlyList<TargetGroup> FocusTargetGroups => focusTargetGroups;

    /// <summary>In pixels, added to each side of what the cameras may see.</summary>
    public Insets ExtendCameraBoundaryOffset { get; set; }

    /// <summary>How much nearer the output camera is than the live camera's own lens.</summary>
    public float CameraZoom => MainCameraBrain?.Live is { } live && OutputCamera is { OrthographicSize: > 0 } output
        ? live.Lens.OrthographicSize / output.OrthographicSize
        : 1;

    /// <summary>Zoom of the story camera that is shown.</summary>
    public float VirtualCameraZoom => MainCameraBrain?.Live?.GetComponent<DialogueCamera>()?.Zoom ?? 1;

    /// <summary>Keeps the main camera from seeing more than there is.</summary>
    public void UpdateCameraConfinerBounds()
    {
        if (DefaultVirtualCamera is not { } camera)
            return;
        var size = GetConfinerSize();
        if (camera.Lens.OrthographicSize > size.Y / 2)
            camera.Lens = camera.Lens with { OrthographicSize = size.Y / 2 };
        if (camera.GetComponent<PositionComposer>() is { } composer)
            composer.HardLimitSize = Vector2.One;
        UpdateCameraZoomLimits(size);
    }

    public void ResetConfinerBoundsToCameraSize() => UpdateCameraConfinerBounds();

    public void UpdateCameraZoomLimits(Vector2 size)
    {
        if (!backgroundFrameLimitsZoom || OutputCamera is not { Orthographic: true } || DefaultVirtualCamera is not { } camera)
            return;
        var limited = Math.Max(1, Math.Min(camera.Lens.OrthographicSize, size.Y / 2));
        if (limited != camera.Lens.OrthographicSize)
            camera.Lens = camera.Lens with { OrthographicSize = limited };
    }

    /// <summary>The stage, or the background where that is larger.</summary>
    public Vector2 GetConfinerSize() => backgroundFrameResizesCameraConfinerCollider && BackgroundFrame is { } frame
        ? Vector2.Max(TargetWorldSize, frame.GetLocalFrameSize(TargetWorldSize))
        : TargetWorldSize;

    /// <summary>In the scene's own space. The cameras' views stay within.</summary>
    public Box GetConfinerBounds()
    {
        var half = GetConfinerSize() / 2;
        var (left, top, right, bottom) = ExtendCameraBoundaryOffset;
        return Box.FromMinMax(
            new(-half - new Vector2(left, bottom) / pixelsPerUnit, 0),
            new(half + new Vector2(right, top) / pixelsPerUnit, 0));
    }

    /// <summary>
    /// What can be seen without an edge: the background as it is drawn, held to a side or with something to spare for a trembling camera.
    /// One that doesn't fill the stage leaves the confiner as it is.
    /// </summary>
    public Box GetPictureBounds()
    {
        var bounds = GetConfinerBounds();
        if (BackgroundFrame is not { } frame)
            return bounds;
        var (rect, place, scale) = (frame.RectTransform.Rect, frame.Transform.LocalPosition, Vector3.Abs(frame.Transform.LocalScale));
        var (left, top, right, bottom) = ExtendCameraBoundaryOffset;
        var from = place + new Vector3(rect.Min, 0) * scale - new Vector3(left, bottom, 0) / pixelsPerUnit;
        var to = place + new Vector3(rect.Max, 0) * scale + new Vector3(right, top, 0) / pixelsPerUnit;
        var (min, max) = (bounds.Min, bounds.Max);
        for (var axis = 0; axis < 2; axis++)
        {
            if (rect.Size[axis] * scale[axis] >= TargetWorldSize[axis] - Rounding)
                (min[axis], max[axis]) = (from[axis], to[axis]);
        }
        return Box.FromMinMax(min, max);
    }

    /// <summary>The next picture of the main virtual camera cuts to its place.</summary>
    public void InstantCameraStateInvalidation()
    {
        if (DefaultVirtualCamera is { } camera)
            camera.PreviousStateValid = false;
    }

    public bool TryGetCameraLens(out float fieldOfView, out float aspect)
    {
        var camera = OutputCamera;
        (fieldOfView, aspect) = camera is null ? (0, 0) : (camera.FieldOfView, camera.Aspect);
        return camera is not null;
    }

    /// <summary>The stage and the room between it and a camera that just sees all of it.</summary>
    public Box GetBoundary()
    {
        var (size, lens) = (TargetWorldSize, DefaultVirtualCamera?.Lens ?? Lens.Usual);
        var depth = CalculatePerspectiveDepthZForSize(lens.FieldOfView, TargetAspect, size);
        return new(new(0, 0, depth / 2), new(size / 2, depth / 2));
    }

    /// <summary>The distance from which a view just covers the size.</summary>
    public static float CalculatePerspectiveDepthZForSize(float fieldOfView, float aspect, Vector2 size)
    {
        var slope = MathF.Tan(fieldOfView * ToRadians / 2);
        return aspect <= size.X / size.Y ? size.Y / 2 / slope : size.X / 2 / (aspect * slope);
    }

    public static Vector2 CalculatePerspectiveSizeAtCamZ(float fieldOfView, float aspect, float z)
    {
        var height = 2 * z * MathF.Tan(fieldOfView * ToRadians / 2);
        return new(height * aspect, height);
    }

    public static Box GetPerspectiveBoundsToConfineCamera(float fieldOfView, float aspect, float depthZ, Vector2 worldReferenceSize)
    {
        var depth = CalculatePerspectiveDepthZForSize(fieldOfView, aspect, worldReferenceSize);
        var room = Vector2.Max(worldReferenceSize - CalculatePerspectiveSizeAtCamZ(fieldOfView, aspect, depthZ), new(0.001f));
        return new(new(0, 0, -depth / 2), new(room / 2, depth / 2));
    }

    public static Box GetOrthographicBoundsToConfineCamera(float orthographicSize, float aspect, float depthZ)
    {
        _ = depthZ;
        return new(default, new(orthographicSize * aspect, orthographicSize, 500));
    }

    /// <summary>Where the cameras look: left, center and right place of the stage.</summary>
    public void SetFocusWeights(float left, float center, float right)
    {
        if (TargetGroup is { } own)
            SetWeights(own, left, center, right);
        foreach (var group in focusTargetGroups)
        {
            if (group != null)
                SetWeights(group, left, center, right);
        }
    }

    public (float Left, float Center, float Right) GetFocusWeights() => (WeightOf(0), WeightOf(1), WeightOf(2));

    public void SetNoiseScalor(float value)
    {
        if (Noise is { } own)
            own.AmplitudeGain = value;
    }

    public float GetNoiseScalor() => Noise?.AmplitudeGain ?? 0;

    public void SetNoiseSettings(NoiseProfile? profile)
    {
        if (Noise is { } own)
            own.Profile = profile;
    }

    public void ClearNoiseSettings() => SetNoiseSettings(null);

    /// <summary>Replaces the blend between the same two cameras. "*" stands for any camera.</summary>
    public void CreateCameraBlend(CustomBlend customBlend)
    {
        if (MainCameraBrain is not { } brain)
            return;
        var blend = WithWildcards(customBlend);
        if (blendOverride is null)
        {
            savedBlends = brain.CustomBlends;
            brain.CustomBlends = blendOverride = new() { Name = "Custom Blend Override", Blends = [.. savedBlends?.Blends ?? []] };
        }
        var blends = blendOverride.Blends;
        var at = blends.FindIndex(x => x.From == blend.From && x.To == blend.To);
        if (at < 0)
            blends.Add(blend);
        else
            blends[at] = blend;
    }

    public void RemoveCameraBlend(CustomBlend customBlend)
    {
        var blend = WithWildcards(customBlend);
        var at = blendOverride?.Blends.FindIndex(x => x.From == blend.From && x.To == blend.To && x.Blend.Style == blend.Blend.Style) ?? -1;
        if (at >= 0)
            blendOverride!.Blends.RemoveAt(at);
    }

    private static CustomBlend WithWildcards(CustomBlend blend) => blend with
    {
        From = blend.From == "*" ? CustomBlends.AnyCamera : blend.From,
        To = blend.To == "*" ? CustomBlends.AnyCamera : blend.To,
    };

    private static void SetWeights(TargetGroup group, params ReadOnlySpan<float> weights)
    {
        for (var i = 0; i < Math.Min(weights.Length, group.Members.Count); i++)
            group.Members[i].Weight = weights[i];
    }

    private float WeightOf(int slot) => TargetGroup is { } group && slot < group.Members.Count ? group.Members[slot].Weight : 0;

    /// <summary>Two scenes can stand side by side: each one's brain shows its own cameras only.</summary>
    private void ChooseChannel()
    {
        if (MainCameraBrain is not { } brain)
            return;
        var used = 0;
        foreach (var camera in Host.Part<SceneRenderer>().Cameras)
        {
            if (camera.GetComponent<CameraBrain>() is { ChannelMask: not -1 } other && other != brain
                && camera.GetComponentInParent<DialogueScene>() is not null)
            {
                used |= other.ChannelMask;
            }
        }
        for (var channel = 0; channel < MostChannels; channel++)
        {
            if ((used & 1 << channel) != 0)
                continue;
            brain.ChannelMask = 1 << channel;
            break;
        }
        if (DefaultVirtualCamera is { } main)
            main.Channel = brain.ChannelMask;
    }
}
