using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's orders and their rules. An order shows at once and is taken back if the server refuses it.</summary>
public sealed partial class WarViewModel
{
    private readonly List<WarPlatoonListDetail> platoonLists = [];

    [ObservableProperty] private int declarations;

    public Action? OnDeclarationsUpdated { get; set; }

    public int MaxDeclarations => CachedClient?.TodaysTopGuilds is { } top ? Tables.MaxWarAttacks(Instance, top.IndexOf(WarGid)) : 1;

    public bool CanReorderPlatoonsAtWarPhase => CurrentWarState?.State is WarPhase.DeclarePhase or WarPhase.PreFightPhase or WarPhase.FightPhase;
    public bool CanPlayerRoleReorderPlatoons => ClientCosmetics?.Users?.GetValueOrDefault(WarUid)?.Role.CanWarReorder() == true;

    public bool CanDeployPlatoonsAtCurrentWarPhase(bool attacking) =>
        WarDetails.State == WarPhase.FightPhase || (!attacking && WarDetails.State is WarPhase.DeclarePhase or WarPhase.PreFightPhase);

    public bool CanDeployPlatoon(string castle, string platoon, bool attack) =>
        GetCastleDetails(castle) is { } at && (attack ? at is { PlayerAttacks: true, HasProtectionTime: false } : at.PlayerOwned)
        && GetPlatoonInstance(platoon) is { Remaining: > 0 } team && string.IsNullOrEmpty(team.InCastle);

    public bool CanMovePlatoonInList(List<string>? platoons, string platoon, int direction)
    {
        if (platoons?.IndexOf(platoon) is not (>= 0 and var place) || CurrentWarState is not { } state)
            return false;
        var target = place + direction;
        var first = state.State == WarPhase.FightPhase ? WarOrders.PlacesThatHold : 0;
        return place >= first && target >= first && target < platoons.Count;
    }

    public async Task DeclareOnCastleAsync(string castle)
    {
        if (!WarDetails.CanPlayerDeclareOnCastle(castle) || WarDetails.HasLocalDeclare(castle))
            return;
        WarDetails.DeclareLocal(castle);
        if (!await SendAsync(new() { DeclareCommand = new() { Castle = castle } }))
            WarDetails.TakeBackDeclare(castle);
    }

    /// <returns>True if the server has accepted the order.</returns>
    public async Task<bool> RequestDeployOnCastleAsync(string castle, string platoon, bool attack) =>
        CanDeployPlatoon(castle, platoon, attack)
            && await SendAsync(new() { AssignCommand = new() { Castle = castle, PlatoonKey = platoon, Attack = attack } });

    public Task<bool> RequestMovePlatoonOnCastleAsync(string castle, string platoon, int direction) =>
        SendAsync(new() { ReorderCommand = new() { Castle = castle, PlatoonKey = platoon, Delta = direction } });

    /// <summary>The player's teams that take part in this war, by number.</summary>
    public List<string> CreatePlayerPlatoons() =>
        [.. Enumerable.Range(0, Constants.PLATOONS_WAR_SIZE).Select(x => WarService.CreatePlatoonInstanceKey(WarUid, x))
            .Where(x => GetPlatoonClientSummary(x) is { Mobs.Count: > 0 })];

    /// <summary>Makes a list that follows the war until <see cref="ReturnPlatoonSection"/>.</summary>
    public WarPlatoonListDetail CreatePlatoonList(string castle, WarPlatoonListDetail.ActionType action, bool attack)
    {
        var list = new WarPlatoonListDetail(this, castle, action, attack);
        platoonLists.Add(list);
        list.HandlePlatoonsChange();
        return list;
    }

    public void ReturnPlatoonSection(WarPlatoonListDetail list) => platoonLists.Remove(list);

    public void OnPlayerClickedCastle(string castle) => popupFactory.ShowPopupOnTopAsync<WarCastleDetailsView>(this, castle).Forget();

    /// <summary>Opens the player's teams, to send one to the castle.</summary>
    public async Task ShowPlayerDeploymentsForCastleAsync(string castle)
    {
        if (ClusterGuildBlocked)
            await WarnNewcomerAsync();
        else
            await ShowPlatoonsAsync(castle, WarPlatoonListDetail.ActionType.Deploy, attack: GetCastleDetails(castle)?.PlayerAttacks == true);
    }

    /// <summary>Tells players who have changed houses that they wait for the next war.</summary>
    public Task WarnNewcomerAsync() =>
        popupFactory.ShowWarningResponseErrorKeyAsync(new() { ExpectedErrorKey = APIExceptionConstants.CLUSTER_WAR_USER_LEFT_GUILD_BLOCKED });

    public Task ShowPlatoonsAsync(string castle, WarPlatoonListDetail.ActionType action, bool attack) =>
        popupFactory.ShowPopupOnTopAsync<WarPlatoonsView>(trackingId, castle, action, attack);

    public void ShowRewardsForCastle(string castle) => popupFactory.ShowPopupOnTopAsync<WarRewardsView>(trackingId, castle).Forget();

    /// <summary>Splits what a castle pays each morning into its certain part and its chests.</summary>
    public async Task<(PackagePayout Guaranteed, PackagePayout Bonus)?> GuaranteedRewardPackageAsync(string castle) =>
        GetCastleDetails(castle)?.WarCastle?.HoldPackage is { } package && await packageService.GetPackageAsync(package) is { } payout
            ? (new(payout) { Chests = null }, new() { Chests = payout.Chests })
            : null;

    public WarCastleDetails? GetCastleDetails(string castle) => WarDetails.CastleDetails.GetValueOrDefault(castle);

    public WarPlatoonInstance? GetPlatoonInstance(string? platoon) => platoon is null ? null : CurrentWarState?.PlatoonInstances?.GetValueOrDefault(platoon);

    public WarPlatoonClientSummary? GetPlatoonClientSummary(string? platoon) => platoon is null ? null : CachedClient?.Platoons?.GetValueOrDefault(platoon);

    /// <summary>What the team is worth now. The list of all teams has the power of the morning; for the player's own, the present one is known.</summary>
    public long PresentPowerOf(string? platoon)
    {
        var summary = GetPlatoonClientSummary(platoon);
        return summary?.Mobs is { } mobs && WarService.OwnerOfPlatoonInstanceKey(platoon) == WarUid ? teamService.PowerOf(mobs) : summary?.TotalPower ?? 0;
    }

    /// <summary>
    /// Notes the power with which a team is sent or fights. The server works it out anew each time, but publishes it only with the next list of all teams.
    /// </summary>
    public void Weigh(string? platoon) => GetPlatoonClientSummary(platoon)?.TotalPower = PresentPowerOf(platoon);

    public WarUserDetails? GetUserOfPlatoon(string? platoon) =>
        WarService.OwnerOfPlatoonInstanceKey(platoon) is { } uid ? ClientCosmetics?.Users?.GetValueOrDefault(uid) : null;

    /// <summary>The name of the team's player, or a word for somebody whom the war's data doesn't list yet.</summary>
    public string GetPlayerName(string platoon) => GetUserOfPlatoon(platoon)?.Name ?? localization.GetLocalizedString("UI/WarBattlePlatoonEmpty") ?? "";

    public string? GetGidOfPlatoon(string? platoon) => GetUserOfPlatoon(platoon)?.Gid;

    private async Task<bool> SendAsync(WarCommandRequest order) => await warService.DoCommandAsync(Instance, order) is { IsErroredOrMaintenance: false };

    private void UpdatePlatoonLists()
    {
        foreach (var list in platoonLists.ToArray())
            list.HandlePlatoonsChange();
    }
}
