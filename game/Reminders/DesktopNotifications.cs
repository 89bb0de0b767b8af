using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Notifications of the desktop, seen while the game isn't.</summary>
public interface IDesktopNotifications
{
    /// <summary>False where the desktop has no such service; the game then shows a toast.</summary>
    Task<bool> ShowAsync(string title, string body);
}

/// <summary>Uses the notification service of Linux desktops. On other systems the game shows its reminders itself.</summary>
public sealed class DesktopNotifications(ILogger logger) : IDesktopNotifications
{
    private const int ShownMilliseconds = 8000;

    public async Task<bool> ShowAsync(string title, string body)
    {
        if (!OperatingSystem.IsLinux() || string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DBUS_SESSION_BUS_ADDRESS")))
            return false;
        // Desktops read a body's markup, but not a title's. notify-send also reads signs such as \074 in it.
        body = TextMarkup.Escape(body);
        return await RunAsync("notify-send", "--app-name=Nightlore", $"--expire-time={ShownMilliseconds}", "--",
            title, body.Replace("\\", "\\\\", StringComparison.Ordinal))
            || await RunAsync(
                "gdbus", "call", "--session", "--dest", "org.freedesktop.Notifications", "--object-path", "/org/freedesktop/Notifications",
                "--method", "org.freedesktop.Notifications.Notify", "--", Quoted("Nightlore"), "uint32 0", Quoted(""), Quoted(title), Quoted(body),
                "@as []", "@a{sv} {}", ShownMilliseconds.ToString(CultureInfo.InvariantCulture));
    }

    private static string Quoted(string text) => $"'{text.Replace("\\", "\\\\", StringComparison.Ordinal).Replace("'", "\\'", StringComparison.Ordinal)}'";

    private async Task<bool> RunAsync(string program, params string[] arguments)
    {
        try
        {
            using var process = Process.Start(new ProcessStartInfo(program, arguments)
            {
                UseShellExecute = false,
                RedirectStandardOutput = true, RedirectStandardError = true
            });
            if (process is null)
                return false;
            await process.WaitForExitAsync();
            return process.ExitCode == 0;
        }
        catch (Win32Exception e)
        {
            logger.Log($"{program} can't tell the desktop anything: {e.Message}");
            return false;
        }
    }
}
