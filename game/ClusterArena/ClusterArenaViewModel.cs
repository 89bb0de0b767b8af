/*
 * Holds what the page of the arena between worlds shows: standing, tier, trophies and season
 * times, on top of the shared ArenaViewModel. FetchAsync asks for opponents or for the score,
 * copies the player's standing from the answer and returns the rows. The season times stay in one
 * field, from which ShowTimes sets the bound properties without another fetch. NextOpen then
 * decides whether the season is over and whether battles are possible. FightAsync sends a
 * challenge and returns the replay, the reward and both scores.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The arena where players of several worlds meet, in six tiers.</summary>
public sealed partial class ClusterArenaViewModel(
    INetworkService networkService, IPopupFactory popupFactory, PlayerProfile player,
    HouseMembership house, Refills refills, ChibiService chibiService, AnswerOrder answerOrder)
    : ArenaViewModel(networkService, popupFactory, player, house, refills, chibiService, answerOrder)
{
    private const string Trophy = "ChampionTrophy";

    /// <summary>
    /// Zeros until the first accepted response; FetchAsync must replace it before it calls
    /// ShowTimes, which reads nothing else.
    /// </summary>
    private GrandArenaTimes times = new(0, 0, 0);

    /// <summary>The trophies for the player's present place, which are given each evening.</summary>
    [ObservableProperty] private long championTrophies;

    /// <summary>The tier from 1 to 6; 0 before the first fight.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ClusterArenaTierBadgeAddress), nameof(ClusterArenaTierNameKey))] private int myTier;
    [ObservableProperty] private float myTierProgress;
    [ObservableProperty] private long seasonEnd;

    /// <summary>The start of the next season; 0 during a season.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsOver), nameof(IsOn), nameof(CanBattle))] private long nextOpen;

    public bool IsOver => NextOpen > 0;
    public bool IsOn => !IsOver;
    public override bool CanBattle => IsOn && base.CanBattle;

    /// <summary>
    /// Follows the tier: 3 gives ArenaBadge3, and 0, before the first fight, gives ArenaBadge0.
    /// </summary>
    public string ClusterArenaTierBadgeAddress => $"ArenaBadge{MyTier}";
    public string ClusterArenaTierNameKey => $"ClusterArenaTier{MyTier}";

    protected override RefillableCurrency Currency => RefillableCurrency.ClusterArena;
    protected override string ExchangeShop => "ClusterExchange";

    public override void UpdateReward(PackagePayout? payout)
    {
        // A payout that is null or has no such ticket leaves the former number in place.
        if (payout?.Tickets?.TryGetValue(Trophy, out var trophies) == true)
            ChampionTrophies = trophies;
    }

    public override void ShowReplays() => Popups.ShowPopupOnTopAsync<ClusterArenaReplaysView>().Forget();

    public override void ShowRankings() => Popups.ShowPopupOnTopAsync<ClusterArenaRankingsView>(SeasonEnd, NextHandout, NextOpen).Forget();

    protected override async Task<IVisualCanvasBase?> OpenAddChallengesAsync(RefillableCurrencyProgress currency) =>
        await Popups.ShowPopupOnTopAsync<ClusterArenaAddChallengesView>(currency);

    protected override async Task<List<UserLeaderboardEntryDetails>?> FetchAsync(ResponseHandling responseHandling, bool withOpponents)
    {
        // The flag picks exactly one of the two: opponents to fight, or the score.
        var request = new ClusterArenaRequest { GetTargets = withOpponents, GetScore = !withOpponents };
        var response = await Network.Do(request).ResponseHandling(responseHandling).FetchForPageAsync<ClusterArenaResponse>();
        // Stops before any property changes when the page is being left or the fetch has failed;
        // null tells the caller that there are no rows to show.
        if (Leaving.IsCancellationRequested || response is null)
            return null;
        // A response that is turned down here must not overwrite the standing, but its rows are
        // still returned below.
        if (IsNewestStanding(response))
        {
            var score = (int)response.MyScore;
            times = GrandArenaTimes.Of(response);
            ShowTimes();
            UpdateUser(response.MyScore);
            // A player without a row of their own gets rank 0.
            Rank = response.MyRow?.InternalRankIndex ?? 0;
            (MyTier, MyTierProgress) = (Tables.ClusterArenaTier(score), Tables.ProgressToNextClusterTier(score));
            UpdateReward(response.CurrentHandoutReward);
        }
        ShowTries();
        return [.. UserLeaderboardEntryDetails.ToList(response, Instantiator).OrderBy(static x => x.InternalRankIndex)];
    }

    protected override void ShowTimes()
    {
        // When NextOpen is 0, the tuple below assigns it last, so the arena counts as open only
        // after the new season end is in place.
        var next = times.StillToCome;
        // Closed first, so that nothing counts down to an end that has passed.
        if (next.NextOpen > 0)
            NextOpen = next.NextOpen;
        (SeasonEnd, NextHandout, NextOpen) = next;
    }

    protected override async Task<ArenaFight> FightAsync(string uid)
    {
        var response = await Network.Do(new ClusterArenaRequest { Challenge = uid }).FetchAsync<ClusterArenaResponse>();
        // The pair is the score before and after the fight: 1200 now with 25 added gives 1175 and
        // 1200. Without a response there is no pair.
        return new(response, response?.Replay, response?.FightReward,
            response is null ? null : new((int)unchecked(response.MyScore - response.ScoreAdded), (int)response.MyScore));
    }
}
