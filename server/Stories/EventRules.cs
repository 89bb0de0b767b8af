using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The running event and the past ones: "Server/Events.json".</summary>
public sealed class EventRules
{
    /// <summary>It starts anew every Monday, with points and floors from nothing.</summary>
    public EventFamilyClient Running { get; set; } = null!;

    /// <summary>Where its fights are shown; anywhere without it.</summary>
    public string? Place { get; set; }

    /// <summary>They change the running event, one after the other, week by week.</summary>
    public List<EventTurn> Turns { get; set; } = [];

    /// <summary>Their episodes are sold.</summary>
    public List<EventFamilyClient> Archive { get; set; } = [];

    /// <summary>Who waits on a floor; after the last, the first come again.</summary>
    public List<List<string>> Enemies { get; set; } = [];

    public double LevelsPerFloor { get; set; }

    /// <summary>They grow by this share with each floor, so that nobody reaches the end.</summary>
    public double GrowthPerFloor { get; set; }

    /// <summary>So many floors bring one more of them.</summary>
    public int FloorsPerHelper { get; set; }
    public int MostEnemies { get; set; }

    /// <summary>Of the points, for whoever loses.</summary>
    public double ShareOfLoser { get; set; }

    /// <summary>The package for each floor won.</summary>
    public string Win { get; set; } = "";

    /// <summary>What a neighbour earns who is as strong as the player.</summary>
    public int NeighbourPointsPerDay { get; set; }

    private const long SecondsPerWeek = 7 * Constants.SECONDS_IN_DAY;

    /// <summary>The next one begins when this one ends.</summary>
    public static long StartFor(int shard, Call call)
    {
        var today = call.Content.DayOn(shard, call.Now);
        return call.Content.NextDayOn(shard, call.Now) - (today - Tally.FirstDayOf(Period.Week, today) + 1) * Constants.SECONDS_IN_DAY;
    }

    /// <summary>As the game is told of it: a copy, since each shard has its own week.</summary>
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
        return new("Event", "", enemies, 1) { Favorite = enemies[0].ModelType, FinalBaseStatScalar = (float)Math.Pow(1 + GrowthPerFloor, Math.Min(floor, 2000) - 1) };
    }

    /// <summary>The first one leads them.</summary>
    public List<MonsterInstance> EnemiesOn(long floor)
    {
        var team = Enemies[(int)((floor - 1) % Enemies.Count)];
        var count = (int)Math.Min(MostEnemies, 1 + (floor - 1) / FloorsPerHelper);
        var level = Math.Clamp((int)(1 + (floor - 1) * LevelsPerFloor), 1, Tables.MaxCharacterLevel(Tables.MaxLimitBreaks(MonsterRarity.SSR)));
        return [.. Enumerable.Range(0, count).Select(x => new StartingCharacter { Level = level }.Dress(team[x % team.Count]))];
    }

    private EventTurn? TurnOf(long start) => Turns.Count == 0 ? null : Turns[(int)(start / SecondsPerWeek % Turns.Count)];
}

/// <summary>What is different in a week of the running event. Whatever it leaves out is as always.</summary>
public sealed class EventTurn
{
    public string? Place { get; set; }

    /// <summary>The picture above its page: whoever helps is seen there.</summary>
    public string? Template2 { get; set; }
    public List<string>? FeaturedRewards { get; set; }

    /// <summary>In place of those for the same points.</summary>
    public Dictionary<int, string> PointRewards { get; set; } = [];
    public Dictionary<string, StoryEventStatContribution>? CharBonuses { get; set; }
    public Dictionary<string, StoryEventStatContribution>? PostCardBonuses { get; set; }
}
