using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

public sealed partial class RaidListViewModel(NetworkService network, IPopupFactory popups, RaidService raids) : VisualViewModelBase
{
    private const long SecondsFresh = 6;
    private const int LongestPassword = 8;

    private readonly TaskCompletionSource<List<RaidClientViewModel>> first = new();

    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsEmpty))] private List<RaidClientViewModel>? rooms;
    [ObservableProperty] private RaidCategoryViewModel selectedRaid = null!;
    [ObservableProperty] private long endTime;

    /// <summary>Whether the player has wins left today, and so may join or open a room.</summary>
    [ObservableProperty] private bool mayRaid = true;

    /// <summary>The room whose password is being typed.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(AsksPassword))] private RaidClient? locked;

    private int build;
    private bool hasEnded;

    /// <summary>Completes with the first rooms.</summary>
    public Task<List<RaidClientViewModel>> RaidsTask => first.Task;
    public bool IsEmpty => Rooms is { Count: 0 };
    public bool AsksPassword => Locked is not null;

    public async Task<bool> InitializeAsync(List<RaidClient>? known, RaidCategoryViewModel raid, long end, long lastFetch)
    {
        (SelectedRaid, EndTime) = (raid, end);
        if (known is not { Count: > 0 } || raids.Now - lastFetch >= SecondsFresh)
            return await RefreshAsync();
        await ShowAsync(known);
        return true;
    }

    /// <returns>False when the list should close.</returns>
    public async Task<bool> RefreshAsync(ResponseHandling handling = NetworkService.BLOCK_AND_SHOW_ERROR)
    {
        if (await raids.AskAsync(new() { GetRaids = true }, handling) is not { } reply)
            return false;
        if (reply.RaidTiming < 0)
            return !await EndAsync();
        if (reply.Wins >= reply.MaxWinsAllowed)
            viewMessenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.RaidAttempts));
        EndTime = raids.Now + reply.RaidTiming;
        if (await OpenSeatAsync(reply))
            return true;
        if (reply.Raids?.GetValueOrDefault(SelectedRaid.RaidName) is { } current)
        {
            SelectedRaid = SelectedRaid with { RaidCategory = current };
            await ShowAsync(current.Raids ?? []);
        }
        return true;
    }

    /// <summary>Tells that the raid hour is over, but only while this list is on top.</summary>
    /// <returns>Whether the list should close.</returns>
    public async Task<bool> EndAsync()
    {
        if (hasEnded || !popups.IsCurrentPopup(this))
            return false;
        hasEnded = true;
        // The room that has just closed may have shown the message already.
        if (raids.Now - raids.EndRead > SecondsFresh)
            await popups.ShowWarningPopupOnTopForKeyAsync("RaidEnded", waitForClose: true);
        return true;
    }

    /// <summary>Refuses a password that isn't a number, because the room would then be open to all players.</summary>
    public async Task CreateRaidAsync(string power, string password)
    {
        if (!await AreNumbersAsync(power, password))
            return;
        var wishes = new RaidCreateValues { Name = SelectedRaid.RaidName, MinPower = ParsePower(power), Password = ParsePassword(password) };
        if (await raids.AskAsync(new() { Create = wishes }) is { RaidState: { } room })
            await OpenLobbyAsync(room, SelectedRaid);
        // After a lost answer, the room is open all the same.
        else if (await raids.AskAsync(new() { GetRaids = true }, ResponseHandling.None) is { } reply)
            await OpenSeatAsync(reply);
    }

    public async Task<bool> AreNumbersAsync(string power, string password)
    {
        if ((power.Length == 0 || ParsePower(power) is not null) && (password.Length == 0 || ParsePassword(password) is not null))
            return true;
        await popups.ShowWarningPopupOnTopForKeyAsync("RaidNumbers");
        return false;
    }

    public static long? ParsePower(string text) => long.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var power) ? power : null;

    public static int? ParsePassword(string text) =>
        text.Length <= LongestPassword && int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var password)
            && password > 0
            ? password : null;

    [RelayCommand]
    private async Task JoinRaid(RaidClientViewModel room)
    {
        if (room.HasPassword)
            Locked = room.RaidClient;
        else
            await JoinAsync(room.RaidClient, null);
    }

    /// <summary>Closes the password question without joining.</summary>
    public void ForgetLocked() => Locked = null;

    public async Task EnterPasswordAsync(string text)
    {
        if (Locked is not { } room || !await AreNumbersAsync("", text) || ParsePassword(text) is not { } password)
            return;
        Locked = null;
        await JoinAsync(room, password);
    }

    private async Task JoinAsync(RaidClient room, int? password)
    {
        if (await raids.AskAsync(new() { JoinName = room.RaidName, JoinID = room.RaidID, JoinPassword = password }) is { RaidState: { } joined })
            await OpenLobbyAsync(joined, SelectedRaid);
        else
            await RefreshAsync(ResponseHandling.None);
    }

    /// <returns>False when the player sits in no room.</returns>
    private async Task<bool> OpenSeatAsync(RaidResponse reply)
    {
        if (reply is not { RaidState: { } mine, Raids: { } open }
            || (await raids.DescribeAsync(open.Values.Where(x => x.RaidName == mine.RaidName))).FirstOrDefault() is not { } raid)
        {
            return false;
        }
        await OpenLobbyAsync(mine, raid);
        return true;
    }

    private Task OpenLobbyAsync(RaidClient room, RaidCategoryViewModel raid) => RaidLobbyView.OpenAsync(popups, this, room, raid, EndTime);

    /// <summary>Of two overlapping updates, the later one counts.</summary>
    private async Task ShowAsync(List<RaidClient> open)
    {
        MayRaid = raids.WinsLeft > 0;
        var mine = ++build;
        var ids = open.SelectMany(static x => x.UserMobs?.Keys ?? Enumerable.Empty<string>()).Distinct().ToList();
        var reply = ids.Count == 0 ? new() : await network.FetchPeopleAsync(ids);
        if (mine != build || reply is null)
            return;
        var users = (reply.Incidentals.Users ?? []).DistinctBy(static x => x.Uid).ToDictionary(static x => x.Uid!);
        Rooms = [.. open.Select(x =>
        {
            List<UserDataIncidental> members = [.. x.UserMobs!.Keys.Select(users.GetValueOrDefault).OfType<UserDataIncidental>()];
            return new RaidClientViewModel(x, members, [.. members.Select(member => reply.TotalPowers?.GetValueOrDefault(member.Uid!) ?? 0)], MayRaid);
        })];
        first.TrySetResult(Rooms);
    }
}
