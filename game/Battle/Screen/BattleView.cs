using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The battle screen. The engine hands it packets, and it plays them back one after another; while something still moves, the engine waits.
/// </summary>
/// <remarks>
/// User objects: what to show (<see cref="LocalBattleInfo"/>, <see cref="Duskmere.ReplayDesc"/> or <see cref="Duskmere.ServerBattleConfig"/>),
/// what the result brings (a PackagePayout or a <see cref="ClusterArenaProgressViewModel"/>), and whether it can be fought anew after a defeat.
/// </remarks>
public sealed partial class BattleView : UICanvasComponentView<BattleViewModel>, IBattleView, IFight, IVisualCanvasBackButtonOverride
{
    private const float CameraHeight = 2.5f;

    /// <summary>A scene of its own below this screen, filmed by a camera. The screen covers only its edges.</summary>
    [Authored] private BattleStage stageTemplate = null!;
    [Authored] private BattleAbilityDisplay skillDisplay = null!;
    [Authored] private BattleTurnQueueDisplay turnQueue = null!;
    [Authored] private SceneObject skipButton = null!;
    [Authored] private Label speedUpButtonText = null!;

    /// <summary>Where the ring begins when the player only watches: a press too many does no harm there.</summary>
    [Authored] private FirstByTab firstInFilm = null!;

    /// <summary>Opens the scene once "battleReady" is set.</summary>
    [Authored] private Animator? animator;

    /// <summary>Takes all touches until what is below is hidden; otherwise players could press through the darkness.</summary>
    [Authored] private CanvasGroup cover = null!;

    [Inject] private IModelContainerProvider<Ability> abilities = null!;
    [Inject] private IModelContainerProvider<AnimationConfig> animationConfigs = null!;
    [Inject] private IModelContainerProvider<BattleAnimation> battleAnimations = null!;
    [Inject] private IModelContainerProvider<BattleTargeting> targetings = null!;
    [Inject] private IModelContainerProvider<Buff> buffs = null!;
    [Inject] private ChibiService chibiService = null!;

    private BattleStage stage = null!;
    private List<RemoteBattlePacket> pendingPackets = [];
    private readonly List<FigurePlay> runningAnimations = [];
    private Routine? playback;
    private bool skipping;
    /// <summary>The player only watches.</summary>
    private bool replay;

    /// <summary>The packets were recorded: what was shown stays in line, and can be shown again.</summary>
    private bool streamingReplay;
    private bool paused;
    private bool isInspecting;
    private int streamIndex;

    /// <summary>Fighters who are walking in or out. After a restart, those of the former run don't count.</summary>
    private int transitioningMonsters;
    private int run;
    private float pendingBattleSpeed = 1;
    private float battleSpeed = 1;

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    public Action<ClientBattlePacket>? SendUserInput { get; set; }
    public Action? NotifyReady { get; set; }
    public bool CanContinue => !HasPending && runningAnimations.Count == 0;
    public bool IsStub => false;
    public bool OpeningComplete { get; private set; }

    public float BattleSpeed => battleSpeed;
    public BattleStage Stage => stage;

    /// <summary>The end of the battle; none while it runs.</summary>
    public BattleFinishedPacket? Outcome { get; private set; }

    /// <summary>The player may leave while everything is still on its way.</summary>
    private bool IsGone => IsExited || IsDestroyed;

    private bool HasPending => streamingReplay ? streamIndex < pendingPackets.Count : pendingPackets.Count > 0;

    public void AddPacket(RemoteBattlePacket packet) => pendingPackets.Add(packet);

    public void AddPackets(List<RemoteBattlePacket> packets) => pendingPackets.AddRange(packets);

    public void LogDebug(string message) => Logger.Log(message);

    public void LogError(string message) => Logger.LogError("Battle", message);

    public bool IsWantedAnew => ViewModel.IsWantedAnew;
    public Task Departure { get; set; } = Task.CompletedTask;

    /// <summary>Ends with the opening, or with the screen.</summary>
    public Task WaitForIntroAsync() => Wait.Until(() => OpeningComplete || IsGone);

    /// <summary>Takes back an ability that isn't aimed yet; then out of a pause, then to the end.</summary>
    public void GoBack()
    {
        if (TakeBackPick() || LookAway())
            return;
        if (paused && !isInspecting)
            DoResume();
        else if (skipButton.ActiveInHierarchy)
            AskToSkip();
    }

