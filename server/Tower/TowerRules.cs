using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>How strong the tower's floors are, and what they pay: "Server/Tower.json", with the floors' own catalogue.</summary>
public sealed class TowerRules
{
    private double[] strengths = [];

    /// <summary>How much stronger a company has grown for each floor on which it comes again, by the last floor of a section.</summary>
    public SortedDictionary<int, double> GrowthUpToFloor { get; set; } = [];

    /// <summary>Enemies who wait for days get tired, so that patience passes every floor.</summary>
    public double TiresPerDay { get; set; }
    public int MostTiredDays { get; set; }

    /// <summary>Teams that may fight together, by the last floor of a section.</summary>
    public SortedDictionary<int, int> TeamsUpToFloor { get; set; } = [];

    /// <summary>Floors whose company was picked by hand, measured with the teams that come there.</summary>
    public Dictionary<long, GuestStrength> Measured { get; set; } = [];

    /// <summary>That an investigation finds one of its floor's recipes.</summary>
    public double RecipeChance { get; set; }

    public List<InvestigateFloor> Floors { get; private set; } = [];
    public Dictionary<string, ConquestChallengeClient> Stages { get; private set; } = [];

    public static TowerRules Read(WorldContent content)
    {
        var rules = content.Read<TowerRules>("Server/Tower.json");
        rules.Floors = content.Catalogues.Read<List<InvestigateFloor>>("MainConquestInvestigateFloors.json");
        rules.Stages = content.Catalogues.Read<Dictionary<string, ConquestChallengeClient>>("ConquestChallenges.json");
        rules.strengths = new double[rules.Floors.Count + 1];
        for (var floor = 1; floor < rules.strengths.Length; floor++)
            rules.strengths[floor] = floor == 1 ? 1 : rules.strengths[floor - 1] * (1 + Upto(rules.GrowthUpToFloor, floor));
        return rules;
    }

    public int TeamsOn(long floor) => Upto(TeamsUpToFloor, floor);

    /// <param name="tiredDays">Since the player's last new floor.</param>
    public FightSide SideOn(long floor, long tiredDays)
    {
        var enemies = EnemiesOn(floor);
        var met = TowerCompany.MetOn(Floors, floor);
        var guests = Measured[met];
        var grown = strengths[floor] / strengths[met];
        var awake = Math.Pow(1 - TiresPerDay, Math.Clamp(tiredDays, 0, MostTiredDays));
        return new("Tower", "", enemies, 1) { Favorite = enemies[0].ModelType, FinalBaseStatScalar = (float)(guests.Toughness * grown * awake), StatBuffs = guests.CreateBuffs() };
    }

    public List<MonsterInstance> EnemiesOn(long floor)
    {
        var level = (int)Math.Min(floor, Tables.MaxCharacterLevel(Tables.MaxLimitBreaks(MonsterRarity.SSR)));
        return [.. TowerCompany.On(Floors, floor).Select(x => new StartingCharacter { Level = level }.Dress(x))];
    }

    /// <summary>An hour's gold of the campus, lessons, and stones on every fifth floor.</summary>
    public static PackagePayout RewardFor(long floor)
    {
        var payout = new PackagePayout();
        payout.AddCurrency(Constants.GOLD, (long)(CampusUtils.GoldProduction(floor) * 3600));
        payout.AddImproveItems(ImproveItemName.ExpSeed, (int)(50 + 10 * floor));
        if (floor % 5 == 0)
            payout.AddCurrency(Constants.FSTONES, 20);
        return payout;
    }

    private static T Upto<T>(SortedDictionary<int, T> sections, long floor)
    {
        foreach (var (last, value) in sections)
        {
            if (floor <= last)
                return value;
        }
        return sections.Last().Value;
    }
}

/// <summary>How long a floor's guests stand, and how hard they hit.</summary>
/// <param name="Toughness">Times their nature.</param>
/// <param name="Force">Times that again, for what they deal.</param>
public sealed record GuestStrength(double Toughness, double Force)
{
    public RelationshipBuffs CreateBuffs() =>
        new() { PercentBonuses = new() { [BattleStats.Strength] = (float)(Force - 1), [BattleStats.Intelligence] = (float)(Force - 1) } };
}
