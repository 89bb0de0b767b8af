using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>
/// The running war from the player's view: the castles that the house owns and borders on, where it may declare, and what the player may order at each
/// castle. A declaration shows at once; the next state of the server confirms or replaces it.
/// </summary>
public sealed partial class WarClientDetails(WarViewModel war) : ObservableObject
{
    [ObservableProperty] private int playerPoints;
    private WarPhase state;

    public WarPhase State
    {
        get => state;
        private set
        {
            if (!SetProperty(ref state, value))
                return;
            OnPropertyChanged(nameof(WarPhaseKey));
            OnPropertyChanged(nameof(NextPhaseKey));
            OnPropertyChanged(nameof(CanShowNextPhase));
            war.ForceTrailUpdate = true;
            PlayerDeclared.Clear();
            PlayerDeclaredIndicatorCounter = 0;
        }
    }

    public Dictionary<string, WarCastleDetails> CastleDetails { get; } = [];

    /// <summary>Declarations that the server hasn't confirmed yet: by castle, the version of the state when the player declared.</summary>
    public Dictionary<string, int> PlayerDeclared { get; } = [];

    /// <summary>Number of declarations shown as used, including those on their way to the server.</summary>
    public int PlayerDeclaredIndicatorCounter { get; private set; }

    public HashSet<string> OwnedCastles { get; } = [];
    public HashSet<string> AdjacentCastles { get; private set; } = [];
    public string WarPhaseKey => $"WarPhase_{State}";
    public string NextPhaseKey => CanShowNextPhase ? $"WarNextPhase_{State}" : "";
    public bool CanShowNextPhase => State != WarPhase.NotRunning;
    public int PlayerAttacksRemaining => war.CurrentWarState?.AttacksRemainingByGuild?.GetValueOrDefault(war.WarGid) ?? 0;

    /// <summary>Number of declarations that the house has used today.</summary>
    public int Declarations => war.MaxDeclarations - PlayerAttacksRemaining;

    /// <summary>True in the declaration phase, if the house has a declaration left and the player takes part for it.</summary>
    public bool CanPlayerDeclareOnMap =>
        State == WarPhase.DeclarePhase && war.CachedClient is not null && war.ClientCosmetics?.Guilds?.ContainsKey(war.WarGid) == true
        && !war.IsNewcomer && PlayerAttacksRemaining > 0;

    public void UpdateWarClient(WarClient client, WarDiff diff)
    {
        if (diff.HasChanged(nameof(WarClient.State)))
            State = client.State;
        UpdateCastles(client, diff.NextProperty(nameof(WarClient.Castles)));
        if (diff.NextProperty(nameof(WarClient.AttacksRemainingByGuild)).Changed || PlayerDeclared.Count > 0)
        {
            OnPropertyChanged(nameof(PlayerAttacksRemaining));
            OnPropertyChanged(nameof(Declarations));
            war.ForceTrailUpdate = true;
        }
    }

    public void UpdateCastlesFromCache(WarCachedDataClient cached)
    {
        foreach (var id in cached.Castles!.Keys.Where(x => !CastleDetails.ContainsKey(x)))
            CastleDetails.Add(id, new(war, id));
        foreach (var id in CastleDetails.Keys.Where(x => !cached.Castles.ContainsKey(x)).ToArray())
            CastleDetails.Remove(id);
        foreach (var castle in CastleDetails.Values)
            castle.AnnounceNames();
    }

    /// <summary>Works out borders, points and possible orders after each change.</summary>
    public void WarLateUpdate()
    {
        var adjacent = Owned().SelectMany(static x => x.WarCastle?.Adjacents ?? Enumerable.Empty<string>()).ToHashSet();
        if (!adjacent.SetEquals(AdjacentCastles))
            war.ForceTrailUpdate = true;
        AdjacentCastles = adjacent;
        PlayerPoints = Owned().Sum(static x => x.Points);
        foreach (var castle in CastleDetails.Values)
            castle.PlayerCommandType = CommandFor(castle);
    }

