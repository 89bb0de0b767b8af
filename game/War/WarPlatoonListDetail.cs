using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>
/// Teams of a war in their order: those of the player, to be sent to a castle, or those who stand on one side of it. What the player has just ordered shows
/// until the state has caught up.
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
    public bool Attack { get; } = attack;
    public Action? OnPlatoonChanged { get; set; }

    private int Version => war.CurrentWarState?.Version ?? 0;

    /// <summary>Where the team stands, or is on its way to.</summary>
    public string? InCastleOverrideOrDefault(string platoon) =>
        war.GetPlatoonInstance(platoon)?.InCastle is { Length: > 0 } castle ? castle : sent.TryGetValue(platoon, out var way) && Version <= way.Until ? way.Castle : null;

    public bool IsOnTheWay(string platoon) => string.IsNullOrEmpty(war.GetPlatoonInstance(platoon)?.InCastle) && InCastleOverrideOrDefault(platoon) is not null;

    /// <summary>Holds through the next version of the state.</summary>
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

    /// <summary>The server has refused what the player did.</summary>
    public void TakeBack()
    {
        sent.Clear();
        reorderedUntil = 0;
        HandlePlatoonsChange();
    }

    public void HandlePlatoonsChange()
    {
        if (Action == ActionType.Deploy)
        {
            // Sorted once: whoever has sent a team must not find the next one under the finger.
            var all = war.CreatePlayerPlatoons();
            Platoons = [.. Platoons.Where(all.Contains), .. all.Except(Platoons).OrderBy(RankOf)];
        }
        else if (reorderedUntil < Version)
            Platoons = [.. (Attack ? war.GetCastleDetails(CastleId)?.AttackingPlatoons : war.GetCastleDetails(CastleId)?.DefendingPlatoons) ?? []];
        OnPlatoonChanged?.Invoke();
    }

    /// <summary>Who can be sent comes first, who has no lives left last.</summary>
    private int RankOf(string platoon) => InCastleOverrideOrDefault(platoon) is not null ? 1 : war.GetPlatoonInstance(platoon) is { Remaining: > 0 } ? 0 : 2;
}
