using Brindle.Battle;
using Productions = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<int,
    System.Collections.Generic.Dictionary<int, float>>>;

namespace Duskmere;

/// <summary>What the campus brings while time passes. Whole steps of the same length give the same numbers on both sides.</summary>
public sealed partial class ClientCampus
{
    /// <param name="reducedCapitalSeconds">The part of the time in which classrooms bring 30 % of their capital.</param>
    /// <param name="campusData">Keeps fractions of items for the next step.</param>
    /// <param name="mobsInClassrooms">The characters in the classrooms, by the names of the player's records.</param>
    /// <param name="secondsPerDay">How the time spreads over the days of the week.</param>
    /// <param name="calculatedProductions">Speeds up many steps of one calculation.</param>
    public static CampusTimePayout AdvanceTime(
        long secondsPassed, long reducedCapitalSeconds, long conquestLevel, CampusData campusData, Campus campusDefinition,
        Dictionary<string, MonsterInstance>? mobsInClassrooms, List<MonsterInstance>? fastForwardMonsters, bool isFastForward, bool gemsFastForward,
        Dictionary<DayOfWeek, long> secondsPerDay, int vipLevel, Productions? calculatedProductions)
    {
        var result = new CampusTimePayout { Payout = new(), Capital = new float[INDEXES_TO_TRACK], Inspiration = new float[INDEXES_TO_TRACK] };
        if (secondsPassed < 1)
            return result;

        result.TimePassed = secondsPassed;
        (result.Capital, result.CapitalIndex) = AdvanceTimeCapitalProduction(
            secondsPassed, reducedCapitalSeconds, conquestLevel, campusData, campusDefinition, mobsInClassrooms, fastForwardMonsters,
            isFastForward, false, false, calculatedProductions);
        (result.Inspiration, result.InspirationIndex) = AdvanceTimeInspirationProduction(secondsPassed, campusData, campusDefinition, calculatedProductions);

        var (classroomXp, floorXp, floorGold) = (ClassroomRankXpProduction(campusDefinition, campusData), CampusUtils.XPProduction(conquestLevel),
            CampusUtils.GoldProduction(conquestLevel));
        var (gold, arcaneLight) = (0, 0f);
        foreach (var (day, seconds) in secondsPerDay)
        {
            var booster = CampusUtils.XPBooster(day, isFastForward, vipLevel);
            result.CampusRankXp += (long)(classroomXp * seconds * booster);
            result.ConquestRankXp += (long)(floorXp * seconds * booster);
            gold += (int)(floorGold * seconds * CampusUtils.GoldBooster(day, isFastForward, vipLevel));
            arcaneLight += (int)(CampusUtils.ArcaneLightPerSecond(conquestLevel) * seconds * CampusUtils.ArcaneLightBoosterForDay(day));
        }
        if (gold > 0)
            result.Payout.AddCurrency(Constants.GOLD, gold);
        AddItems(result.Payout, secondsPassed, gemsFastForward, arcaneLight, conquestLevel, campusData);
        return result;
    }

    public static (float[] Amounts, int TopIndex) AdvanceTimeCapitalProduction(
        long secondsPassed, long reducedCapitalSeconds, long conquestLevel, CampusData campusData, Campus campusDefinition,
        Dictionary<string, MonsterInstance>? mobsInClassrooms, List<MonsterInstance>? fastForwardMonsters, bool isFastForward, bool gemsFastForward,
        bool isCatTap, Productions? calculatedProductions)
    {
        var perSecond = new Dictionary<int, float>();
        foreach (var (name, data) in campusData.Classrooms ?? [])
        {
            var definition = campusDefinition.Classrooms[name];
            var factor = 1f;
            if (mobsInClassrooms != null && data.AssignedMobs != null)
                factor = ScalorForClassroomMonsters(data.AssignedMobs.Values.Select(x => mobsInClassrooms[x]));
            if (isFastForward)
                factor += CatchUpFactor(CampusUtils.GetOffsetBuildingLevelCap(conquestLevel, definition) - data.Level);
            foreach (var (index, amount) in CampusUtils.FormattedCapitalProductionPerSecondToAmount(
                name, definition.BaseCapitalProduction, definition.BaseCapitalIncrease, data.Level, calculatedProductions))
                CampusUtils.AddAmountToLetterIndexedDictionary(perSecond, factor * amount, index);
        }

        var multiplier = CapitalMultiplier(campusData, campusDefinition);
        foreach (var monster in fastForwardMonsters ?? [])
            multiplier += ScalorForFastForwardMonster(monster);

        var classrooms = ScalorForClassroomCount(campusData.Classrooms?.Count ?? 0);
        var sum = new Dictionary<int, float>();
        foreach (var (index, amount) in perSecond)
        {
            var each = multiplier * (classrooms * amount);
            if (isCatTap)
            {
                CampusUtils.AddAmountToLetterIndexedDictionary(sum, each * 36 * 0.7f, index);
                continue;
            }
            if (reducedCapitalSeconds >= 1)
                CampusUtils.AddAmountToLetterIndexedDictionary(sum, each * reducedCapitalSeconds * 0.3f, index);
            CampusUtils.AddAmountToLetterIndexedDictionary(sum, each * (secondsPassed - reducedCapitalSeconds), index);
        }
        return TopSlots(sum, perSecond);
    }

