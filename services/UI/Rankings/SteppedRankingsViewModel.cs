/*
 * Splits a player ranking in two once its rows arrive: the first three become guests on the steps,
 * the others go to People. It hooks into SetCurrentRank, which the base class calls after each
 * usable answer.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Shows the first three on steps and all others in a list.</summary>
public abstract partial class SteppedRankingsViewModel(
    PlayerProfile player, PlayerSave save, HouseMembership house, INetworkService networkService, IPopupFactory popups)
    : GenericUserRankingsViewModel(player, save, house, networkService)
{
    [ObservableProperty] private List<UserLeaderboardEntryDetails> people = [];

    public override void SetCurrentRank(List<UserLeaderboardEntryDetails>? rows, UserLeaderboard leaderboard, int defaultRank, UserLeaderboardEntry? myRow)
    {
        base.SetCurrentRank(rows, leaderboard, defaultRank, myRow);
        rows ??= [];
        // Numbers the rows before the split, so the first row in People has place 4. With three
        // rows or fewer People is empty.
        for (var i = 0; i < rows.Count; i++)
            rows[i].Place = i + 1;
        ShowGuests([.. rows.Take(Steps).Select(GuestOf)]);
        People = [.. rows.Skip(Steps)];
    }

    protected virtual RankedGuest GuestOf(UserLeaderboardEntryDetails row) => RankedGuest.Of(row, Player, popups);
}
