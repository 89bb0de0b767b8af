using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The raids of the running hour; outside of it, the time of the next.</summary>
public sealed partial class RaidViewModel(
    PlayerProfile player, HouseMembership house, IPopupFactory popups, RaidService raids, IHomeShortcutSpecials specials, PopupNavigation navigation)
    : VisualViewModelBase
{
    [ObservableProperty] private UserDataIncidental? user;

    /// <summary>The player's total power.</summary>
    [ObservableProperty] private long power;

    /// <summary>The special offer for raid stars, while one is running.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsRaidMissionActive))] private string? raidMission;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(RaidActive), nameof(RaidClosed))] private long endTime;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(RaidClosed))] private long startTime;
    [ObservableProperty] private int maxWinsAllowed;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasNoWins), nameof(HasWins))] private int remainingWins;
    [ObservableProperty] private List<RaidCategoryViewModel> raidCategories = [];
    [ObservableProperty] private Task<List<RaidCategoryViewModel>?>? raidFetchTask;

    private long lastFetch;

    public bool RaidActive => EndTime > 0;
    public bool RaidClosed => StartTime > 0 && !RaidActive;
    public bool HasNoWins => RaidActive && RemainingWins <= 0;
    public bool HasWins => RaidActive && RemainingWins > 0;
    public bool IsRaidMissionActive => RaidMission is not null;
    public string GuildName => house.Guild?.Name ?? "";
    public string BonusHouseKey => raids.HouseOfTheNight(player.Shard) + "Name";

    public async Task InitializeAsync()
    {
        viewMessenger.Register<RaidViewModel, HouseChangedMessage>(this, static (x, _) => x.OnPropertyChanged(string.Empty));
        RaidMission = await specials.FindAsync("RaidMission");
    }

    /// <returns>Null when the server has refused; the screen then closes.</returns>
    public async Task<List<RaidCategoryViewModel>?> FetchRaidsAsync()
    {
        (User, Power) = (player.User, player.TotalPower);
        if (await raids.AskAsync(new() { GetRaids = true }) is not { } reply)
            return null;
        if (reply.RaidTiming <= 0)
        {
            (EndTime, StartTime, RaidCategories) = (0, raids.Now - reply.RaidTiming, []);
            return RaidCategories;
        }
        (EndTime, StartTime, lastFetch) = (raids.Now + reply.RaidTiming, 0, raids.Now);
        (MaxWinsAllowed, RemainingWins) = (reply.MaxWinsAllowed, reply.MaxWinsAllowed - reply.Wins);
        if (RemainingWins <= 0)
            viewMessenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.RaidAttempts));
        RaidCategories = await raids.DescribeAsync(reply.Raids?.Values ?? Enumerable.Empty<RaidCategoryClient>());
        if (reply.RaidState is { } room && RaidCategories.Find(x => x.RaidName == room.RaidName) is { } mine)
            await RaidLobbyView.OpenAsync(popups, this, room, mine, EndTime);
        return RaidCategories;
    }

    public void OpenRaidMissions()
    {
        if (RaidMission is { } mission)
            navigation.Navigate("Specials?" + mission);
    }

    public void OpenRaid(int index) =>
        popups.ShowPopupOnTopAsync<RaidListView>(RaidCategories[index].RaidCategory.Raids, RaidCategories[index], EndTime, lastFetch).Forget();
}
