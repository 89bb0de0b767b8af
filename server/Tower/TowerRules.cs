using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Strength and rewards of the tower's floors, from "Server/Tower.json" and the catalogue of floors.</summary>
public sealed class TowerRules
{
    private double[] strengths = [];

    /// <summary>The growth of opponents who appear again on a later floor, by the last floor of a section.</summary>
    public SortedDictionary<int, double> GrowthUpToFloor { get; set; } = [];

    /// <summary>Opponents get weaker each day until they are beaten, so that every player can pass every floor in time.</summary>
    public double TiresPerDay { get; set; }
    public int MostTiredDays { get; set; }

    /// <summary>Teams that may fight together, by the last floor of a section.</summary>
    public SortedDictionary<int, int> TeamsUpToFloor { get; set; } = [];

    /// <summary>Floors with hand-picked opponents, adjusted to the teams that players have there.</summary>
    public Dictionary<long, GuestStrength> Measured { get; set; } = [];

    /// <summary>The chance that an investigation finds a recipe.</summary>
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

    /// <param name="tiredDays">Days since the player's last new floor.</param>
    public FightSide SideOn(long floor, long tiredDays)
    {
        var enemies = EnemiesOn(floor);
        var met = TowerCompany.MetOn(Floors, floor);
        var guests = Measured[met];
        var grown = strengths[floor] / strengths[met];
        var awake = Math.Pow(1 - TiresPerDay, Math.Clamp(tiredDays, 0, MostTiredDays));
        return new("Tower", "", enemies, 1)
        {
            Favorite = enemies[0].ModelType, FinalBaseStatScalar = (float)(guests.Toughness * grown * awake),
            StatBuffs = guests.CreateBuffs()
        };
    }

    public List<MonsterInstance> EnemiesOn(long floor)
    {
        var level = (int)Math.Min(floor, Tables.MaxCharacterLevel(Tables.MaxLimitBreaks(MonsterRarity.SSR)));
        return [.. TowerCompany.On(Floors, floor).Select(x => new StartingCharacter { Level = level }.Dress(x))];
    }

    /// <summary>The reward of a floor: an hour's gold of the campus, lessons, and stones on every fifth floor.</summary>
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

/// <summary>The strength of a floor's opponents.</summary>
/// <param name="Toughness">Multiplies all their stats.</param>
/// <param name="Force">Multiplies their damage once more.</param>
public sealed record GuestStrength(double Toughness, double Force)
{
    public RelationshipBuffs CreateBuffs() =>
        new() { PercentBonuses = new() { [BattleStats.Strength] = (float)(Force - 1), [BattleStats.Intelligence] = (float)(Force - 1) } };
}
