using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Two wars, two doors: that of the own server, and that between the houses of several.</summary>
public sealed partial class WarEntryViewModel(WarService warService, PlayerDataService playerData, ShardService shards, PopupNavigation navigation, IPopupFactory popups)
    : WarGroupsViewModel(warService, playerData, shards, navigation)
{
    private ClusterWarList? clusterWars;

    /// <summary>There is an answer, whatever it says.</summary>
    private bool isLoaded;

    [ObservableProperty] private string server = "";
    [ObservableProperty] private List<WarBanner> group = [];
    [ObservableProperty] private string leagueKey = "";
    [ObservableProperty] private string groupLetter = "";
    [ObservableProperty] private int rank;

    /// <summary>Drawn since the player was here last.</summary>
    [ObservableProperty] private bool isNewGroup;

    public bool WarOpen => Wars.IsWarOpen;
    public long WarEntryCountdown => Wars.WarEntryCountdownUtx;
    public bool ClusterWarOpen => Wars.IsClusterWarOpen;
    public long ClusterEntryCountdown => Wars.ClusterWarEntryCountdownUtx;
    public long NextRefresh => Wars.ClusterNextRefreshUtx;
    public bool ClusterWarLoading => !isLoaded;
    public bool ClusterWarAvailable => clusterWars is not null && Wars.IsClusterWarAvailable;
    public bool ClusterWarCanParticipate => Wars.ClusterWarCanParticipate(clusterWars);
    public bool ClusterWarOpenButCannotParticipate => clusterWars is not null && ClusterWarOpen && !ClusterWarCanParticipate;

    private string? ClusterInstance => WarService.ClusterWarInstanceForGid(clusterWars, Player.Gid);

    public override void OnReturned()
    {
        base.OnReturned();
        FetchClusterAsync().Forget();
    }

    public async Task FetchClusterAsync()
    {
        Server = Shards.ShardName(Player.Shard);
        Update();
        try
        {
            if (Wars.IsClusterWarOpen)
                clusterWars = (await Wars.GetClusterWarListAsync())?.ClusterWars;
            if (clusterWars is { MemberData: not null })
                await FetchGroupsAsync(clusterWars);
            if (Groups.Find(static x => x.IsOwn) is { } own)
                ShowGroup(own);
        }
        finally
        {
            isLoaded = true;
            Update();
        }
    }

    [RelayCommand(CanExecute = nameof(WarOpen))]
    private Task War() => WarView.NavigateAsync(Navigation, Wars.CreateWarArgs());

    [RelayCommand(CanExecute = nameof(ClusterWarAvailable))]
    private Task ClusterWar() => ClusterInstance is { } instance
        ? WarView.NavigateAsync(Navigation, new(instance))
        : popups.ShowWarningPopupOnTopForKeyAsync(ClusterWarOpen ? "UI/ClusterWarNoPlace" : "UI/ClusterWarStartError");

    private void ShowGroup(WarGroup own)
    {
        (LeagueKey, GroupLetter, Group, Rank) = (own.LeagueKey, own.Letter, own.Houses, own.Houses.FindIndex(static x => x.IsOwn) + 1);
        IsNewGroup = !Wars.HasSeenCurrentWarBracket(own.Instance);
        Wars.SetViewedWarBracket(own.Instance);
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
