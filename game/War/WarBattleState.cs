using Duskmere;

namespace Nightlore;

/// <summary>Who stands at a castle and who has fought last, after one change of the war. A screen plays these states one after another, however fast they come.</summary>
/// <param name="Attackers">Team by team, in the order in which they fight.</param>
public sealed record WarBattleState(string? AttackingHouse, string? DefendingHouse, List<string> Attackers, List<string> Defenders, WarBattleResult? Battle, List<List<string>> Log)
{
    private const string Conquest = "WarConqueredByFormat";

    /// <summary>Whoever took the castle stands in it already.</summary>
    private bool IsConquered => Battle is { AttackerWon: true } && Defenders.Contains(Battle.Attacker);

    /// <summary>The castle's last word, if that is who owns it now.</summary>
    public List<string>? News => Log is [.., [Conquest, ..] last] ? last : null;

    public static WarBattleState Of(WarCastleDetails castle) =>
        new(castle.BeingAttackedBy, castle.Owner, [.. castle.AttackingPlatoons ?? []], [.. castle.DefendingPlatoons ?? []], castle.LastBattle, [.. castle.Log ?? []]);

    public string? FighterOf(bool attackers) => attackers ? Battle?.Attacker : Battle?.Defender;

    public bool HasWon(bool attackers) => Battle?.AttackerWon == attackers;

    /// <summary>How many the fighter had beaten before.</summary>
    public int KillsOf(bool attackers) => (attackers ? Battle?.AttackerKillsAtTime : Battle?.DefenderKillsAtTime) ?? 0;

    /// <summary>Of one side, as they wait now; or as they stood when the last fight began, whoever lost it included.</summary>
    public List<string> TeamsOf(bool attackers, bool beforeFight)
    {
        if (!beforeFight)
            return attackers ? Attackers : Defenders;
        // The conqueror's friends have moved in with him; before, they stood behind him.
        var teams = IsConquered ? (attackers ? Defenders : []) : attackers ? Attackers : Defenders;
        return FighterOf(attackers) is { } fighter ? [fighter, .. teams.Where(x => x != fighter)] : teams;
    }

    /// <summary>How one side stands on the field when no fight runs: the place in front belongs to whoever has won there, and else it is free.</summary>
    public List<string?> PlacesOf(bool attackers)
    {
        var teams = attackers ? Attackers : Defenders;
        return teams.Count == 0 || (HasWon(attackers) && teams[0] == FighterOf(attackers)) ? [.. teams] : [null, .. teams];
    }

    public bool HasFightOf(WarBattleState other) => Compared(Battle) == Compared(other.Battle);

    /// <summary>Then there is nothing to play: what has changed concerns other castles.</summary>
    public bool LooksLike(WarBattleState? other) =>
        other is not null && HasFightOf(other) && (AttackingHouse, DefendingHouse, Log.Count) == (other.AttackingHouse, other.DefendingHouse, other.Log.Count)
        && Attackers.SequenceEqual(other.Attackers) && Defenders.SequenceEqual(other.Defenders);

    private static (string?, string?, int, int, bool) Compared(WarBattleResult? fight) =>
        (fight?.Attacker, fight?.Defender, fight?.AttackerKillsAtTime ?? 0, fight?.DefenderKillsAtTime ?? 0, fight?.AttackerWon ?? false);
}
