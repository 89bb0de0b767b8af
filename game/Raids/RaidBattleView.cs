using System.Numerics;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One who strikes.</summary>
public sealed record RaidBlow(string Uid, string Name, string? Character, string IconAddress, int Damage)
{
    public bool IsThere => true;
}

/// <summary>The fight has been decided; this is how it went, the hardest blow first.</summary>
public sealed partial class RaidBattleViewModel(IModelContainerProvider<Monster> monsters, IPopupFactory popups, PlayerDataService player) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(BossHpPercentage))] private long bossHp;
    [ObservableProperty] private bool hadBonusCharacter;
    [ObservableProperty] private RaidCategoryViewModel? raid;
    [ObservableProperty] private int blow;

    private long bossMaxHp = 1;
    private PackagePayout? payout;

    public float BossHpPercentage => Math.Clamp((float)BossHp / bossMaxHp, 0, 1);
    public List<RaidBlow> Blows { get; private set; } = [];
    public bool Won { get; private set; }
    public RaidBlow? Blow0 => Blows.ElementAtOrDefault(0);
    public RaidBlow? Blow1 => Blows.ElementAtOrDefault(1);
    public RaidBlow? Blow2 => Blows.ElementAtOrDefault(2);

    public void Initialize(RaidResponse outcome, RaidClient room, RaidCategoryViewModel category, List<RaidUserViewModel> members)
    {
        (Raid, BossHp, bossMaxHp, payout, HadBonusCharacter) = (category, outcome.BossHp, Math.Max(1, outcome.BossHp), outcome.Payout, outcome.HadBonusCharacter);
        Won = outcome.Hits!.Values.Sum(static x => (long)x) >= outcome.BossHp;
        Blows = [.. outcome.Hits.OrderByDescending(static x => x.Value).Select(x => Describe(x.Key, x.Value, room, members))];
        foreach (var name in new[] { nameof(Blow0), nameof(Blow1), nameof(Blow2) })
            OnPropertyChanged(name);
    }

    /// <summary>Ends when the player has seen it.</summary>
    public async Task ShowResultAsync()
    {
        VisualViewBase? result = Won
            ? await popups.ShowPopupOnTopAsync<RaidVictoryView>(Blows, payout, player.Uid, Raid)
            : await popups.ShowPopupOnTopAsync<RaidDefeatView>();
        if (result is not null)
            await result.WaitForExitAsync();
    }

    private RaidBlow Describe(string uid, int damage, RaidClient room, List<RaidUserViewModel> members)
    {
        var member = members.Find(x => x.User?.Uid == uid);
        var character = member?.Character ?? room.UserMobs?.GetValueOrDefault(uid)?.Select(x => monsters.Get(x)?.CharacterName).FirstOrDefault();
        return new(uid, uid == player.Uid ? player.CustomName ?? "" : member?.Name ?? "", character, member?.User?.IconAddress ?? "", damage);
    }
}

/// <remarks>User objects: the outcome, the room, what it was for, the members.</remarks>
public sealed class RaidBattleView : UICanvasComponentView<RaidBattleViewModel>
{
    private const float StepSeconds = 1;

