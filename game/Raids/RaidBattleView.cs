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

/// <summary>Plays a fight that the server has decided, the hardest blow first.</summary>
public sealed partial class RaidBattleViewModel(IModelContainerProvider<Monster> monsters, IPopupFactory popups, PlayerProfile player, RaidService raids) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(BossHpPercentage))] private long bossHp;
    [ObservableProperty] private bool hadBonusCharacter;
    [ObservableProperty] private RaidCategoryViewModel? raid;

    /// <summary>How many blows have landed.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(Has0), nameof(Has1), nameof(Has2), nameof(State0), nameof(State1), nameof(State2), nameof(Strikes0), nameof(Strikes1), nameof(Strikes2))]
    private int landed;

    private long bossMaxHp = 1;
    private PackagePayout? payout;

    public float BossHpPercentage => Math.Clamp((float)BossHp / bossMaxHp, 0, 1);
    public string BonusHouseKey => raids.HouseOfTheNight(player.Shard) + "Name";
    public List<RaidBlow> Blows { get; private set; } = [];
    public Monster? BossMonster { get; private set; }
    public bool Won { get; private set; }
    public RaidBlow? Blow0 => Blows.ElementAtOrDefault(0);
    public RaidBlow? Blow1 => Blows.ElementAtOrDefault(1);
    public RaidBlow? Blow2 => Blows.ElementAtOrDefault(2);
    public bool Has0 => Landed > 0;
    public bool Has1 => Landed > 1;
    public bool Has2 => Landed > 2;
    public bool Strikes0 => IsStriking(0);
    public bool Strikes1 => IsStriking(1);
    public bool Strikes2 => IsStriking(2);
    public string State0 => StateOf(0);
    public string State1 => StateOf(1);
    public string State2 => StateOf(2);

    public void Initialize(RaidResponse outcome, RaidClient room, RaidCategoryViewModel category, List<RaidUserViewModel> members)
    {
        (Raid, BossMonster) = (category, monsters.Get(category.Monster));
        (BossHp, bossMaxHp, payout, HadBonusCharacter) = (outcome.BossHp, Math.Max(1, outcome.BossHp), outcome.Payout, outcome.HadBonusCharacter);
        Won = outcome.Hits!.Values.Sum(static x => (long)x) >= outcome.BossHp;
        Blows = [.. outcome.Hits.OrderByDescending(static x => x.Value).Select(x => Describe(x.Key, x.Value, room, members))];
        foreach (var name in new[] { nameof(Blow0), nameof(Blow1), nameof(Blow2), nameof(State0), nameof(State1), nameof(State2), nameof(Strikes0) })
            OnPropertyChanged(name);
    }

    /// <summary>Shows victory or defeat, and completes when the player has closed it.</summary>
    public async Task ShowResultAsync()
    {
        VisualViewBase? result = Won
            ? await popups.ShowPopupOnTopAsync<RaidVictoryView>(Blows.Find(x => x.Uid == player.Uid)?.Monster, payout, Raid)
            : await popups.ShowPopupOnTopAsync<RaidDefeatView>(bossMaxHp - Blows.Sum(static x => (long)x.Damage));
        if (result is not null)
            await result.WaitForExitAsync();
    }

    private bool IsStriking(int blow) => blow == Landed && BossHp > 0 && blow < Blows.Count;

    private string StateOf(int blow) => blow < Landed ? "RaidStruck" : BossHp < 1 ? "RaidNotNeeded" : blow == Landed ? "RaidStrikes" : "RaidWaits";

    private RaidBlow Describe(string uid, int damage, RaidClient room, List<RaidUserViewModel> members)
    {
        var user = members.Find(x => x.User?.Uid == uid)?.User ?? new() { Uid = uid };
        // One of the team fights for all, another one each time.
        var fighter = room.UserMobs?.GetValueOrDefault(uid) is { Count: > 0 } team ? team[Host.Current.Random.Next(0, team.Count)] : user.Icon;
        var isOwn = uid == player.Uid;
        return new(uid, isOwn ? player.CustomName ?? "" : user.CustomName ?? "", monsters.Get(fighter), RaidService.PictureOf(fighter), damage) { IsOwn = isOwn };
    }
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
            GetUserObjectOrDefault<RaidResponse>(userObjects, 0)!, GetUserObjectOrDefault<RaidClient>(userObjects, 1)!, GetUserObjectOrDefault<RaidCategoryViewModel>(userObjects, 2)!,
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
