using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NotificationSettingsViewModel(PlayerProfile player, SDKService device, INetworkService networkService) : VisualViewModelBase
{
    private static readonly (NotificationType Type, string Picture)[] kinds =
    [
        (NotificationType.CampusEarnings, "Capital"), (NotificationType.GuildChat, "LocationHouse"), (NotificationType.GuildNotice, "BTNStandNotice"),
        (NotificationType.GuildReward, "HouseMedal"),
        (NotificationType.DirectChat, "Mail"), (NotificationType.GroupChat, "Post"),
        (NotificationType.MessageLikes, "Likes"), (NotificationType.ChatGift, "PStones"),
        (NotificationType.GuildWar, "Keep3"), (NotificationType.Arena, "LocationArena"), (NotificationType.CatArrival, "TNGuildcatBiscuit"),
        (NotificationType.NewCatBountied, "TNGuildcat_hidden"),
        (NotificationType.NewFish, "TNGuildfishMinnow"), (NotificationType.RareFish, "TNGuildfishLanternfish"),
    ];

    private readonly UnsentWork unsent = Host.Current.Part<UnsentWork>();
    private Task sending = Task.CompletedTask;

    /// <summary>The switch for all reminders. Off, the kinds make no difference.</summary>
    [ObservableProperty] private bool areOn = device.NotificationsOn;

    public ListModel<NotificationKind> Kinds { get; } =
        new([.. kinds.Select(x => new NotificationKind(x.Type, x.Picture, !player.IsNotificationBlocked(x.Type)))]);

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        // The player may close the window without leaving this page.
        foreach (var kind in Kinds)
            kind.PropertyChanged += (_, _) => unsent.SendLater(this, () => Send(ResponseHandling.None));
    }

    public void SetOn(bool isOn)
    {
        AreOn = isOn;
        device.SetNotificationsAsync(isOn).Forget();
    }

    /// <summary>Sends the chosen kinds to the server, and cancels what is planned of all others.</summary>
    public void UpdateSettings()
    {
        unsent.Forget(this);
        foreach (var kind in Kinds.Where(static x => !x.IsOn))
            device.CancelRemindersOf(kind.Type);
        Send(NetworkService.BLOCK_AND_SHOW_ERROR);
    }

    private void Send(ResponseHandling handling)
    {
        sending = SendAfterAsync(sending, handling);
        unsent.Watch(sending);
    }

    /// <summary>One after the other, since a repeated request could bring back an earlier choice.</summary>
    private async Task SendAfterAsync(Task earlier, ResponseHandling handling)
    {
        await Task.WhenAny(earlier);
        var blocks = Kinds.ToDictionary(static x => x.Type, static x => !x.IsOn);
        await networkService.Do(new UserSettingsRequest { PushSettings = blocks }).ResponseHandling(handling).FetchAsync<UserSettingsResponse>();
    }
}
