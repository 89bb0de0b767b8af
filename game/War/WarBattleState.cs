using Duskmere;

namespace Nightlore;

/// <summary>A castle after one change of the war: its teams and its last fight. A castle's screen plays these states one after another.</summary>
/// <param name="Attackers">Keys of the teams, in the order in which they fight.</param>
public sealed record WarBattleState(
    string? AttackingHouse, string? DefendingHouse, List<string> Attackers, List<string> Defenders, WarBattleResult? Battle, List<List<string>> Log)
{
    private const string Conquest = "WarConqueredByFormat";

    /// <summary>True if the attacker of the last fight has taken the castle.</summary>
    private bool IsConquered => Battle is { AttackerWon: true } && Defenders.Contains(Battle.Attacker);

    /// <summary>The last line of the log if it is a conquest, else null.</summary>
    public List<string>? News => Log is [.., [Conquest, ..] last] ? last : null;

    public static WarBattleState Of(WarCastleDetails castle) =>
        new(castle.BeingAttackedBy, castle.Owner, [.. castle.AttackingPlatoons ?? []], [.. castle.DefendingPlatoons ?? []],
            castle.LastBattle, [.. castle.Log ?? []]);

    public string? FighterOf(bool attackers) => attackers ? Battle?.Attacker : Battle?.Defender;

    public bool HasWon(bool attackers) => Battle?.AttackerWon == attackers;

    /// <summary>Number of teams that the fighter had beaten before this fight.</summary>
    public int KillsOf(bool attackers) => (attackers ? Battle?.AttackerKillsAtTime : Battle?.DefenderKillsAtTime) ?? 0;

    /// <summary>A side's teams as they wait now, or as they were when the last fight began, with the loser.</summary>
    public List<string> TeamsOf(bool attackers, bool beforeFight)
    {
        if (!beforeFight)
            return attackers ? Attackers : Defenders;
        // After a conquest the other attackers are defenders; during the fight they stood behind the winner.
        var teams = IsConquered ? (attackers ? Defenders : []) : attackers ? Attackers : Defenders;
        return FighterOf(attackers) is { } fighter ? [fighter, .. teams.Where(x => x != fighter)] : teams;
    }

    /// <summary>A side's places between fights: the winner keeps the front place, otherwise it stays free.</summary>
    public List<string?> PlacesOf(bool attackers)
    {
        var teams = attackers ? Attackers : Defenders;
        return teams.Count == 0 || (HasWon(attackers) && teams[0] == FighterOf(attackers)) ? [.. teams] : [null, .. teams];
    }

    public bool HasFightOf(WarBattleState other) => Compared(Battle) == Compared(other.Battle);

    /// <summary>True if nothing has changed at this castle, so that there is nothing to play.</summary>
    public bool LooksLike(WarBattleState? other) =>
        other is not null && HasFightOf(other) && (AttackingHouse, DefendingHouse, Log.Count) == (other.AttackingHouse, other.DefendingHouse, other.Log.Count)
        && Attackers.SequenceEqual(other.Attackers) && Defenders.SequenceEqual(other.Defenders);

    private static (string?, string?, int, int, bool) Compared(WarBattleResult? fight) =>
        (fight?.Attacker, fight?.Defender, fight?.AttackerKillsAtTime ?? 0, fight?.DefenderKillsAtTime ?? 0, fight?.AttackerWon ?? false);
}
