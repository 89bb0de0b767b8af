using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A battle on this machine. Once fought to its end, it is shown again when the same record is opened.</summary>
public sealed record LocalBattleInfo
{
    /// <summary>The name of the record among the game's local battles.</summary>
    public required string battleName;
    public BattleData? battleData;

    /// <summary>The packets of the last run, in the order in which they were played.</summary>
    public List<RemoteBattlePacket>? battleReplayStream;

    /// <summary>The player's characters at the start of the last run.</summary>
    public List<MonsterInstance>? userStartingLineup;

    /// <summary>The character who wanted this fight. The text {name}Hint explains what it is about, {name}Remark its result.</summary>
    public string? Guest { get; init; }

    /// <summary>Reports a victory and returns its reward. Only fights that have it end with a result screen.</summary>
    public Func<Task<PackagePayout?>>? ClaimVictory { get; init; }

    /// <summary>A run that was left early can't be shown again: it would never end.</summary>
    public bool HasWholeReplay => battleData is not null && battleReplayStream is [.., BattleFinishedPacket];
}
