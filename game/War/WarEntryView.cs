using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One house of the player's group in the war between servers.</summary>
public sealed record WarBanner(string Name, string Server, string Icon, int Place, string Points, bool IsOwn)
{
    public string IconAddress => $"GuildIcon_{Icon}";
}

/// <summary>Two wars, two doors: that of the own server, and that between the houses of several.</summary>
public sealed partial class WarEntryViewModel(WarService warService, PlayerDataService playerData, ShardService shards, PopupNavigation navigation, IPopupFactory popups) : VisualViewModelBase
{
    private ClusterWarList? clusterWars;

    /// <summary>There is an answer, whatever it says.</summary>
    private bool isLoaded;

    [ObservableProperty] private string server = "";
    [ObservableProperty] private List<WarBanner> group = [];
    [ObservableProperty] private string leagueKey = "";
    [ObservableProperty] private string groupLetter = "";
    [ObservableProperty] private int rank;

    public bool WarOpen => warService.IsWarOpen;
    public long WarEntryCountdown => warService.WarEntryCountdownUtx;
    public bool ClusterWarOpen => warService.IsClusterWarOpen;
    public long ClusterEntryCountdown => warService.ClusterWarEntryCountdownUtx;
    public long NextRefresh => warService.ClusterNextRefreshUtx;
    public bool ClusterWarLoading => !isLoaded;
    public bool ClusterWarAvailable => clusterWars is not null && warService.IsClusterWarAvailable;
    public bool ClusterWarCanParticipate => warService.ClusterWarCanParticipate(clusterWars);
    public bool ClusterWarOpenButCannotParticipate => clusterWars is not null && ClusterWarOpen && !ClusterWarCanParticipate;

    private string? ClusterInstance => WarService.ClusterWarInstanceForGid(clusterWars, playerData.Gid);

    public override void OnReturned()
    {
        base.OnReturned();
        FetchClusterAsync().Forget();
    }

    public async Task FetchClusterAsync()
    {
        Server = shards.ShardName(playerData.Shard);
        Update();
        try
        {
            if (warService.IsClusterWarOpen)
                clusterWars = (await warService.GetClusterWarListAsync())?.ClusterWars;
            if (ClusterInstance is { } instance)
                await ShowGroupAsync(instance);
        }
        finally
        {
            isLoaded = true;
            Update();
        }
    }

    [RelayCommand(CanExecute = nameof(WarOpen))]
    private Task War() => WarView.NavigateAsync(navigation, warService.CreateWarArgs());

    [RelayCommand(CanExecute = nameof(ClusterWarAvailable))]
    private Task ClusterWar() => ClusterInstance is { } instance
        ? WarView.NavigateAsync(navigation, new(instance))
        : popups.ShowWarningPopupOnTopForKeyAsync(ClusterWarOpen ? "UI/ClusterWarNoPlace" : "UI/ClusterWarStartError");

    private async Task ShowGroupAsync(string instance)
    {
        (LeagueKey, GroupLetter) = (WarConstants.LeagueNameKeyFromInstance(instance), WarConstants.LeagueGroupIDFromInstance(instance));
        if (await warService.GetWarCacheAsync(instance) is not var (cached, cosmetics))
            return;
        var scores = cached.Scores ?? [];
        Group = [.. clusterWars!.MemberData![instance].Select(x => (Member: x, Place: scores.FindIndex(score => score.Gid == x.Gid))).OrderBy(static x => x.Place).Select((x, place) => new WarBanner(
            cosmetics.Guilds?.GetValueOrDefault(x.Member.Gid)?.Name ?? "", shards.ShardName(x.Member.Shard), cosmetics.Guilds?.GetValueOrDefault(x.Member.Gid)?.Icon ?? Constants.GUILD_DEFAULT_ICON,
            place + 1, $"{scores.ElementAtOrDefault(x.Place)?.Score ?? 0:N0}", x.Member.Gid == playerData.Gid))];
        Rank = Group.FindIndex(static x => x.IsOwn) + 1;
    }

    private void Update()
    {
        foreach (var name in new[]
        {
            nameof(WarOpen), nameof(WarEntryCountdown), nameof(ClusterWarOpen), nameof(ClusterEntryCountdown), nameof(NextRefresh), nameof(ClusterWarLoading), nameof(ClusterWarAvailable),
            nameof(ClusterWarCanParticipate), nameof(ClusterWarOpenButCannotParticipate),
        })
            OnPropertyChanged(name);
        WarCommand.NotifyCanExecuteChanged();
        ClusterWarCommand.NotifyCanExecuteChanged();
    }
}

public sealed class WarEntryView : UICanvasComponentView<WarEntryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewEnter(object?[]? userObjects) => ViewModel.FetchClusterAsync().Forget();
}

[DefaultListElement(typeof(WarBannerElement))]
public sealed class WarBannerContentProvider : ListModelContentProvider<WarBanner>;

public sealed class WarBannerElement : ListElementT<WarBanner>;
