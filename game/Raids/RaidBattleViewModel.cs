using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays a fight that the server has decided, the hardest blow first.</summary>
public sealed partial class RaidBattleViewModel(
    IModelContainerProvider<Monster> monsters, IPopupFactory popups, PlayerProfile player, RaidService raids) : VisualViewModelBase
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
        return new(uid, isOwn ? player.CustomName ?? "" : user.CustomName ?? "", monsters.Get(fighter),
            RaidService.PictureOf(fighter), damage)
        { IsOwn = isOwn };
    }
}