    /// <summary>The share of one classroom, outside of camps.</summary>
    /// <param name="teachers">See <see cref="ScalorForClassroomMonsters"/>.</param>
    public static (float[] Amounts, int TopIndex) ClassroomCapital(
        string name, int level, long seconds, float teachers, CampusData campusData, Campus campusDefinition)
    {
        var definition = campusDefinition.Classrooms[name];
        var perSecond = CampusUtils.FormattedCapitalProductionPerSecondToAmount(name, definition.BaseCapitalProduction,
            definition.BaseCapitalIncrease, level, null);
        var factor = CapitalMultiplier(campusData, campusDefinition) * ScalorForClassroomCount(campusData.Classrooms?.Count ?? 0) * teachers * seconds * 0.3f;
        var sum = new Dictionary<int, float>();
        foreach (var (index, amount) in perSecond)
            CampusUtils.AddAmountToLetterIndexedDictionary(sum, amount * factor, index);
        return TopSlots(sum, perSecond);
    }

    public static (float[] Amounts, int TopIndex) AdvanceTimeInspirationProduction(
        long secondsPassed, CampusData campusData, Campus campusDefinition, Productions? calculatedProductions)
    {
        var perSecond = new Dictionary<int, float>();
        foreach (var (name, data) in campusData.Playrooms ?? [])
        {
            var definition = campusDefinition.Playrooms[name];
            CampusUtils.AddAmountsToLetterIndexedDictionary(perSecond, CampusUtils.FormattedCapitalProductionPerSecondToAmount(
                name, definition.BaseInspirationProduction, definition.BaseInspirationIncrease, data.Level, calculatedProductions));
        }
        var sum = new Dictionary<int, float>();
        foreach (var (index, amount) in perSecond)
            CampusUtils.AddAmountToLetterIndexedDictionary(sum, amount * secondsPassed, index);
        return TopSlots(sum, perSecond);
    }

    /// <summary>Experience for the player's rank that all classrooms bring in a second.</summary>
    public static float ClassroomRankXpProduction(Campus campusDefinition, CampusData campusData)
    {
        var sum = 0f;
        foreach (var (name, data) in campusData.Classrooms ?? [])
            sum += RankXp(campusDefinition.Classrooms[name], data.Level);
        return sum;
    }

    /// <summary>Every 90 seconds the students find a piece of equipment: each of their floor's list three times, until it ends.</summary>
    public static void AdvanceTimeAccessories(
        long delta, long conquestLevel, CampusData campusData, Campus campusDefinition, CampusTimePayout ctp, IReadOnlyCollection<string> accessorykeys)
    {
        if (delta == 0)
            return;
        var tier = CampusUtils.AccessoryTier(conquestLevel);
        if (tier != campusData.AccessoryHandoutLastTier)
            (campusData.AccessoryHandoutIndex, campusData.AccessoryHandoutLastTier) = (0, tier);
        var names = campusDefinition.AccessoryTiersAndOrder[Math.Min(tier, campusDefinition.AccessoryTiersAndOrder.Count - 1)];

        var found = new PackagePayout();
        campusData.AccessorySeconds += delta;
        for (; campusData.AccessorySeconds >= SECONDS_PER_ACCESSORY; campusData.AccessorySeconds -= SECONDS_PER_ACCESSORY)
        {
            var place = campusData.AccessoryHandoutIndex / 3;
            if (place >= names.Count)
                continue;
            if (accessorykeys.Contains(names[place]))
                found.AddAccessory(names[place]);
            else
                found.AddSubAccessory(names[place]);
            campusData.AccessoryHandoutIndex++;
        }
        if (found.CountAllItems == 0)
            return;
        if (ctp.Payout == null)
            ctp.Payout = found;
        else
            ctp.Payout.AddPayout(found);
    }

    /// <summary>The names of all that sit in classrooms, as they are owned.</summary>
    public static List<string> GetMobsFromClassrooms(CampusData campusData) =>
        [.. (campusData.Classrooms ?? []).Values.SelectMany(x => x.AssignedMobs?.Values ?? Enumerable.Empty<string>())];

    /// <summary>Where each character sits.</summary>
    public static Dictionary<string, string> GetCharactersInClassrooms(CampusData campusData)
    {
        var places = new Dictionary<string, string>();
        foreach (var (name, data) in campusData.Classrooms ?? [])
        {
            foreach (var character in data.AssignedMobs?.Keys ?? Enumerable.Empty<string>())
                places[character] = name;
        }
        return places;
    }

    public static float ScalorForClassroomMonsters(IEnumerable<MonsterInstance> mis)
    {
        var factor = 1f;
        foreach (var monster in mis)
            factor += ScalorForFastForwardMonster(monster);
        return factor;
    }

