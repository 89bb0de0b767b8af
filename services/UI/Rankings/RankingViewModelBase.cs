/*
 * Holds what the rankings share: the own place, its change, and three guests for the steps.
 * Derived classes pass their rows to ShowPlace, which has the place worked out against Seen,
 * publishes it and notes it in newRankings. OnExited then merges these notes into the save, so the
 * comparison during a visit is with the places of an earlier one. ShowGuests fills the steps
 * separately, for rankings that have them.
 */
using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What every ranking shows beside its list: the own place, how far it has moved since the last visit, and the first three.</summary>
public abstract partial class RankingViewModelBase(PlayerProfile player, PlayerSave playerSave, HouseMembership house) : VisualViewModelBase
{
    /// <summary>Number of places on the steps, for rankings that have them.</summary>
    protected const int Steps = 3;

    /// <summary>
    /// Places found during this visit. They are kept apart from Seen until OnExited, because
    /// writing them at once would make a second request compare with the first and lose the change.
    /// </summary>
    private readonly LocalRankings newRankings = new();

    [ObservableProperty] private string currentRank = "-";
    [ObservableProperty] private int currentRankValue;

    /// <summary>Places gained since last time.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(DeltaDisplay), nameof(DeltaUp), nameof(DeltaDown), nameof(DeltaChanged))]
    private int delta;

    [ObservableProperty] private RankedGuest? first;
    [ObservableProperty] private RankedGuest? second;
    [ObservableProperty] private RankedGuest? third;

    public PlayerProfile Player => player;
    public PlayerSave Save => playerSave;
    public HouseMembership House => house;
    /// <summary>
    /// Drops the sign: a Delta of -3 reads "3", and DeltaDown tells the direction.
    /// </summary>
    public string DeltaDisplay => Math.Abs(Delta).ToString(CultureInfo.InvariantCulture);
    public bool DeltaChanged => Delta != 0;
    public bool DeltaUp => Delta > 0;
    public bool DeltaDown => Delta < 0;

    /// <summary>The places that the player has last seen.</summary>
    protected virtual LocalRankings? Seen => playerSave.Data?.Rankings;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        // An empty property name tells bindings that all properties may have changed, which also
        // refreshes those that derived classes read from House. The static lambda gets the view
        // model as x and captures nothing.
        viewMessenger.Register<RankingViewModelBase, HouseChangedMessage>(this, static (x, _) => x.OnPropertyChanged(string.Empty));
    }

    /// <summary>Saves the places, which the next visit compares with.</summary>
    public override void OnExited()
    {
        base.OnExited();
        // A visit that found no place writes nothing, so the places from before remain for the
        // next comparison.
        if (playerSave.Data is not { } save || newRankings.User.Count + newRankings.Guild.Count == 0)
            return;
        var seen = save.Rankings ??= new();
        // Overwrites just the boards seen in this visit; the other entries of the save stay.
        foreach (var (leaderboard, place) in newRankings.User)
            Keep(seen, leaderboard, place);
        foreach (var (leaderboard, place) in newRankings.Guild)
            seen.Guild[leaderboard] = place;
        playerSave.WriteAsync().Forget();
    }

    /// <summary>
    /// Lets a derived class store places on player boards differently. Guild boards don't pass
    /// through here.
    /// </summary>
    protected virtual void Keep(LocalRankings seen, UserLeaderboard leaderboard, int place) => seen.User[leaderboard] = place;

    protected void ShowPlace(List<UserLeaderboardEntryDetails>? rows, UserLeaderboard leaderboard, int defaultRank, UserLeaderboardEntry? myRow) =>
        ShowPlace(UserLeaderboardEntryDetailsUtility.GetCurrentRanking(rows, leaderboard, player.Uid, Seen, defaultRank, myRow), newRankings.User, leaderboard);

    protected void ShowPlace(List<GuildLeaderboardEntryDetails>? rows, GuildLeaderboard leaderboard, int defaultRank, GuildLeaderboardEntry? myRow) =>
        ShowPlace(UserLeaderboardEntryDetailsUtility.GetCurrentRanking(rows, leaderboard, house.Gid, Seen, defaultRank, myRow), newRankings.Guild, leaderboard);

    protected void ShowGuests(IReadOnlyList<RankedGuest> guests) =>
        (First, Second, Third) = (GuestAt(guests, 1), GuestAt(guests, 2), GuestAt(guests, 3));

    /// <summary>
    /// Places count from 1 and the list from 0, so place 3 reads index 2. With two guests that
    /// gives null, which clears a third one left from an earlier list. The guest is copied with its
    /// place, not changed.
    /// </summary>
    private static RankedGuest? GuestAt(IReadOnlyList<RankedGuest> guests, int place) =>
        guests.ElementAtOrDefault(place - 1) is { } guest ? guest with { Place = place } : null;

    private void ShowPlace<T>(UserLeaderboardUserRank own, Dictionary<T, int> places, T leaderboard) where T : notnull
    {
        (CurrentRank, CurrentRankValue, Delta) = own;
        // A missing rank is shown but not noted, so it can't replace the last real place in the
        // save.
        if (own.rank != UserLeaderboardEntryDetailsUtility.NoRank)
            places[leaderboard] = own.rankValue;
    }

    /// <summary>
    /// Every number other than 1 and 2 means the third guest. An empty step does nothing.
    /// </summary>
    [RelayCommand]
    private void ShowGuest(int place) => (place switch { 1 => First, 2 => Second, _ => Third })?.Show();
}