    public async Task InitViewAndStartBattleAsync(object? battle)
    {
        try
        {
            await InitializeBattleAsync(battle);
            await InitializeViewAsync();
            if (!IsGone)
                StartBattle();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            GiveUp(e);
        }
    }

    public async Task InitializeBattleAsync(object? battle)
    {
        switch (battle)
        {
            case LocalBattleInfo { HasWholeReplay: true } local:
                ViewModel.BackgroundAddress = local.battleData!.Background;
                (replay, streamingReplay, streamIndex) = (true, true, 0);
                pendingPackets = [.. local.battleReplayStream!];
                break;
            case LocalBattleInfo local:
                (replay, streamingReplay) = (false, false);
                await ViewModel.StartBattleLocal(this, local.battleName);
                break;
            case Duskmere.ReplayDesc desc:
                (replay, streamingReplay) = (true, false);
                ViewModel.StartBattleReplay(this, desc);
                break;
            case Duskmere.ServerBattleConfig config:
                (replay, streamingReplay) = (true, false);
                ViewModel.StartBattleReplay(this, config);
                break;
            default:
                throw new ArgumentException(
                    $"The battle screen can't show {battle ?? "nothing"}: open it with a LocalBattleInfo, a ReplayDesc or a ServerBattleConfig.");
        }
        if (replay)
            ViewModel.SetSleepTimeoutBlock();
        ShowControls();
    }

    public async Task InitializeViewAsync()
    {
        if (IsGone)
            return;
        skillDisplay.Hide();
        firstInFilm.Enabled = replay;
        foreach (var slot in Slots)
        {
            slot.InitializeSlot(AddAnimationWait, RemoveAnimationWait, ViewModel);
            slot.InitInspect(x => InspectAsync(x).Forget(), MeansInspect);
        }
        var background = await ViewModel.GetBackgroundTemplateAsync();
        if (IsGone)
            return;
        stage.ShowBackground(background, ViewModel);
        if (animator != null)
            animator.SetBool("battleReady", true);
        else
            OpeningComplete = true;
    }

    public void StartBattle()
    {
        var camera = stage.SkeletonCamera.Transform;
        camera.Position = camera.Position with { Y = CameraHeight };
        playback = StartRoutine(PlayPackets());
    }

    /// <summary>Begins the same battle from its start.</summary>
    public void ResetViewAndStartBattle(object? battle) => ResetViewAndStartBattleAsync(battle).Forget();

    public async Task ResetViewAndStartBattleAsync(object? battle)
    {
        ResetView();
        try
        {
            await InitializeBattleAsync(battle);
            if (!IsGone)
                StartBattle();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            GiveUp(e);
        }
    }

    public void ResetView()
    {
        playback?.Stop();
        run++;
        (Outcome, hasAttacked, picksByKeys) = (null, false, true);
        transitioningMonsters = 0;
        pendingPackets = [];
        runningAnimations.Clear();
        (skipping, paused, streamIndex) = (false, false, 0);
        EndPick();
        stage.ForgetTeams();
        turnQueue.ResetTurnDisplay();
        skillDisplay.ClearActiveAbility();
        foreach (var slot in Slots)
            slot.ResetSlot();
        ShowControls();
    }

    /// <summary>The screen covers everything: what is below needs no drawing.</summary>
    [Wired]
    public void BattleTransitionInComplete()
    {
        ViewModel.OnTransitionInComplete(this);
        cover.BlocksRaycasts = false;
    }

    [Wired]
    public void BattleTransitionComplete() => OpeningComplete = true;

    /// <summary>Single, double, fourfold.</summary>
    [Wired]
    public void DoSpeedChange()
    {
        pendingBattleSpeed = pendingBattleSpeed switch { 1 => 2, 2 => 4, _ => 1 };
        ShowSpeed();
    }

    public void ApplySpeedChange(float speed)
    {
        battleSpeed = stage.BattleSpeed = speed;
        foreach (var slot in Slots)
            slot.NotifySpeedChange(speed);
    }

    [Wired]
    public void DoPause()
    {
        paused = true;
        foreach (var slot in Slots)
            slot.NotifySpeedChange(0);
        ShowControls();
    }

    [Wired]
    public void DoResume()
    {
        paused = false;
        ApplySpeedChange(battleSpeed);
        ShowControls();
        if (ViewModel is { IsPicking: true, IsPickRefused: true })
            ShowHint("UI/BattleChooseAbility");
    }