    /// <summary>In the order of the blows.</summary>
    [Authored] private List<SkeletonAnimation> fighters = [];
    [Authored] private List<CanvasGroup> places = [];
    [Authored] private RectTransform boss = null!;
    [Authored] private CanvasGroup bossGroup = null!;
    [Authored] private CanvasGroup number = null!;
    [Authored] private Label numberText = null!;
    [Inject] private IPopupFactory popups = null!;
    [Inject] private ILogger logger = null!;
    private readonly CancellationTokenSource skip = new();
    private bool hasResult;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public override bool PreventGlobalBackInput() => true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(
            GetUserObjectOrDefault<RaidResponse>(userObjects, 0)!, GetUserObjectOrDefault<RaidClient>(userObjects, 1)!, GetUserObjectOrDefault<RaidCategoryViewModel>(userObjects, 2)!,
            GetUserObjectOrDefault<List<RaidUserViewModel>>(userObjects, 3) ?? []);
        for (var i = 0; i < places.Count; i++)
            places[i].SceneObject.SetActive(i < ViewModel.Blows.Count);
        number.Alpha = 0;
        PlayAsync().Forget();
    }

    protected override void OnDestroyed()
    {
        skip.Cancel();
        base.OnDestroyed();
    }

    [Wired]
    public void DoSkip() => skip.Cancel();

    /// <summary>Whatever happens on the way, there is one result, and then the screen closes.</summary>
    private async Task PlayAsync()
    {
        try
        {
            await FightAsync();
        }
        catch (OperationCanceledException)
        {
            // The player knows enough, or has left.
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

    private async Task FightAsync()
    {
        await PauseAsync(1.8f);
        for (var i = 0; i < ViewModel.Blows.Count && ViewModel.BossHp > 0; i++)
        {
            ViewModel.Blow = i;
            await StrikeAsync(i);
        }
        if (ViewModel.Won)
        {
            _ = Tween.Alpha(bossGroup, 0, StepSeconds);
            _ = Tween.MoveAnchored(boss, boss.AnchoredPosition with { X = -300 }, StepSeconds);
        }
        else
        {
            _ = Tween.MoveAnchored(boss, boss.AnchoredPosition with { Y = boss.AnchoredPosition.Y - 160 }, 0.25f).Ease("InCubic");
            await PauseAsync(0.3f);
            foreach (var (fighter, place) in fighters.Zip(places))
            {
                fighter.Play("Hurt");
                _ = Tween.Alpha(place, 0, StepSeconds);
            }
        }
        await PauseAsync(1.5f);
    }

    private async Task StrikeAsync(int index)
    {
        fighters[index].Play("Strike");
        await PauseAsync(0.5f);
        numberText.Text = ViewModel.Blows[index].Damage.ToString("N0");
        number.Alpha = 1;
        ViewModel.BossHp = Math.Max(0, ViewModel.BossHp - ViewModel.Blows[index].Damage);
        var rest = boss.AnchoredPosition;
        _ = Tween.MoveAnchored(boss, rest with { X = rest.X + 26 }, 0.08f).Then(() => Tween.MoveAnchored(boss, rest, 0.16f));
        _ = Tween.Alpha(number, 0, StepSeconds).Ease("InCubic");
        await PauseAsync(StepSeconds);
        fighters[index].Play("idle_sw", loops: true);
    }

    private async Task PauseAsync(float seconds)
    {
        await Wait.Seconds(seconds, skip.Token);
        skip.Token.ThrowIfCancellationRequested();
    }
}

public sealed class RaidDefeatView : UICanvasComponentView<EmptyViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

/// <summary>Everybody sleeps, and something lies under the pillow.</summary>
public sealed partial class RaidVictoryViewModel : VisualViewModelBase
{
    [ObservableProperty] private string? character;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasReward), nameof(HasNoReward), nameof(Xp), nameof(HasXp))] private PackagePayout? reward;
    [ObservableProperty] private List<RaidBlow> blows = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(RaidNameKey), nameof(Xp), nameof(HasXp))] private RaidCategoryViewModel? raid;

    public string ChibiAnimation => "sitsleep_sw";
    public bool HasReward => Reward is { CountAllItems: > 0 };
    public bool HasNoReward => !HasReward;
    public string RaidNameKey => Raid?.NameKey ?? "";
    public long Xp => HasReward ? Raid?.Xp ?? 0 : 0;
    public bool HasXp => Xp > 0;
}

/// <remarks>User objects: the blows, the reward, who looks, what it was.</remarks>
public sealed class RaidVictoryView : UICanvasComponentView<RaidVictoryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        var uid = GetUserObjectOrDefault<string>(userObjects, 2);
        ViewModel.Blows = GetUserObjectOrDefault<List<RaidBlow>>(userObjects, 0) ?? [];
        ViewModel.Reward = GetUserObjectOrDefault<PackagePayout>(userObjects, 1);
        ViewModel.Character = ViewModel.Blows.Find(x => x.Uid == uid)?.Character;
        ViewModel.Raid = GetUserObjectOrDefault<RaidCategoryViewModel>(userObjects, 3);
    }
}
