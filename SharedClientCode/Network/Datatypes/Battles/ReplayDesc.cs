using Brindle.Battle;

namespace Duskmere;

public sealed class ReplayDesc
{
    /// <summary>User id of the winner.</summary>
    public string? Winner { get; set; }

    public ServerBattleConfig? Config { get; set; }
    public ReplayType Type { get; set; }
    public int T1WarKills { get; set; }
    public int T2WarKills { get; set; }
    public long Utx { get; set; }

    /// <summary>The edition of the catalogues that decided the fight. With others, the same input may end otherwise.</summary>
    public long Catalogues { get; set; }

    /// <summary>What wins in a war cost a platoon, in percent.</summary>
    public static float DebuffPercentage(int warWins) => MonsterInstance.WarWinDebuff(warWins) * 100f;
}
