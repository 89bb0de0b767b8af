using System.Collections;
using System.Text.Json;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The toast of a reminder.</summary>
public sealed class ReminderMessage(string title, string body) : NotificationMessage(body)
{
    public string Title { get; } = title;
}

/// <summary>
/// The planned reminders. They are kept in a file, but only a running game shows them: as a notification of the desktop while the window isn't looked at,
/// else as a toast.
/// </summary>
public sealed class ReminderSchedule : IDisposable
{
    private const string FileName = "reminders.json";
    private const float SecondsBetweenLooks = 1;

    /// <summary>Reminders that are overdue by more are dropped.</summary>
    private const long MostSecondsLate = 3600;

    private readonly IRoutineFactory routines;
    private readonly IDesktopNotifications desktop;
    private readonly IMessenger messenger;
    private readonly ILogger logger;
    private readonly Host host = Host.Current;
    private readonly Dictionary<int, Reminder> planned;
    private Routine? looking;

    public ReminderSchedule(IRoutineFactory routines, IDesktopNotifications desktop, IMessenger messenger, ILogger logger)
    {
        (this.routines, this.desktop, this.messenger, this.logger) = (routines, desktop, messenger, logger);
        planned = Read();
        looking = routines.StartRoutine(Look());
    }

    public IReadOnlyDictionary<int, Reminder> Planned => planned;

    private string File => host.Part<DataFolder>().PathOf(FileName);

    /// <summary>Replaces a reminder with the same id.</summary>
    public void Post(int id, Reminder reminder)
    {
        if (planned.GetValueOrDefault(id) == reminder)
            return;
        planned[id] = reminder;
        Write();
    }

    public void Cancel(int id)
    {
        if (planned.Remove(id))
            Write();
    }

    public void CancelAll(Func<Reminder, bool> which)
    {
        foreach (var id in planned.Where(x => which(x.Value)).Select(static x => x.Key).ToArray())
            planned.Remove(id);
        Write();
    }

    /// <summary>Shows a reminder at once.</summary>
    public async Task TellAsync(string title, string body)
    {
        if (host.Part<Display>().HasFocus || !await desktop.ShowAsync(title, body))
            messenger.Send(new ReminderMessage(title, body));
    }

    public void Dispose() => routines.StopAndNullRoutine(ref looking);

    private IEnumerator Look()
    {
        while (true)
        {
            yield return Pause.Seconds(SecondsBetweenLooks);
            var now = CommonUtils.UnixTimeSeconds();
            if (planned.Values.Any(x => x.At <= now))
                TellDue(now);
        }
    }

    private void TellDue(long now)
    {
        foreach (var (id, reminder) in planned.Where(x => x.Value.At <= now).OrderBy(static x => x.Value.At).ToArray())
        {
            if (reminder.IsDaily)
                planned[id] = reminder with { At = reminder.At + ((now - reminder.At) / Constants.SECONDS_IN_DAY + 1) * Constants.SECONDS_IN_DAY };
            else
                planned.Remove(id);
            var late = reminder.IsDaily ? (now - reminder.At) % Constants.SECONDS_IN_DAY : now - reminder.At;
            if (late <= MostSecondsLate)
                TellAsync(reminder.Title, reminder.Body).Forget();
        }
        Write();
    }

    private Dictionary<int, Reminder> Read()
    {
        if (!System.IO.File.Exists(File))
            return [];
        try
        {
            return CommonUtils.Deserialize<Dictionary<int, Reminder>>(System.IO.File.ReadAllText(File)) ?? [];
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            logger.LogWarning(nameof(ReminderSchedule), $"{File} can't be read, so reminders are planned anew: {e.Message}");
            return [];
        }
    }

    private void Write()
    {
        try
        {
            DataFolder.WriteSafely(File, System.Text.Encoding.UTF8.GetBytes(CommonUtils.Serialize(planned)));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.LogWarning(nameof(ReminderSchedule), $"{File} can't be written, so reminders end with the game: {e.Message}");
        }
    }
}

/// <param name="At">In Unix seconds.</param>
public sealed record Reminder(string Title, string Body, long At, bool IsDaily, NotificationType Type = NotificationType.None);
