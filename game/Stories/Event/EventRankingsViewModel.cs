using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

public sealed partial class EventRankingsViewModel(
    PlayerProfile player, PlayerSave save, HouseMembership house, INetworkService networkService, IPopupFactory popups)
    : SteppedRankingsViewModel(player, save, house, networkService, popups)
{
    private const string LastPlace = "EventPlace";
    private const string LastStart = "EventPlaceStart";

    [ObservableProperty] private EventFamilyDetails? details;

    /// <summary>The tower's ranking goes by the same name, but its places are others, as are those of each event.</summary>
    protected override LocalRankings? Seen =>
        Save.Data is { } save && Details is { } family && save.GetCustomLong(LastStart, otherwise: 0) == family.Start
            ? new() { User = { [UserLeaderboard.Event] = (int)save.GetCustomLong(LastPlace, otherwise: 0) } }
            : null;

    public static LeaderboardRequest CreateRequest() => new() { UserLeaderboard = UserLeaderboard.Event, StoryTable = true };

    public override LeaderboardRequest GenerateLeaderBoardRequest() => CreateRequest();

    /// <summary>Players without points have no place.</summary>
    public override void SetCurrentRank(List<UserLeaderboardEntryDetails>? rows, UserLeaderboard leaderboard, int defaultRank, UserLeaderboardEntry? myRow)
    {
        base.SetCurrentRank(rows, leaderboard, defaultRank, myRow);
        if (myRow is null)
            (CurrentRank, Delta) = ("-", 0);
    }

    protected override void Keep(LocalRankings seen, UserLeaderboard leaderboard, int place)
    {
        if (MyRow is null || Details is not { } family || Save.Data is not { } save)
            return;
        save.SetCustomLong(LastStart, family.Start);
        save.SetCustomLong(LastPlace, place);
    }
}