    public static float ScalorForFastForwardMonster(MonsterInstance mi) => ScalorForFastForwardMonster(mi.Monster!.Rarity, mi.Awakening);

    public static float ScalorForFastForwardMonster(MonsterRarity rarity, int awakening)
    {
        var bonuses = rarity switch
        {
            MonsterRarity.R => rareBonuses,
            MonsterRarity.SR => superRareBonuses,
            MonsterRarity.SSR => topBonuses,
            _ => throw new ArgumentException("Invalid rarity:" + rarity),
        };
        return awakening >= 0 && awakening < bonuses.Length ? bonuses[awakening] : 0;
    }

    private static readonly float[] rareBonuses = [0.005f, 0.01f, 0.02f, 0.03f, 0.04f];
    private static readonly float[] superRareBonuses = [0.01f, 0.02f, 0.04f, 0.06f, 0.08f];
    private static readonly float[] topBonuses = [0.08f, 0.1f, 0.12f, 0.14f, 0.16f];

    /// <summary>The first classrooms bring more each, so that later ones add less than they cost.</summary>
    public static float ScalorForClassroomCount(int count) => count switch
    {
        >= 1 and <= 4 => 8,
        5 => 7.33f,
        6 => 6.66f,
        7 => 6,
        8 => 5.33f,
        9 => 4.66f,
        _ => 4,
    };

    /// <summary>In a time skip, classrooms far below their highest level earn more.</summary>
    private static float CatchUpFactor(int levelsBelowCap) => levelsBelowCap < 250 ? 0 : Math.Min(20, levelsBelowCap * 0.00769f + -0.8225f) - 1;

    private static float CapitalMultiplier(CampusData campusData, Campus campusDefinition)
    {
        var reports = 0f;
        foreach (var (name, data) in campusData.Reports ?? [])
        {
            var definition = campusDefinition.Reports[name];
            reports += definition.BaseBoost;
            reports += definition.PerLevelIncrease * (data.Level - 1);
        }
        var objects = 0f;
        foreach (var (name, data) in campusData.Objects ?? [])
        {
            var definition = campusDefinition.Objects[name];
            objects += definition.ReportBoostIncrease * (data.Level + definition.LevelOffset);
        }
        return reports / 10 + 1 + objects / 10;
    }

    private static float RankXp(CampusClassroom classroom, int level) => level switch
    {
        <= 9999 when classroom.RankExpLinearToMid => level >= 2 ? classroom.RankExpBase * (level - 1) : 0,
        <= 800 => level / 3600f,
        <= 10000 => classroom.RankExpMid * (float)((long)level * level),
        <= 19999 => ((float)((long)(level - 10000) * (level - 10000)) * 0.0253f + 127672) / 3600,
        _ => classroom.RankExpMax,
    };

    private static (float[] Amounts, int TopIndex) TopSlots(Dictionary<int, float> sum, Dictionary<int, float> perSecond)
    {
        var top = perSecond.Count > 0 ? Math.Max(0, perSecond.Keys.Max()) : 0;
        while (sum.ContainsKey(top + 1))
            top++;
        return ([sum.GetValueOrDefault(top), sum.GetValueOrDefault(top - 1), sum.GetValueOrDefault(top - 2)], top);
    }

    private static void AddItems(PackagePayout payout, long seconds, bool gemsFastForward, float arcaneLight, long conquestLevel, CampusData data)
    {
        (var count, data.HistoryRemainder) = CommonUtils.GetIntAndRemainder(CampusUtils.HistoryLightPerSecond(conquestLevel) * seconds + data.HistoryRemainder);
        AddItem(ImproveItemName.BottledHistoryLight, count);

        (count, data.ArcaneRemainder) = CommonUtils.GetIntAndRemainder(arcaneLight + data.ArcaneRemainder);
        AddTicket(Constants.ARCANE_LIGHT, count);

        (count, data.ArcadeRemainder) = CommonUtils.GetIntAndRemainder(CampusUtils.ArcadeTicketsPerSecond(conquestLevel) * seconds + data.ArcadeRemainder);
        AddTicket(Constants.EGG_WARMING_TICKET, count);

        var longer = (gemsFastForward ? 2.5f : 1) * seconds;
        (count, data.PeculiarityRemainder) =
            CommonUtils.GetIntAndRemainder(longer * CampusUtils.PeculiarityPerSecond(conquestLevel) + data.PeculiarityRemainder);
        AddItem(ImproveItemName.RarePeculiarDust, count);

        (count, data.XpGemsRemainder) = CommonUtils.GetIntAndRemainder(longer * CampusUtils.ExpGemsPerSecond(conquestLevel) + data.XpGemsRemainder);
        AddItem(ImproveItemName.ExpSeed, count);

        void AddItem(ImproveItemName name, int amount)
        {
            if (amount > 0) payout.AddImproveItems(name, amount);
        }

        void AddTicket(string name, int amount)
        {
            if (amount > 0) payout.AddTickets(name, amount);
        }
    }
}
