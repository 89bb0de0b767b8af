using System.Diagnostics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Calls into the operating system.</summary>
public static class NativeFunctions
{
    /// <summary>Opens the system's notification settings. Only logs a warning on a system without such a page.</summary>
    public static void GoToSettings()
    {
        var (program, page) = OperatingSystem.IsWindows() ? ("explorer", "ms-settings:notifications")
            : OperatingSystem.IsMacOS() ? ("open", "x-apple.systempreferences:com.apple.preference.notifications")
            : ("gnome-control-center", "notifications");
        try
        {
            using var _ = Process.Start(new ProcessStartInfo(program, page) { UseShellExecute = false });
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException)
        {
            Log.Warning($"The notification settings can't be opened here: {e.Message}");
        }
    }

    /// <summary>Does nothing, because a desktop computer can't vibrate.</summary>
    public static void TriggerHapticFeedback() { }
}

/// <summary>Marks a text field that contains the name of a class derived from a base type. Only editors read it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ClassTypeAssemblyNameDropdown : Attribute
{
    public Type? BaseType { get; set; }
}
