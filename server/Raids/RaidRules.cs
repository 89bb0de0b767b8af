using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>What waits in the dark, and what it is worth: "Server/Raids.json". Each list has one entry for each of them, the smallest first.</summary>
public sealed class RaidRules
{
    private const string Prefix = "Raid";

    public int WinsPerDay { get; set; }

    /// <summary>How much harder a team hits that has somebody of the night's house in it.</summary>
    public double BonusCharacter { get; set; }
    public List<string> Monsters { get; set; } = [];
    public List<long> BossHp { get; set; } = [];
    public List<long> FirstXp { get; set; } = [];
    public double RepeatShareOfXp { get; set; }

    public static RaidRules Of(WorldContent content) => content.Once(static x => x.Read<RaidRules>("Server/Raids.json"));

    public static string NameOf(int category) => $"{Prefix}{category + 1}";

    public int CategoryOf(string? name) =>
        name is not null && name.StartsWith(Prefix, StringComparison.Ordinal) && int.TryParse(name[Prefix.Length..], out var number) && number > 0 && number <= Monsters.Count
            ? number - 1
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
        BossHp = BossHp[category],
    };
}