    public bool CanPlayerDeclareOnCastle(string id) =>
        CanPlayerDeclareOnMap && CastleDetails.TryGetValue(id, out var castle) && !castle.IsAttacked
        && castle.WarCastle is { } place && WarOrders.MayDeclareOn(place, [.. Owned().Select(static x => x.WarCastle).OfType<WarCastle>()]);

    public void DeclareLocal(string id)
    {
        PlayerDeclared[id] = war.CurrentWarState!.Version;
        PlayerDeclaredIndicatorCounter = Math.Max(PlayerDeclaredIndicatorCounter, Declarations) + 1;
        war.ForceTrailUpdate = true;
        war.OnDeclarationsUpdated?.Invoke();
        war.WarLateUpdate();
    }

    /// <summary>Takes back a declaration that the server has refused.</summary>
    public void TakeBackDeclare(string id)
    {
        if (!ResetLocalDeclare(id, forced: true))
            return;
        PlayerDeclaredIndicatorCounter = PlayerDeclared.Count == 0 ? 0 : PlayerDeclaredIndicatorCounter - 1;
        war.OnDeclarationsUpdated?.Invoke();
        war.WarLateUpdate();
    }

    /// <summary>Ends a local declaration once a newer state has come or the castle is attacked.</summary>
    public bool ResetLocalDeclare(string id, bool forced)
    {
        if (!PlayerDeclared.TryGetValue(id, out var version)
            || (!forced && version >= war.CurrentWarState?.Version && CastleDetails.GetValueOrDefault(id) is { IsAttacked: false }))
        {
            return false;
        }
        PlayerDeclared.Remove(id);
        war.ForceTrailUpdate = true;
        war.OnDeclarationsUpdated?.Invoke();
        return true;
    }

    public bool HasLocalDeclare(string id)
    {
        ResetLocalDeclare(id, forced: false);
        return PlayerDeclared.ContainsKey(id);
    }

    public void ResetAllLocalBlocks()
    {
        foreach (var id in PlayerDeclared.Keys.ToArray())
            ResetLocalDeclare(id, forced: true);
    }

    private IEnumerable<WarCastleDetails> Owned() => OwnedCastles.Select(CastleDetails.GetValueOrDefault).OfType<WarCastleDetails>();

    private void UpdateCastles(WarClient client, WarDiff diff)
    {
        var castles = client.Castles ?? [];
        if (diff.FullUpdate)
        {
            OwnedCastles.Clear();
            for (var place = 0; place < castles.Count; place++)
                UpdateCastle(castles[place], place, diff);
            return;
        }
        foreach (var (place, change) in diff.ChangedIndexes())
            UpdateCastle(castles[place], place, change);
    }

    private void UpdateCastle(WarCastleInstanceClient castle, int place, WarDiff diff)
    {
        if (!CastleDetails.TryGetValue(castle.Name, out var details))
            CastleDetails.Add(castle.Name, details = new(war, castle.Name));
        if (war.WarGid.Length > 0 && castle.Owner == war.WarGid ? OwnedCastles.Add(castle.Name) : OwnedCastles.Remove(castle.Name))
            war.ForceTrailUpdate = true;
        details.SetClient(castle, place, diff);
    }

    private WarCastleDetails.CommandIndicatorType CommandFor(WarCastleDetails castle)
    {
        var isDeclared = HasLocalDeclare(castle.Id);
        if (war.IsNewcomer || State is not (WarPhase.DeclarePhase or WarPhase.PreFightPhase or WarPhase.FightPhase))
            return WarCastleDetails.CommandIndicatorType.None;
        if (CanPlayerDeclareOnCastle(castle.Id))
            return isDeclared ? WarCastleDetails.CommandIndicatorType.None : WarCastleDetails.CommandIndicatorType.Declare;
        if (castle.PlayerOwned)
            return WarCastleDetails.CommandIndicatorType.Defend;
        return castle.PlayerAttacks && war.CanDeployPlatoonsAtCurrentWarPhase(attacking: true) && !castle.HasProtectionTime
            ? WarCastleDetails.CommandIndicatorType.Attack
            : WarCastleDetails.CommandIndicatorType.None;
    }
}
