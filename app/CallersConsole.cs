using System.Runtime.InteropServices;

namespace Nightlore.App;

/// <summary>Windows gives a program with windows no console. What it prints shall be seen all the same where it was called from one.</summary>
internal static partial class CallersConsole
{
    private const int Parent = -1;

    /// <summary>Call it before anything is printed. Whoever has no console, or a file in its place, keeps what there is.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows())
            AttachConsole(Parent);
    }

    [LibraryImport("kernel32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AttachConsole(int process);
}
