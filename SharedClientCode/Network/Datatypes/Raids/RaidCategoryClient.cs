namespace Duskmere;

/// <summary>A boss, with the rooms that are open for it.</summary>
public sealed class RaidCategoryClient
{
    public const int PartsOfHp = 4;

    public string RaidName { get; set; } = null!;
    public string FirstRewardPkg { get; set; } = null!;
    public long FirstXp { get; set; }
    public string RepeatRewardPkg { get; set; } = null!;
    public long RepeatXp { get; set; }
    public List<RaidClient>? Raids { get; set; }

    /// <summary>The player has won before: the repeat reward applies.</summary>
    public bool HasWin { get; set; }

    public int BossType { get; set; }
    public int Category { get; set; }
    public string Monster { get; set; } = null!;

    /// <summary>One of the <see cref="PartsOfHp"/> equal parts of the opponent's health.</summary>
    public long BossHp { get; set; }
}
