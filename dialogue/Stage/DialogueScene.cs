using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The root of a story's stage: its places for actors, its background and its cameras. Measures are units of the world,
/// with the origin in the middle of the picture.
/// </summary>
public sealed partial class DialogueScene : Component, IDialogueStage
{
    public static readonly Vector2 DefaultSize = new(10.8f, 23.4f);

    /// <summary>How far the places on the left and right move apart for each unit of room beside them, as a part of their distance.</summary>
    private const float SpreadBeside = 0.133f;

    [Authored] private float pixelsPerUnit = 100;
    [Authored] private Vector2 targetResolution = new(1080, 2340);
    [Authored] private CameraBrain? mainCameraBrain;
    [Authored] private Camera? characterCamera;
    [Authored] private VirtualCamera? defaultVirtualCamera;
    [Authored] private DialogueFrame? backgroundFrame;
    [Authored] private bool backgroundFrameResizesCameraConfinerCollider = true;
    [Authored] private bool backgroundFrameLimitsZoom = true;
    [Authored] private RectTransform? stageFloorLeft;
    [Authored] private RectTransform? stageFloorCenter;
    [Authored] private RectTransform? stageFloorRight;
    [Authored] private RectTransform? stageForCloseUp;
    [Authored] private Transform? cameraShakes;
    [Authored] private bool renderBackgroundVFX = true;
    [Authored] private TargetGroup? targetGroup;
    [Authored] private List<TargetGroup> focusTargetGroups = [];

    private DialogueSceneObjectsManager? objectsManager;
    private RenderTextureProvider? renderTextureProvider;
    private RuntimeRenderTextureData? sceneRenderTexture;
    private CancellationTokenSource backgroundFades = new();
    private DialogueFrame? coveredFrame;

    public CameraBrain? MainCameraBrain { get => Alive(mainCameraBrain); set => mainCameraBrain = value; }
    public VirtualCamera? DefaultVirtualCamera { get => Alive(defaultVirtualCamera); set => defaultVirtualCamera = value; }
    public Camera? OutputCamera => MainCameraBrain?.OutputCamera;
    public RectTransform RectTransform => Transform as RectTransform ?? SceneObject.AddComponent<RectTransform>();

    public RectTransform? StageFloorLeft => Alive(stageFloorLeft);
    public RectTransform? StageFloorCenter => Alive(stageFloorCenter);
    public RectTransform? StageFloorRight => Alive(stageFloorRight);
    public RectTransform? StageForCloseUp => Alive(stageForCloseUp);

    public DialogueFrame? BackgroundFrame { get => Alive(backgroundFrame); set => backgroundFrame = value; }
    public SpriteRenderer? BackgroundRenderer => BackgroundFrame?.GetComponent<SpriteRenderer>();

    /// <summary>Switches what blurs the background when the camera comes near.</summary>
    public bool RenderBackgroundVFX { get => renderBackgroundVFX; set => renderBackgroundVFX = value; }

    public Vector2 TargetWorldSize => targetResolution / pixelsPerUnit + new Vector2(2 * Beside, 0);
    public float TargetAspect => TargetWorldSize.X / TargetWorldSize.Y;

    public float Beside { get; private set; }

    public int BackgroundSceneObjectLayer =>
        Alive(characterCamera) is not null ? Layers.Backdrop : MainCameraBrain?.SceneObject.Layer ?? SceneObject.Layer;

    /// <summary>Effects, props and cameras, by name.</summary>
    public DialogueSceneObjectsManager ObjectsManager => objectsManager ??= new(null) { Scene = this };

    [Inject]
    public void Constructor(RenderTextureProvider provider, RenderTextureFadeService fadeService) =>
        (renderTextureProvider, objectsManager) = (provider, new(fadeService) { Scene = this });

    /// <summary>Adds an object below the scene, visible to the same cameras.</summary>
    public void Add(SceneObject item)
    {
        item.Transform.SetParent(Transform);
        item.SetLayerDescending(SceneObject.Layer);
    }

    public void AddBackgroundObject(SceneObject item)
    {
        item.Transform.SetParent(Transform);
        item.SetLayerDescending(BackgroundSceneObjectLayer);
    }

    /// <summary>False when it shows that sprite already.</summary>
    public bool SetBackgroundSprite(Sprite? sprite)
    {
        if (BackgroundRenderer is not { } renderer || ReferenceEquals(renderer.Sprite, sprite))
            return false;
        renderer.Sprite = sprite;
        return true;
    }

    public void SetBackgroundAlpha(float alpha) => BackgroundRenderer?.SetAlpha(alpha);

    public float GetBackgroundAlpha() => BackgroundRenderer?.GetAlpha() ?? 0;

