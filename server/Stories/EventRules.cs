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
        (family.SoftStart, family.Start, family.SoftStop) = (start, start, start + 7 * Constants.SECONDS_IN_DAY);
        return family;
    }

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
}
