using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets it rain over a story: a curtain before the place, and drops on the pane between the stage and the reader.</summary>
[Requires(typeof(DialogueScenePlaybackController))]
public sealed class RainfallController : DialoguePlaybackBase
{
    private const int MostDrops = 100;

    private readonly PlaybackValue<Rain> rain = new("rain", Rain.None);
    private InjectableInstantiator instantiator = null!;
    private Material? runtimeMaterial;
    private RainfallSceneBackdrop? backdrop;
    private Rain shown = Rain.None;

    /// <summary>What is loaded for an earlier rain comes too late.</summary>
    private int changes;

    private sealed record Rain(string Level, bool DontDistortScreen, bool DontUseBackdrop)
    {
        public static readonly Rain None = new("", false, false);
    }

    public RainfallControlParameters[] ControlParameters { get; set; } = RainfallControlParameters.Usual;

    /// <summary>The level's name; empty without rain.</summary>
    public string CurrentControl => rain.Value.Level;

    public RainfallSceneBackdrop? Backdrop => backdrop != null ? backdrop : null;

    private DialogueScenePlaybackController Stage => GetComponent<DialogueScenePlaybackController>()!;

    [Inject]
    public void Construct(InjectableInstantiator instantiator) => this.instantiator = instantiator;

    protected override void OnInitialized()
    {
        base.OnInitialized();
        Presenter!.AddCommandHandler(new PlaybackCommandHandlerAction(Presenter.CreateCommandKey<RainfallEffectCommandKey>(), HandleCommand));
        Presenter.CreateReplayRecorderHandler(nameof(RainfallController), SceneObject, x => rain.Write(x), ReadSnapshot);
    }

    protected override void OnDisconnected()
    {
        base.OnDisconnected();
        RemoveBackdropAndScreenEffect();
    }

    /// <summary>Places change and fade into one another; the rain stays before the one that is there.</summary>
    protected override void OnLateUpdate()
    {
        if (Backdrop is not { } curtain || Stage.DialogueScene?.BackgroundFrame is not { } frame)
            return;
        curtain.Size = frame.FrameSize;
        curtain.Transform.Position = frame.Transform.Position;
    }

    private void HandleCommand(IRunDialogueCommandContext context)
    {
        var command = context.Command;
        rain.Value = new(
            RainfallEffectCommandKey.LevelOf(command), command.ContainsValue(RainfallEffectCommandKey.DONT_DISTORT_SCREEN), command.ContainsValue(RainfallEffectCommandKey.DONT_USE_BACKDROP));
        UpdateControl();
        context.Success = true;
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        rain.Read(reader);
        if (rain.Value != shown)
            UpdateControl();
    }

    private void UpdateControl()
    {
        RemoveBackdropAndScreenEffect();
        shown = rain.Value;
        if (RainfallControlParameters.Find(ControlParameters, shown.Level) is not { } level)
            return;
        if (!level.DontUseBackdrop && !shown.DontUseBackdrop)
            CreateBackdropAsync(level, changes).Forget();
        if (!level.DontDistortScreen && !shown.DontDistortScreen)
            CreateEffectAsync(level, changes).Forget();
    }

    private void RemoveBackdropAndScreenEffect()
    {
        changes++;
        if (runtimeMaterial is not null && Stage.CharactersScreen?.Graphic is { } screen && screen.Material == runtimeMaterial)
            screen.Material = null;
        runtimeMaterial = null;
        Backdrop?.SceneObject.Destroy();
        backdrop = null;
    }

    private async Task CreateBackdropAsync(RainfallControlParameters level, int change)
    {
        if (await LoadAsync<SceneObject>(level.BackdropAddress) is not { } template || change != changes || Stage.DialogueScene is not { } scene)
            return;
        backdrop = instantiator.Builder(template).UseTemplateName().SetParent(scene.Transform).Instantiate()!.GetComponent<RainfallSceneBackdrop>();
        backdrop?.SceneObject.SetLayerDescending(scene.BackgroundFrame?.SceneObject.Layer ?? scene.SceneObject.Layer);
        OnLateUpdate();
    }

    private async Task CreateEffectAsync(RainfallControlParameters level, int change)
    {
        if (await LoadAsync<Material>(RainfallEffectCommandKey.ScreenMaterialAddress) is not { } material || change != changes || Stage.CharactersScreen is not { } screen)
            return;
        runtimeMaterial = material.Copy();
        var properties = runtimeMaterial.Properties;
        properties.SetFloat("_Intensity", level.Intensity);
        properties.SetFloat("_Count", Math.Clamp(level.Count, 1, MostDrops));
        properties.SetFloat("_TrailSpeed", level.TrailSpeed);
        properties.SetFloat("_TrailStrength", level.TrailStrength);
        properties.SetFloat("_DropletStrength", level.DropletStrength);
        properties.SetVector("_VisibilityEdge", level.VisibilityEdge);
        screen.Graphic.Material = runtimeMaterial;
    }

    /// <summary>What the story hasn't loaded beforehand is loaded now.</summary>
    private async Task<T?> LoadAsync<T>(string address) where T : class
    {
        var resources = Resources;
        await resources.LoadSingleMissingAssetAsync(address, address, typeof(T));
        return resources.GetAssetOrDefault<T>(address);
    }
}