    public Task FadeOutBackgroundAsync(float duration) => FadeBackgroundAsync(GetBackgroundAlpha(), 0, duration);

    public Task FadeInBackgroundAsync(float duration) => FadeBackgroundAsync(0, 1, duration);

    /// <summary>The new background comes in on top of the old one, which goes when it is covered.</summary>
    /// <param name="prepare">Called when the new background is in place, before it can be seen.</param>
    public async Task CrossFadeBackgroundAsync(Sprite sprite, float duration, Action? prepare = null)
    {
        if (BackgroundFrame is not { } old || BackgroundRenderer is not { } oldRenderer)
            return;
        var frame = ObjectCopier.Copy(old, old.Transform.Parent);
        var renderer = frame.GetComponent<SpriteRenderer>()!;
        renderer.SetAlpha(0);
        renderer.Sprite = sprite;
        oldRenderer.SortingOrder -= 10;
        (backgroundFrame, coveredFrame) = (frame, old);
        frame.Placing = old.Placing;
        prepare?.Invoke();
        frame.ForceResize();
        await FadeBackgroundAsync(0, 1, duration);
        if (coveredFrame == old)
            EndBackgroundFades();
    }

    /// <summary>Whatever comes or goes on its way stops there; a background that is being covered has gone.</summary>
    public void EndBackgroundFades()
    {
        backgroundFades.Cancel();
        backgroundFades = new();
        if (Alive(coveredFrame) is not { } covered)
            return;
        coveredFrame = null;
        covered.SceneObject.Destroy();
        SetBackgroundAlpha(1);
    }

    public RuntimeRenderTextureData? GetRenderTextureForScene() => sceneRenderTexture;

    /// <summary>The whole scene as one picture. None while all stages are in use; ask again later.</summary>
    public RuntimeRenderTextureData? GetOrCreateRenderTextureForScene()
    {
        if (sceneRenderTexture is not null || OutputCamera is not { } camera)
            return sceneRenderTexture;
        sceneRenderTexture = renderTextureProvider?.Create(((int)targetResolution.X, (int)targetResolution.Y));
        sceneRenderTexture?.UseExternalCameraForRender(camera);
        sceneRenderTexture?.SetCullingLayerForSceneObject(SceneObject, recursively: true);
        return sceneRenderTexture;
    }

    /// <summary>Takes the width of the image that shows the scene, in pixels. People use the room that there is.</summary>
    public void FitTo(float width)
    {
        var beside = Math.Max(0, width - targetResolution.X) / 2 / pixelsPerUnit;
        if (beside == Beside || sceneRenderTexture?.AttachedRenderTexture is not { } texture)
            return;
        var spread = (1 + beside * SpreadBeside) / (1 + Beside * SpreadBeside);
        Beside = beside;
        texture.Resize(Math.Max(width, targetResolution.X), targetResolution.Y);
        foreach (var floor in (ReadOnlySpan<RectTransform?>)[StageFloorLeft, StageFloorRight])
        {
            if (floor is not null)
                floor.LocalPosition = floor.LocalPosition with { X = floor.LocalPosition.X * spread };
        }
        FitCamera();
        BackgroundFrame?.ForceResize();
        foreach (var actor in GetComponentsInChildren<DialogueTransform>())
            actor.Refit();
    }

    protected override void OnCreated()
    {
        targetGroup?.SceneObject.SetActive(true);
        ChooseChannel();
        FindShakes();
    }

    protected override void OnLateUpdate()
    {
        FitCamera();
        UpdateCameraConfinerBounds();
    }

    private void FitCamera()
    {
        if (OutputCamera is not { } camera)
            return;
        camera.Aspect = TargetAspect;
        camera.Viewport = FillTarget(camera.TargetSize);
    }

    /// <summary>As wide as the target and in its middle. What a lower screen has no place for is cut off above and below.</summary>
    private Rect FillTarget(Vector2 target)
    {
        var height = target.X / target.Y / TargetAspect;
        return new(0, (1 - height) / 2, 1, height);
    }

    protected override void OnDestroyed()
    {
        backgroundFades.Cancel();
        if (MainCameraBrain is { } brain && blendOverride is not null)
            brain.CustomBlends = savedBlends;
        sceneRenderTexture?.Release();
        sceneRenderTexture = null;
    }

    private Task FadeBackgroundAsync(float from, float to, float duration)
    {
        // The frame that shows now: another may take its place before this fade is over.
        var renderer = BackgroundRenderer;
        return renderer is null
            ? Task.CompletedTask
            : Animations.AnimateAsync((float alpha) => renderer.SetAlpha(alpha), from, to, duration, token: backgroundFades.Token);
    }

    /// <summary>What templates and callers left out or destroyed is none.</summary>
    private static T? Alive<T>(T? part) where T : EngineObject => part != null ? part : null;
}
