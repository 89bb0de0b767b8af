using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>
/// A list of teams: those of the player, to be sent to a castle, or those on one side of it, in the order in which they fight. An order of the player shows at
/// once and holds until the server's state includes it.
/// </summary>
public sealed partial class WarPlatoonListDetail(WarViewModel war, string castle, WarPlatoonListDetail.ActionType action, bool attack) : ObservableObject
{
    private readonly Dictionary<string, (string Castle, int Until)> sent = [];
    private int reorderedUntil;

    [ObservableProperty] private List<string> platoons = [];

    public enum ActionType
    {
        Deploy,
        Reorder,
    }

    public string CastleId { get; } = castle;
    public ActionType Action { get; } = action;

    /// <summary>The player's teams are sent to the other side once the castle has changed hands.</summary>
    public bool Attack =>
        Action == ActionType.Deploy && war.GetCastleDetails(CastleId) is { } at && (at.PlayerOwned || at.PlayerAttacks) ? at.PlayerAttacks : attack;
    public Action? OnPlatoonChanged { get; set; }

    private int Version => war.CurrentWarState?.Version ?? 0;

    /// <summary>The castle where the team is or to which it has just been sent.</summary>
    public string? InCastleOverrideOrDefault(string platoon) =>
        war.GetPlatoonInstance(platoon)?.InCastle is { Length: > 0 } castle
            ? castle
            : sent.TryGetValue(platoon, out var way) && Version <= way.Until ? way.Castle : null;

    public bool IsOnTheWay(string platoon) => string.IsNullOrEmpty(war.GetPlatoonInstance(platoon)?.InCastle) && InCastleOverrideOrDefault(platoon) is not null;

    /// <summary>Shows the team as sent until the version after the next one.</summary>
    public void SetLocalChangeInCastle(string platoon)
    {
        sent[platoon] = (CastleId, Version + 1);
        HandlePlatoonsChange();
    }

    public void MovePlatoon(string platoon, int direction)
    {
        var place = Platoons.IndexOf(platoon);
        List<string> moved = [.. Platoons];
        moved.RemoveAt(place);
        moved.Insert(place + direction, platoon);
        (reorderedUntil, Platoons) = (Version + 1, moved);
        OnPlatoonChanged?.Invoke();
    }

    /// <summary>Takes back orders that the server has refused.</summary>
    public void TakeBack()
    {
        sent.Clear();
        reorderedUntil = 0;
        HandlePlatoonsChange();
    }

    public void HandlePlatoonsChange()
    {
        if (Action == ActionType.Deploy)
            Platoons = [.. war.CreatePlayerPlatoons().OrderBy(RankOf)];
        else if (reorderedUntil < Version)
            Platoons = [.. (Attack ? war.GetCastleDetails(CastleId)?.AttackingPlatoons : war.GetCastleDetails(CastleId)?.DefendingPlatoons) ?? []];
        OnPlatoonChanged?.Invoke();
    }

    /// <summary>Teams that can be sent come first, those without lives last.</summary>
    private int RankOf(string platoon) => InCastleOverrideOrDefault(platoon) is not null ? 1 : war.GetPlatoonInstance(platoon) is { Remaining: > 0 } ? 0 : 2;
}
