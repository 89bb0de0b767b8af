using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A player's progress in all missions, computed from deeds and belongings.</summary>
public sealed class MissionBook(Player player, World world, WorldContent content)
{
    private const int PointsOfBusyDay = 100;
    private const string Notifications = "notifications";

    private static readonly (LifetimeMissionTask Task, AccessoryRarity Rarity, int Level)[] trainedAccessories =
    [
        (LifetimeMissionTask.EquipXAccessoryRarityCLevel10, AccessoryRarity.C, 10),
        (LifetimeMissionTask.EquipXAccessoryRarityBLevel15, AccessoryRarity.B, 15),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel20, AccessoryRarity.A, 20),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel30, AccessoryRarity.A, 30),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel35, AccessoryRarity.A, 35),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel40, AccessoryRarity.A, 40),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel45, AccessoryRarity.A, 45),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel50, AccessoryRarity.A, 50),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel55, AccessoryRarity.A, 55),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel60, AccessoryRarity.A, 60),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel70, AccessoryRarity.A, 70),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel80, AccessoryRarity.A, 80),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel90, AccessoryRarity.A, 90),
        (LifetimeMissionTask.EquipXAccessoryRarityALevel100, AccessoryRarity.A, 100),
    ];

    private static readonly int tasks = Enum.GetValues<LifetimeMissionTask>().Length;

    private IReadOnlyCollection<MonsterInstance>? characters;
    private List<CommonEquipable>? accessories, worn;
    private Belongings? worth;

    /// <param name="Counts">By task.</param>
    private sealed record Belongings(long[] Counts);

    private long FirstDayOfWeek => Tally.FirstDayOf(Period.Week, player.Today);

    /// <summary>Store it after a change.</summary>
    public MissionClaims Claims => world.Get<MissionClaims>(player.Uid);

    public HashSet<string> DailiesClaimed => Claims.DailiesOf(player.Today);

    public WeeklyClaims ClaimsOfWeek => Claims.OfWeek(FirstDayOfWeek);

    /// <summary>Each week's page has a name of its own, so that its claims are separate.</summary>
    public string NameOf(MissionRules.WeeklyPage page) => $"{page.Name}{FirstDayOfWeek}";

    public long NextWeek => content.NextDayOn(player.ProfileSeen.Shard, player.Now) + (FirstDayOfWeek + 6 - player.Today) * Constants.SECONDS_IN_DAY;

    /// <summary>When the daily missions change: tomorrow, or at the end of today's last raids, if the player hasn't fought in one.</summary>
    public long NextList
    {
        get
        {
            var tomorrow = content.NextDayOn(player.ProfileSeen.Shard, player.Now);
            var raidsEnd = tomorrow - Constants.SECONDS_IN_DAY + RaidHours.SecondStart + RaidHours.Duration;
            return raidsEnd > player.Now && Count(DailyMissionTask.RaidBattleOnce) == 0 ? raidsEnd : tomorrow;
        }
    }

    /// <summary>Leaves out missions that the player can't do yet, or no longer today.</summary>
    public bool IsOpen(DailyMissionClient mission) => mission.Task switch
    {
        DailyMissionTask.Camp => player.RecordSeen.TowerFloor >= CampusUtils.FIRST_CAMP_FLOOR,
        DailyMissionTask.RaidBattleOnce => Count(mission.Task) > 0 || !RaidHours.AreOver(content.SecondOn(player.ProfileSeen.Shard, player.Now)),
        _ => true,
    };

    public bool CanClaim(MissionRules.WeeklyPage page) => page.Missions.Values.Any(x => Count(x.Task) >= x.Goal && !ClaimsOfWeek.Missions.Contains(x.Name));

    /// <summary>The busy days of this week.</summary>
    public int StepsReached => Math.Min(
        content.Missions.HighActivity.Count,
        Enumerable.Range(0, (int)(player.Today - FirstDayOfWeek) + 1).Count(x => PointsOf(FirstDayOfWeek + x) >= PointsOfBusyDay));

    private long PointsOf(long day) => player.DoneOn(Deed.EarnActivity, day);

    /// <summary>Only the game knows whether notifications are allowed.</summary>
    public void ActivateNotifications()
    {
        if (player.Used(Notifications, Period.Day) == 0)
            player.Use(Notifications, most: 1, Period.Day);
    }

    public MissionsClient Describe()
    {
        var claims = player.Seen<MissionClaims>();
        return Describe(claims, claims.ByWeek.GetValueOrDefault(FirstDayOfWeek) ?? new());
    }

    private MissionsClient Describe(MissionClaims claims, WeeklyClaims claimsOfWeek) => new()
    {
        DailiesClaimed = [.. claims.DailiesByDay.GetValueOrDefault(player.Today) ?? []],
        LifetimesClaimed = [.. claims.Lifetimes],
        LimitedClaimed = content.Missions.Pages.ToDictionary(NameOf, x => claimsOfWeek.Missions.Where(x.Missions.ContainsKey).ToHashSet()),
        DailiesProgress = content.Missions.DailyTasks.ToDictionary(x => x, x => (int)Math.Min(int.MaxValue, Count(x))),
        LifetimeProgress = content.Missions.LifetimeTasks.ToDictionary(x => x, Count),
        LimitedProgress = content.Missions.Pages.ToDictionary(NameOf, page => page.Tasks.ToDictionary(x => x, x => (int)Math.Min(int.MaxValue, Count(x)))),
        NextDaily = content.NextDayOn(player.ProfileSeen.Shard, player.Now),
        NextIAPReset = NextWeek,
        HighActivityEnd = NextWeek,
        ActiveHighActivity = content.Missions.Week.Name,
        HighActivityClaimIndex = claimsOfWeek.HighActivity,
        HighActivityProgress = StepsReached,
    };

    public long Count(DailyMissionTask task) => task switch
    {
        DailyMissionTask.DailyLogin => player.Done(Deed.LogIn, Period.Day),
        DailyMissionTask.GuildLogin => player.Done(Deed.VisitGuild, Period.Day),
        DailyMissionTask.Investigate => player.Done(Deed.Investigate, Period.Day),
        DailyMissionTask.MainTowerChallenge => player.Done(Deed.ClimbTower, Period.Day),
        DailyMissionTask.Camp => player.Done(Deed.Camp, Period.Day),
        DailyMissionTask.CharPotIncrease => player.Done(Deed.RaisePotential, Period.Day),
        DailyMissionTask.CharLevelIncrease => player.Done(Deed.RaiseCharacterLevel, Period.Day),
        DailyMissionTask.PeculiarLevelIncrease => player.Done(Deed.RaisePeculiarity, Period.Day),
        DailyMissionTask.ArenaFightOnce => player.Done(Deed.FightArena, Period.Day),
        DailyMissionTask.RaidBattleOnce => player.Done(Deed.FightRaid, Period.Day),
        DailyMissionTask.CampusFacilityLevelUp => player.Done(Deed.RaiseFacility, Period.Day),
        DailyMissionTask.CampusReportLevelUp => player.Done(Deed.RaiseReport, Period.Day),
        DailyMissionTask.Fish => player.Done(Deed.Fish, Period.Day),
        DailyMissionTask.DailyVIPEarned => player.Done(Deed.SpendStones, Period.Day),
        DailyMissionTask.MissionTask => player.Done(Deed.EarnActivity, Period.Day),
        DailyMissionTask.NotificationActivated => player.Used(Notifications, Period.Day),
        DailyMissionTask.VisitCampus => player.Done(Deed.VisitCampus, Period.Day),
        // Nothing is sold for money.
        _ => 0,
    };

    public long Count(LimitedMissionTask task) => DeedOf(task) is { } deed ? player.Done(deed, Period.Week) : 0;

    /// <summary>For a page that has ended in the middle of the week.</summary>
    /// <param name="last">The last day that counts.</param>
    public long Count(LimitedMissionTask task, long last) =>
        DeedOf(task) is { } deed ? Enumerable.Range(0, 7).Select(x => FirstDayOfWeek + x).Where(x => x <= last).Sum(x => player.DoneOn(deed, x)) : 0;

    private static Deed? DeedOf(LimitedMissionTask task) => task switch
    {
        LimitedMissionTask.SpendStones => Deed.SpendStones,
        LimitedMissionTask.AccSummonSpendStones => Deed.SpendStonesOnSpins,
        LimitedMissionTask.RaidStars => Deed.WinRaidStars,
        _ => null,
    };

    public long Count(LifetimeMissionTask task) => task switch
    {
        LifetimeMissionTask.BeatTowerStage => player.RecordSeen.TowerFloor,
        LifetimeMissionTask.PlayerRank => player.Rank,
        LifetimeMissionTask.OwnChar => player.RecordSeen.CharactersEver,
        LifetimeMissionTask.OwnPC => player.RecordSeen.PostcardsEver,
        LifetimeMissionTask.MaxPower => player.TotalPower(),
        LifetimeMissionTask.LoginDays => player.Done(Deed.LogIn),
        LifetimeMissionTask.ArenaFight => player.Done(Deed.FightArena),
        LifetimeMissionTask.SendServerChatMessage => player.Done(Deed.SendServerMessage),
        LifetimeMissionTask.AdjustIntroMessage => player.Done(Deed.ChangeMessage),
        LifetimeMissionTask.CharPotIncrease => player.Done(Deed.RaisePotential),
        LifetimeMissionTask.JoinOrCreateGuild => player.Done(Deed.JoinGuild),
        LifetimeMissionTask.CatPhoto => player.Done(Deed.PhotographCat),
        LifetimeMissionTask.CharLevelIncrease => player.Done(Deed.RaiseCharacterLevel),
        LifetimeMissionTask.PCPeculiarLevelIncrease => player.Done(Deed.RaisePostCardPeculiarity),
        LifetimeMissionTask.GemExchange => player.Done(Deed.ExchangeGem),
        LifetimeMissionTask.ReceiveGemLevel => player.TableSeen(Stock.TotalGems).Keys.Select(Gem.GetGemLevel).DefaultIfEmpty().Max(),
        LifetimeMissionTask.BuildCampusFacilities => player.Done(Deed.BuildFacility),
        LifetimeMissionTask.TouchFlyingCampusCat => player.Done(Deed.TouchCampusCat),
        LifetimeMissionTask.MaxHistoryLevel => Math.Max(player.RecordSeen.HistoryEver, Worth.Counts[(int)task]),
        LifetimeMissionTask.MaxArcaneLevel => Math.Max(player.RecordSeen.ArcaneEver, Worth.Counts[(int)task]),
        LifetimeMissionTask.UseDragonEvoOrbPC => player.Done(Deed.AwakenPostCardWithDragonOrb),
        LifetimeMissionTask.UseDivineEvoOrbPC => player.Done(Deed.AwakenPostCardWithDivineOrb),
        LifetimeMissionTask.Investigate => player.Done(Deed.Investigate),
        LifetimeMissionTask.Camp => player.Done(Deed.Camp),
        LifetimeMissionTask.SetCardsInDeck => player.Done(Deed.SetLineup),
        LifetimeMissionTask.CampusReportMaxLevel => player.Done(Deed.RaiseReport),
        LifetimeMissionTask.SumOfCampusLevels => player.Done(Deed.RaiseFacility),
        LifetimeMissionTask.UsePotDrinkBA => player.Done(Deed.RaisePotentialWithDrinkB),
        LifetimeMissionTask.UsePotDrinkCBA => player.Done(Deed.RaisePotentialWithDrink),
        LifetimeMissionTask.GaurdianSpiritLevelIncrease => player.Done(Deed.RaiseSpiritLevel),
        _ => Worth.Counts[(int)task],
    };

    /// <summary>Counts of characters and equipment. They need a look at every piece, so they are computed once.</summary>
    private Belongings Worth => worth ??= world.Derive(player.Uid, CountBelongings, nameof(MonsterInstance), nameof(SpiritInstance));

    private Belongings CountBelongings()
    {
        var counts = new long[tasks];
        foreach (var task in content.Missions.LifetimeTasks)
            counts[(int)task] = CountBelongings(task);
        return new(counts);
    }

    private long CountBelongings(LifetimeMissionTask task) => task switch
    {
        LifetimeMissionTask.LinkBonusActivate =>
            Characters.Count(x => x.PostCard is { } card && content.Catalogues.Get<PostCard>(card.ModelType)?.LinkTarget == x.ModelType),
        LifetimeMissionTask.MaxLimitBreakOnChar => Best(Characters, x => x.LimitBreak),
        LifetimeMissionTask.MaxHistoryLevel => Best(Worn, x => x.HistoryLevel),
        LifetimeMissionTask.MaxArcaneLevel => Best(Worn, x => x.ArcaneLevel),
        LifetimeMissionTask.MaxPostCardLevel => Best(Characters.Select(x => x.PostCard).OfType<PostCardInstance>(), LevelOf),
        LifetimeMissionTask.EquippedGuardianSpirits => Characters.Sum(x => x.Spirit?.Count(y => y is not null) ?? 0),
        LifetimeMissionTask.OwnGuardianSpirits =>
            Characters.Sum(x => x.Spirit?.Count(y => y is not null) ?? 0) + world.SeeAll<SpiritInstance>(player.Uid).Count,
        LifetimeMissionTask.EquipXAccessories => Accessories.Count(),
        >= LifetimeMissionTask.EquipXGemLevel1 and <= LifetimeMissionTask.EquipXGemLevel6 => CountGems(task - LifetimeMissionTask.EquipXGemLevel1 + 1),
        _ => CountAccessories(task),
    };

    private IReadOnlyCollection<MonsterInstance> Characters
    {
        get
        {
            if (characters is not null)
                return characters;
            characters = world.SeeAll<MonsterInstance>(player.Uid).Values;
            foreach (var character in characters)
                character.CacheAllSingletonsIfNeeded(content.Catalogues);
            return characters;
        }
    }

    private List<CommonEquipable> Accessories => accessories ??=
        [.. Characters.SelectMany(static x => (x.SubAccessories ?? []).Prepend<CommonEquipable?>(x.MainAccessory)).OfType<CommonEquipable>()
            .Where(static x => !string.IsNullOrEmpty(x.ModelType))];

    private List<CommonEquipable> Worn => worn ??= [.. Accessories, .. Characters.Select(static x => x.PostCard).OfType<PostCardInstance>()];

    private int LevelOf(CommonEquipable piece) => piece.GetStatPreset(content.Catalogues.BattleStatsProvider).Level;

    private long CountGems(int level) => Worn.Sum(x => x.Gems?.Count(gem => !string.IsNullOrEmpty(gem) && Gem.GetGemLevel(gem) >= level) ?? 0);

    private long CountAccessories(LifetimeMissionTask task)
    {
        var count = 0;
        foreach (var (trained, rarity, level) in trainedAccessories)
        {
            if (trained != task)
                continue;
            foreach (var piece in Accessories)
                count += RarityOf(piece) >= rarity && LevelOf(piece) >= level ? 1 : 0;
        }
        return count;
    }

    private static AccessoryRarity RarityOf(CommonEquipable piece) => piece switch
    {
        AccessoryInstance x => x.Accessory!.Rarity,
        SubAccessoryInstance x => x.SubAccessory!.Rarity,
        _ => 0,
    };

    private static long Best<T>(IEnumerable<T> things, Func<T, int> valueOf) => things.Select(valueOf).DefaultIfEmpty().Max();
}
