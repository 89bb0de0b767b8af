using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class WarRankingsView : UICanvasComponentView<WarRankingsViewModel>
{
    /// <summary>A tab for each map.</summary>
    [Authored] private List<Tab> maps = [];

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    [Wired]
    public void SelectTab(Tab tab)
    {
        if (ViewModel.DisplayMapIndex >= 0)
            ViewModel.Show(maps.IndexOf(tab));
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.NewRankingCame += () => StartAsync().Forget();
        StartAsync().Forget();
    }

    private async Task StartAsync()
    {
        ViewModel.Initialize();
        if (await ViewModel.LeaderboardAsync! is null || IsDestroyed)
            return;
        ViewModel.Show(ViewModel.CurrentMapIndex);
        maps[ViewModel.CurrentMapIndex].isOn = true;
    }
}

public sealed class WarRankListElement : ListElementT<GuildLeaderboardEntryDetails>;

[DefaultListElement(typeof(WarRankListElement))]
public sealed class WarRankContentProvider : ListContentProviderAsync<GuildLeaderboardEntryDetails>;
