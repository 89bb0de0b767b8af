/*
 * Turns the rain command into a backdrop in the dialogue scene and a pane over the characters'
 * screen. HandleCommand and ReadSnapshot both set rain and go on to UpdateControl, which removes
 * the old objects and starts a separate load for each new one. Since loads end later, each carries
 * the value that changes had at its start, and makes nothing if that has moved on. While there is
 * a backdrop, OnLateUpdate keeps it on the background's frame.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets it rain over a story: a curtain before the place, and drops on the pane between the stage and the reader.</summary>
[Requires(typeof(DialogueScenePlaybackController))]
public sealed class RainfallController : DialoguePlaybackBase
{
    /// <summary>
    /// The upper limit for RainfallPane, which rebuilds its meshes on each draw: a level with a
    /// count of 200 still gets 100 drops.
    /// </summary>
    public const int MostDrops = 100;

    private readonly PlaybackValue<Rain> rain = new("rain", Rain.None);
    private InjectableInstantiator instantiator = null!;
    private RainfallPane? pane;
    private RainfallSceneBackdrop? backdrop;
    private Rain shown = Rain.None;

    /// <summary>What is loaded for an earlier rain comes too late.</summary>
    private int changes;

    /// <summary>
    /// As a record it is compared by its values, so ReadSnapshot notices a changed switch as well
    /// as a changed level.
    /// </summary>
    private sealed record Rain(string Level, bool DontDistortScreen, bool DontUseBackdrop)
    {
        public static readonly Rain None = new("", false, false);
    }

    public RainfallControlParameters[] ControlParameters { get; set; } = RainfallControlParameters.Usual;

    /// <summary>The level's name; empty without rain.</summary>
    public string CurrentControl => rain.Value.Level;

    /// <summary>
    /// An explicit != respects an operator that the type may define, while ?. and patterns test the
    /// bare reference. Code that runs later should therefore read the property and not the field.
    /// </summary>
    public RainfallSceneBackdrop? Backdrop => backdrop != null ? backdrop : null;

    public RainfallPane? Pane => pane != null ? pane : null;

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
        // This also raises changes, so a load still under way makes nothing after the
        // disconnection.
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
        // A command without a level gives an empty name, for which UpdateControl finds no
        // parameters: it only removes the rain.
        rain.Value = new(
            RainfallEffectCommandKey.LevelOf(command), command.ContainsValue(RainfallEffectCommandKey.DONT_DISTORT_SCREEN),
            command.ContainsValue(RainfallEffectCommandKey.DONT_USE_BACKDROP));
        UpdateControl();
        context.Success = true;
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        rain.Read(reader);
        // Going back to a place with the same rain keeps the objects, so nothing is loaded again.
        // A command, in contrast, rebuilds them even if it repeats the level.
        if (rain.Value != shown)
            UpdateControl();
    }

    private void UpdateControl()
    {
        // Has to come first, because it raises changes and the loads below take the new number. If
        // light rain starts its load with 1 and heavy rain follows at once with 2, the light one
        // finds 1 != 2 and stops.
        RemoveBackdropAndScreenEffect();
        shown = rain.Value;
        if (RainfallControlParameters.Find(ControlParameters, shown.Level) is not { } level)
            return;
        // Either side can switch a part off: the level for all its uses, or the command for this
        // one.
        if (!level.DontUseBackdrop && !shown.DontUseBackdrop)
            CreateBackdropAsync(level, changes).Forget();
        if (!level.DontDistortScreen && !shown.DontDistortScreen)
            CreateEffectAsync(level, changes).Forget();
    }

    private void RemoveBackdropAndScreenEffect()
    {
        changes++;
        Pane?.SceneObject.Destroy();
        Backdrop?.SceneObject.Destroy();
        (pane, backdrop) = (null, null);
    }

    private async Task CreateBackdropAsync(RainfallControlParameters level, int change)
    {
        // The scene is asked for after the load, since it may have changed meanwhile. Without one
        // there is no backdrop.
        if (await LoadAsync(level.BackdropAddress) is not { } template || change != changes || Stage.DialogueScene is not { } scene)
            return;
        backdrop = instantiator.Builder(template).UseTemplateName().SetParent(scene.Transform).Instantiate()!.GetComponent<RainfallSceneBackdrop>();
        backdrop?.SceneObject.SetLayerDescending(scene.BackgroundFrame?.SceneObject.Layer ?? scene.SceneObject.Layer);
        // Gives the curtain its size and place at once, without waiting for the next late update.
        OnLateUpdate();
    }

    private async Task CreateEffectAsync(RainfallControlParameters level, int change)
    {
        if (await LoadAsync(RainfallEffectCommandKey.PaneAddress) is not { } template || change != changes || Stage.CharactersScreen is not { } screen)
            return;
        // The parent matters: the pane takes the picture for its drops from the RawImage of the
        // object directly above it.
        pane = instantiator.Builder(template).UseTemplateName().SetParent(screen.Graphic.Transform).Instantiate()!.GetComponent<RainfallPane>();
        pane?.Level = level;
    }

    /// <summary>What the story hasn't loaded beforehand is loaded now.</summary>
    private async Task<SceneObject?> LoadAsync(string address)
    {
        // Taken before the wait, so that the asset is read from the same object that loaded it.
        var resources = Resources;
        await resources.LoadSingleMissingAssetAsync(address, address, typeof(SceneObject));
        return resources.GetAssetOrDefault<SceneObject>(address);
    }
}
