/*
 * Shows the ranking of teams together with the number and power of one of the player's own. The
 * view opens the Platoons board; when rows arrive, SetCurrentRank takes team and power from the
 * player's row, or has LoadPlatoonsAsync find them among the player's teams if no row is theirs.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Ranks the strongest teams, including the best of the player's.</summary>
public sealed partial class PlatoonsRankingsViewModel(
    PlayerProfile player, PlayerSave save, HouseMembership house, INetworkService networkService, TeamService team, IPopupFactory popups)
    : SteppedRankingsViewModel(player, save, house, networkService, popups)
{
    private const int MostTeams = 20;

    [ObservableProperty] private string platoonNumber = "";
    [ObservableProperty] private long platoonPower;

    public override void SetCurrentRank(List<UserLeaderboardEntryDetails>? rows, UserLeaderboard leaderboard, int defaultRank, UserLeaderboardEntry? myRow)
    {
        base.SetCurrentRank(rows, leaderboard, defaultRank, myRow);
        if (rows?.Find(x => x.Uid == Player.Uid) is { } own)
            (PlatoonNumber, PlatoonPower) = (own.PlatoonNumber, (long)own.Score);
        else
            LoadPlatoonsAsync().Forget();
    }

    public async Task LoadPlatoonsAsync()
    {
        // Index counts from 0 and the shown number from 1. The main team stands if no team has a
        // power above 0.
        var (number, best) = ((await team.GetMainPlatoon()).Index + 1, 0L);
        foreach (var (lineup, index) in (await team.GetPlatoonsAsync(PlatoonType.Main, MostTeams)).Select(static (x, i) => (x, i)))
        {
            // Only a greater power replaces the best, so the first of equals wins: 300, 500, 500
            // gives team 2.
            if (lineup.Power > best)
                (number, best) = (index + 1, lineup.Power);
        }
        (PlatoonNumber, PlatoonPower) = ($"{number}", best);
    }
}

public sealed class PlatoonsRankingsView : UICanvasComponentView<PlatoonsRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(UserLeaderboard.Platoons, reverse: false);
}
