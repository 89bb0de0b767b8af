using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A player's blow.</summary>
/// <param name="Monster">The character who strikes for the player; null when the catalogue knows none of the team.</param>
/// <param name="IconAddress">That character's picture.</param>
public sealed record RaidBlow(string Uid, string Name, Monster? Monster, string IconAddress, int Damage)
{
    public bool IsOwn { get; init; }
    public bool IsThere => true;
}

/// <remarks>User objects: the outcome, the room, what it was for, the members.</remarks>
public sealed class RaidBattleView : UICanvasComponentView<RaidBattleViewModel>
{
    /// <summary>Damage of the opponent's last blow in a lost fight.</summary>
    private const long Knockout = 999_999_999;

    [Authored] private List<RaidBattleCharacterSlot> characterSlots = [];
    [Authored] private RaidBattleCharacterSlot bossSlot = null!;
    [Inject] private IAudioManager audioManager = null!;
    [Inject] private ChibiService chibiService = null!;
    [Inject] private IPopupFactory popups = null!;
    [Inject] private ILogger logger = null!;
    private readonly CancellationTokenSource skip = new();
    private List<(IVisualCanvasBase View, bool IsHidden)>? savedBelowStatus;
    private bool hasResult;

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    public override bool PreventGlobalBackInput() => true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(
            GetUserObjectOrDefault<RaidResponse>(userObjects, 0)!, GetUserObjectOrDefault<RaidClient>(userObjects, 1)!,
            GetUserObjectOrDefault<RaidCategoryViewModel>(userObjects, 2)!,
            GetUserObjectOrDefault<List<RaidUserViewModel>>(userObjects, 3) ?? []);
        foreach (var slot in characterSlots.Append(bossSlot))
            slot.IsShown = false;
        PlayAsync().Forget();
    }

    protected override void OnViewExit()
    {
        if (savedBelowStatus is not null)
            popups.RestoreBelowViewStatus(savedBelowStatus);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (!hasResult)
            Host.Part<Display>().TellPlaying();
    }

    protected override void OnDestroyed()
    {
        skip.Cancel();
        base.OnDestroyed();
    }

    [Wired]
    public void DoSkip() => skip.Cancel();

    /// <summary>Always shows exactly one result and then closes the screen, even when the playback fails.</summary>
    private async Task PlayAsync()
    {
        try
        {
            await FightAsync(skip.Token);
        }
        catch (OperationCanceledException)
        {
            // The player has skipped the fight or closed the screen.
        }
        catch (Exception e)
        {
            logger.LogException(e);
        }
        if (hasResult || IsDestroyed)
            return;
        hasResult = true;
        await ViewModel.ShowResultAsync();
        await popups.CloseThisPopupAsync(this);
    }

    private async Task FightAsync(CancellationToken cancel)
    {
        var party = ViewModel.Blows.Zip(characterSlots).ToArray();
        foreach (var (blow, slot) in party)
        {
            if (blow.Monster is { } monster)
                slot.InitializeAsync(monster, ViewModel, cancel).Forget();
        }
        if (ViewModel.BossMonster is { } boss)
            bossSlot.InitializeMonsterAsync(boss, ViewModel, cancel).Forget();
        await Wait.Seconds(0.8, cancel);

        savedBelowStatus = popups.SaveBelowViewStatus(this, true);
        popups.HideBelowViews(this, true);
        foreach (var slot in party.Select(static x => x.Second).Append(bossSlot))
            slot.IsShown = true;
        await Wait.Seconds(1, cancel);

        foreach (var (blow, slot) in party)
        {
            Speak(blow, ChibiVoiceTiming.BattleAttack);
            await slot.DoAttackAsync(() =>
            {
                bossSlot.ShowDamage(ViewModel.BossHp, blow.Damage, cancel);
                ViewModel.BossHp = Math.Max(0, ViewModel.BossHp - blow.Damage);
                ViewModel.Landed++;
            }, audioManager, cancel);
            await Wait.Seconds(1, cancel);
            if (ViewModel.BossHp < 1)
                break;
        }

        if (ViewModel.Won)
            bossSlot.FadeOut(-1);
        else
            await StrikeBackAsync(party, cancel);
        await Wait.Seconds(1.5, cancel);
    }

    private async Task StrikeBackAsync((RaidBlow First, RaidBattleCharacterSlot Second)[] party, CancellationToken cancel)
    {
        await bossSlot.DoAttackAsync(() =>
        {
            foreach (var (blow, slot) in party)
            {
                Speak(blow, ChibiVoiceTiming.BattleHurt);
                slot.ShowDamage(0, Knockout, cancel);
            }
        }, audioManager, cancel);
        await Wait.Seconds(1, cancel);
        foreach (var (blow, slot) in party)
        {
            Speak(blow, ChibiVoiceTiming.BattleDead);
            slot.FadeOut(1);
        }
    }

    private void Speak(RaidBlow blow, ChibiVoiceTiming timing)
    {
        if (blow.Monster?.CharacterName is { } character)
            chibiService.PlayRandomVoiceForTimingAsync(character, timing, ViewModel, stopExistingVoices: false, audioManager.GetTopScope()).Forget();
    }
}

/// <summary>The result of a lost raid, with the health that the opponent had left.</summary>
public sealed partial class RaidDefeatViewModel : VisualViewModelBase
{
    [ObservableProperty] private long missing;
}

/// <remarks>User object: the health that the opponent had left.</remarks>
public sealed class RaidDefeatView : UICanvasComponentView<RaidDefeatViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Missing = GetUserObjectOrDefault<long>(userObjects, 0);
}

/// <summary>The result of a won raid, with its reward.</summary>
public sealed partial class RaidVictoryViewModel : VisualViewModelBase
{
    /// <summary>The character who fought for the player.</summary>
    [ObservableProperty] private Monster? monster;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasReward), nameof(HasNoReward), nameof(Xp), nameof(HasXp))] private PackagePayout? reward;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(RaidNameKey), nameof(Xp), nameof(HasXp))] private RaidCategoryViewModel? raid;

    public string ChibiAnimation => "sleepidle";
    public bool HasReward => Reward is { CountAllItems: > 0 };
    public bool HasNoReward => !HasReward;
    public string RaidNameKey => Raid?.NameKey ?? "";
    public long Xp => HasReward ? Raid?.Xp ?? 0 : 0;
    public bool HasXp => Xp > 0;
}

/// <remarks>User objects: the player's character, the reward, the raid category.</remarks>
public sealed class RaidVictoryView : UICanvasComponentView<RaidVictoryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Monster = GetUserObjectOrDefault<Monster>(userObjects, 0);
        ViewModel.Reward = GetUserObjectOrDefault<PackagePayout>(userObjects, 1);
        ViewModel.Raid = GetUserObjectOrDefault<RaidCategoryViewModel>(userObjects, 2);
    }
}
