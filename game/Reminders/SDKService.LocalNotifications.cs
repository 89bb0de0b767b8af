using Duskmere;

namespace Nightlore;

/// <summary>Plans reminders: those of the content file, and those that features ask for.</summary>
public sealed partial class SDKService
{
    public const int LOCAL_PUSH_CAMPUS_REWARD_FULL_ID = 1000;

    private const string LocalNotificationsFile = "LocalNotifications.json";

    private Dictionary<string, LocalNotificationInfo> localNotificationInfo = [];

    public void SendDefaultLocalNotifications()
    {
        foreach (var info in localNotificationInfo.Values)
            SendLocalNotification(info);
    }

    public void SendLocalNotification(LocalNotificationInfo info) =>
        ScheduleLocalNotification(info.FireTimeAfter(CommonUtils.UnixTimeSeconds(), Clock.Current.LocalTimeZone, shardService.TimeOffsetForShard(player.Shard)),
            info, NotificationType.None);

    /// <param name="fireTime">In Unix seconds.</param>
    public void SendLocalNotification(long fireTime, string titleKey, string bodyKey, bool repeating, int id, NotificationType type) =>
        ScheduleLocalNotification(fireTime, new() { Id = id, Title = titleKey, Body = bodyKey, Repeating = repeating }, type);

    public void RemoveScheduledNotification(int id) => schedule.Cancel(id);

    /// <summary>Plans a reminder for a day after the last visit, when the campus can't earn more.</summary>
    public void RemindOfCampus() => SendLocalNotification(
        CommonUtils.UnixTimeSeconds() + Constants.SECONDS_IN_DAY, "CampusEarningsFullTitle", "CampusEarningsFullMessage", repeating: false,
        LOCAL_PUSH_CAMPUS_REWARD_FULL_ID, NotificationType.CampusEarnings);

    public void CancelRemindersOf(NotificationType type) => schedule.CancelAll(x => x.Type == type);

    private void ScheduleLocalNotification(long fireTime, LocalNotificationInfo info, NotificationType type)
    {
        if (!NotificationsOn)
            return;
        if (info.Hide || player.Rank < info.Rank || player.IsNotificationBlocked(type))
        {
            schedule.Cancel(info.Id);
            return;
        }
        logger.Log($"Adding pending notification ID: {info.Id}, FireTime (Local): {DateTimeOffset.FromUnixTimeSeconds(fireTime).ToLocalTime()}");
        schedule.Post(info.Id,
            new(localization.GetLocalizedString(info.Title) ?? "", localization.GetLocalizedString(info.Body) ?? "", fireTime, info.Repeating, type));
    }

    /// <summary>Without the file there are no reminders; the game starts all the same.</summary>
    private async Task ReadLocalNotificationsAsync() =>
        localNotificationInfo = await jsonInvalidationService.GetValidatedJson<Dictionary<string, LocalNotificationInfo>>(LocalNotificationsFile) ?? [];
}
