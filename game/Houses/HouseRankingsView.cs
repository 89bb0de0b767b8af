using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The houses of the shard by level and by fame. Each list is fetched once, and again only after a failure.</summary>
public sealed partial class HouseRankingsViewModel(NetworkService network) : VisualViewModelBase
{
    private readonly Dictionary<GuildLeaderboard, List<GuildLeaderboardEntryDetails>> known = [];

    private GuildLeaderboard board;

    [ObservableProperty] private List<GuildLeaderboardEntryDetails> rows = [];

    /// <summary>The open list has no rows, or didn't come.</summary>
    [ObservableProperty] private bool isEmpty;

    public async Task ShowAsync(GuildLeaderboard wanted)
    {
        board = wanted;
        if (!known.TryGetValue(wanted, out var found))
        {
            var reply = await network.Do(new LeaderboardRequest { GuildLeaderboard = wanted }).FetchForPageAsync<LeaderboardResponse>();
            found = reply is null ? [] : known[wanted] = GuildLeaderboardEntryDetails.ToList(reply, wanted);
        }
        if (board == wanted)
            (Rows, IsEmpty) = (found, found.Count == 0);
    }
}

public sealed class HouseRankingsView : UICanvasComponentView<HouseRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => DoGetGuildLevelRankings();

    [Wired]
    public void DoGetGuildLevelRankings() => ViewModel.ShowAsync(GuildLeaderboard.GuildLevel).Forget();

    [Wired]
    public void DoGetGuildFameRankings() => ViewModel.ShowAsync(GuildLeaderboard.GuildFame).Forget();
}
