using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The houses of the shard by level and by fame. Each list is fetched once, and again only after a failure.</summary>
public sealed partial class HouseRankingsViewModel(NetworkService network, HouseMembership house, IPopupFactory popups) : VisualViewModelBase
{
    private readonly Dictionary<GuildLeaderboard, List<GuildLeaderboardEntryDetails>> known = [];

    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsByLevel), nameof(IsByFame))] private GuildLeaderboard board;
    [ObservableProperty] private List<GuildLeaderboardEntryDetails> rows = [];

    public bool IsByLevel => Board == GuildLeaderboard.GuildLevel;
    public bool IsByFame => !IsByLevel;

    public async Task ShowAsync(GuildLeaderboard wanted)
    {
        Board = wanted;
        if (!known.TryGetValue(wanted, out var found))
        {
            var reply = await network.Do(new LeaderboardRequest { GuildLeaderboard = wanted }).FetchGoodAsync<LeaderboardResponse>();
            if (reply is null)
                return;
            known[wanted] = found = [.. (reply.GuildRows ?? []).Select(static x => new GuildLeaderboardEntryDetails(x, null))];
        }
        if (Board == wanted)
            Rows = found;
    }

    public void ShowHouse(int index) => NavigateHouseDetails.Navigate(Rows[index].Gid, house, popups);
}

public sealed class HouseRankingsView : UICanvasComponentView<HouseRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => DoGetGuildLevelRankings();

    [Wired]
    public void DoGetGuildLevelRankings() => ViewModel.ShowAsync(GuildLeaderboard.GuildLevel).Forget();

    [Wired]
    public void DoGetGuildFameRankings() => ViewModel.ShowAsync(GuildLeaderboard.GuildFame).Forget();

    [Wired]
    public void ShowHouse(int index) => ViewModel.ShowHouse(index);
}

public sealed class HouseRankListElement : ListElementT<GuildLeaderboardEntryDetails>;

[DefaultListElement(typeof(HouseRankListElement))]
public sealed class HouseRankContentProvider : ListModelContentProvider<GuildLeaderboardEntryDetails>;
