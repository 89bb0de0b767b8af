using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The running event and the past ones, from "Server/Events.json".</summary>
public sealed class EventRules
{
    /// <summary>The running event. It begins again every Monday, without points and floors.</summary>
    public EventFamilyClient Running { get; set; } = null!;

    /// <summary>The background of its fights; random if there is none.</summary>
    public string? Place { get; set; }

    /// <summary>Its picture in the news.</summary>
    public string? Picture { get; set; }

    /// <summary>Variants of the running event, one for each week in turn.</summary>
    public List<EventTurn> Turns { get; set; } = [];

    /// <summary>Past events. Their episodes can be bought.</summary>
    public List<EventFamilyClient> Archive { get; set; } = [];

    /// <summary>Opponents of the floors, repeated after the last.</summary>
    public List<List<string>> Enemies { get; set; } = [];

    public double LevelsPerFloor { get; set; }

    /// <summary>The growth of the opponents with each floor.</summary>
    public double GrowthPerFloor { get; set; }

    /// <summary>The number of floors after which there is one more opponent.</summary>
    public int FloorsPerHelper { get; set; }
    public int MostEnemies { get; set; }

    /// <summary>The share of the points after a defeat.</summary>
    public double ShareOfLoser { get; set; }

    /// <summary>The package for each floor won.</summary>
    public string Win { get; set; } = "";

    /// <summary>Points of a neighbour of median strength.</summary>
    public int NeighbourPointsPerDay { get; set; }

    private const long SecondsPerWeek = 7 * Constants.SECONDS_IN_DAY;

    /// <summary>The next one begins when this one ends.</summary>
    public static long StartFor(int shard, long now, WorldContent content)
    {
        var today = content.DayOn(shard, now);
        return content.NextDayOn(shard, now) - (today - Tally.FirstDayOf(Period.Week, today) + 1) * Constants.SECONDS_IN_DAY;
    }

    /// <summary>A copy for the game, with the dates of its shard.</summary>
    public EventFamilyClient RunningFrom(long start)
    {
        var family = CommonUtils.Copy(Running);
        (family.SoftStart, family.Start, family.SoftStop) = (start, start, start + SecondsPerWeek);
        if (TurnOf(start) is not { } turn)
            return family;
        family.Template2 = turn.Template2 ?? family.Template2;
        family.FeaturedRewards = turn.FeaturedRewards ?? family.FeaturedRewards;
        family.CharBonuses = turn.CharBonuses ?? family.CharBonuses;
        family.PostCardBonuses = turn.PostCardBonuses ?? family.PostCardBonuses;
        foreach (var (points, package) in turn.PointRewards)
            (family.PointRewards ??= [])[points] = package;
        return family;
    }

    public string? PlaceFrom(long start) => TurnOf(start)?.Place ?? Place;

    public FightSide SideOn(long floor)
    {
        var enemies = EnemiesOn(floor);
        return new("Event", "", enemies, 1)
        {
            Favorite = enemies[0].ModelType,
            FinalBaseStatScalar = (float)Math.Pow(1 + GrowthPerFloor, Math.Min(floor, 2000) - 1)
        };
    }

    /// <summary>The floor's opponents, with the leader first.</summary>
    public List<MonsterInstance> EnemiesOn(long floor)
    {
        var team = Enemies[(int)((floor - 1) % Enemies.Count)];
        var count = (int)Math.Min(MostEnemies, 1 + (floor - 1) / FloorsPerHelper);
        var level = Math.Clamp((int)(1 + (floor - 1) * LevelsPerFloor), 1, Tables.MaxCharacterLevel(Tables.MaxLimitBreaks(MonsterRarity.SSR)));
        return [.. Enumerable.Range(0, count).Select(x => new StartingCharacter { Level = level }.Dress(team[x % team.Count]))];
    }

    private EventTurn? TurnOf(long start) => Turns.Count == 0 ? null : Turns[(int)(start / SecondsPerWeek % Turns.Count)];
}

/// <summary>Changes of the running event for one week. Null keeps the usual value.</summary>
public sealed class EventTurn
{
    public string? Place { get; set; }

    /// <summary>The picture at the top of its page, with the characters who give bonuses.</summary>
    public string? Template2 { get; set; }
    public List<string>? FeaturedRewards { get; set; }

    /// <summary>Rewards that replace the usual ones for the same points.</summary>
    public Dictionary<int, string> PointRewards { get; set; } = [];
    public Dictionary<string, StoryEventStatContribution>? CharBonuses { get; set; }
    public Dictionary<string, StoryEventStatContribution>? PostCardBonuses { get; set; }
}
