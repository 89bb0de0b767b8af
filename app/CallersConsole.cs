using System.Runtime.InteropServices;

namespace Nightlore.App;

/// <summary>
/// On Windows, a program with windows has no console. This connects it to the one that it was started from, so that "check" and "server" can print.
/// </summary>
internal static partial class CallersConsole
{
    private const int Parent = -1;

    /// <summary>Call it before anything is printed. Output to a file or a pipe stays as it is.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows())
            AttachConsole(Parent);
    }

    [LibraryImport("kernel32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AttachConsole(int process);
}
