/*
 * Gives the cluster arena its page, its popup for buying challenges and its replay list, by
 * filling in the hooks of the shared arena classes. The popup's limits come from the table maximum
 * less today's purchases in Refills. The bases ask for prices, the refill and the replays through
 * the overrides here, and both requests go out as a ClusterArenaRequest.
 */
using Brindle;
using Duskmere;

namespace Nightlore;

public sealed class ClusterArenaView : ArenaView<ClusterArenaViewModel>;

/// <summary>Sells up to five more challenges a day.</summary>
public sealed class ClusterArenaAddChallengesViewModel(IPopupFactory popupFactory, INetworkService networkService, OwnedThings owned, Refills refills)
    : ArenaAddChallengesViewModel(popupFactory, networkService, owned, refills)
{
    public int RefillsRemaining => Tables.MAX_CLUSTER_ARENA_REFILLS - Refills.ClusterArenaBoughtToday;
    public bool HasRefillsRemaining => RefillsRemaining > 0;
    /// <summary>
    /// False once the chosen count reaches the remainder, so one more can't be added.
    /// </summary>
    public bool CanAdd => AddCount < RefillsRemaining;

    /// <summary>
    /// Caps the count at today's remainder: with 5 allowed and 3 bought, setting 4 stores 2.
    /// </summary>
    public override int AddCount { get => base.AddCount; set => base.AddCount = Math.Min(RefillsRemaining, value); }

    protected override RefillableCurrency Currency => RefillableCurrency.ClusterArena;
    protected override string SuccessKey => "UI/ClusterArenaRefillSuccess";

    public override void SetCost(int times)
    {
        CurrentCost = Tables.ClusterArenaRefillStonesCost(times, Refills.ClusterArenaBoughtToday);
        // These three are computed on reading and raise no change themselves, so bindings learn of
        // a purchase or a new count here.
        OnPropertyChanged(nameof(RefillsRemaining));
        OnPropertyChanged(nameof(HasRefillsRemaining));
        OnPropertyChanged(nameof(CanAdd));
    }

    protected override async Task<RefillableCurrencyProgress?> RefillAsync(int times) =>
        (await Network.Do(new ClusterArenaRequest { RefillArenaChallenges = times }).FetchGoodAsync<ClusterArenaResponse>())?.ArenaCurrency;
}

public sealed class ClusterArenaAddChallengesView : ArenaAddChallengesView<ClusterArenaAddChallengesViewModel>;

public sealed class ClusterArenaReplaysViewModel(
    IPopupFactory popupFactory, INetworkService networkService) : ArenaReplaysViewModel(popupFactory, networkService)
{
    /// <summary>
    /// A response without replays gives an empty list; null is kept for a failed fetch.
    /// </summary>
    protected override async Task<List<ReplayDesc>?> FetchAsync() =>
        await Network.Do(new ClusterArenaRequest { Replays = true }).AskQuietly().FetchGoodAsync<ClusterArenaResponse>() is { } response
            ? response.Replays ?? []
            : null;
}

public sealed class ClusterArenaReplaysView : ArenaReplaysView<ClusterArenaReplaysViewModel>;
