using Duskmere;

namespace Nightlore.Server;

/// <summary>Rules of the raids, from "Server/Raids.json". Each list has one entry for each category, the easiest first.</summary>
public sealed class RaidRules
{
    private const string Prefix = "Raid";

    public int WinsPerDay { get; set; }

    /// <summary>Factor for the damage of a team with a character of the night's house.</summary>
    public double BonusCharacter { get; set; }
    public List<string> Monsters { get; set; } = [];
    public List<long> BossHp { get; set; } = [];
    public List<long> FirstXp { get; set; } = [];
    public double RepeatShareOfXp { get; set; }

    public static RaidRules Of(WorldContent content) => content.Once(static x => x.Read<RaidRules>("Server/Raids.json"));

    public static string NameOf(int category) => $"{Prefix}{category + 1}";

    /// <summary>Seconds left in the open hour of raids, or, below 0, until the next one.</summary>
    public static long TimingOn(int shard, Call call)
    {
        var second = call.Content.SecondOn(shard, call.Now);
        return RaidHours.IsOpen(second) ? (long)RaidHours.LeftAt(second) : -(long)RaidHours.UntilNext(second);
    }

    public int CategoryOf(string? name) =>
        Monsters.Select((_, i) => NameOf(i)).ToList().IndexOf(name!) is >= 0 and var category
            ? category
            : throw new Refusal(APIExceptionConstants.RAID_NOT_FOUND);

    public RaidCategoryClient Describe(int category, bool hasWin) => new()
    {
        RaidName = NameOf(category),
        FirstRewardPkg = $"RaidFirst{category + 1}",
        FirstXp = FirstXp[category],
        RepeatRewardPkg = $"RaidAgain{category + 1}",
        RepeatXp = (long)(FirstXp[category] * RepeatShareOfXp),
        HasWin = hasWin,
        BossType = category % 4,
        Category = category,
        Monster = Monsters[category],
        BossHp = BossHp[category] / RaidCategoryClient.PartsOfHp,
    };
}