    [Wired]
    public void DoTogglePause()
    {
        if (paused)
            DoResume();
        else
            DoPause();
    }

    /// <summary>Players who pick by hand give up their turns with it, so they are asked first.</summary>
    [Wired]
    public void AskToSkip()
    {
        if (ViewModel is { CanPick: true, IsAuto: false } && Outcome is null)
            AskToSkipAsync().Forget();
        else
            DoSkip();
    }

    /// <summary>The engine computes the rest at once; only the result is shown.</summary>
    public void DoSkip()
    {
        if (skipping)
            return;
        if (paused)
            DoResume();
        skipping = true;
        EndPick();
        try
        {
            SendUserInput?.Invoke(new SkipBattlePacket());
        }
        catch (Exception e)
        {
            GiveUp(e);
        }
    }

    /// <summary>Ten packets back, to the update before them. Only a recorded battle can go back.</summary>
    [Wired]
    public void ReplayBack()
    {
        if (!streamingReplay || skipping || Outcome is not null)
            return;
        streamIndex = Math.Max(streamIndex - 10, 0);
        while (streamIndex > 0 && pendingPackets[streamIndex] is not BattleUpdatePacket)
            streamIndex--;
    }

    public void SentUserInputToBattle(ClientBattlePacket packet) => SendUserInput?.Invoke(packet);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        stage = InstantiateDI.Builder(stageTemplate).Instantiate()!;
        pendingBattleSpeed = battleSpeed = stage.BattleSpeed = ViewModel.StartingBattleSpeed;
        ShowSpeed();
        ShowControls();
        InitializePick();
        ViewModel.InitializePostBattle(
            GetUserObjectOrDefault<Duskmere.PackagePayout>(userObjects, 1), GetUserObjectOrDefault<ClusterArenaProgressViewModel>(userObjects, 1));
        ViewModel.CanBeWantedAnew = GetUserObjectOrDefault<bool>(userObjects, 2);
        InitViewAndStartBattleAsync(userObjects?.ElementAtOrDefault(0)).Forget();
    }

    protected override void OnViewExit()
    {
        playback?.Stop();
        ViewModel.UpdateBattleSpeedSetting(pendingBattleSpeed);
        ViewModel.OnBattleViewExited();
        (SendUserInput, NotifyReady) = (null, null);
    }

    protected override void OnDestroyed()
    {
        turnQueue.SceneObject.IsHeld = false;
        if (stage != null)
        {
            stage.SceneObject.IsHeld = false;
            stage.SceneObject.Destroy();
        }
        base.OnDestroyed();
    }

    private IEnumerable<BattleCharacterSlot> Slots => stage.RightSlots.Concat(stage.LeftSlots);

    private async Task AskToSkipAsync()
    {
        if (isInspecting || skipping)
            return;
        var isSure = false;
        await HoldWhileAsync(async () => isSure = await ViewModel.IsSureToSkipAsync());
        if (isSure && !IsGone)
            DoSkip();
    }

    private async Task InspectAsync(BattleCharacterSlot slot)
    {
        if (slot.Bmi is { } fighter && !isInspecting && !skipping && Outcome is null)
            await HoldWhileAsync(() => ViewModel.ShowFighterAsync(fighter));
    }

    /// <summary>Pauses the battle while another screen is above it.</summary>
    private async Task HoldWhileAsync(Func<Task> above)
    {
        var wasPaused = paused;
        isInspecting = true;
        DoPause();
        try
        {
            await above();
        }
        finally
        {
            isInspecting = false;
            if (!wasPaused && !IsGone)
                DoResume();
        }
    }

    private void AddAnimationWait(FigurePlay play) => runningAnimations.Add(play);

    private void RemoveAnimationWait(FigurePlay play) => runningAnimations.Remove(play);

    private void ShowSpeed() => speedUpButtonText.Text = pendingBattleSpeed switch { 1 => "1x", 2 => "2x", _ => "4x" };

    /// <summary>Closes a battle that can't go on, so that the player isn't stuck in it: shows a message, and logs the reason.</summary>
    private void GiveUp(Exception reason)
    {
        Log.Exception(reason, "The battle can't go on");
        playback?.Stop();
        if (IsGone)
            return;
        ViewModel.CloseWithError(this, "UI/BattleFailed").Forget();
    }
}
