namespace Nightlore.Server;

/// <summary>Files that nobody else on the machine may read.</summary>
internal static class PrivateFile
{
    private const UnixFileMode ForOwner = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    /// <summary>An empty one, whatever was there before.</summary>
    public static FileStream Create(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = ForOwner;
        var file = new FileStream(path, options);
        Close(path);
        return file;
    }

    /// <summary>Older ones were open to everybody.</summary>
    public static void Close(string path)
    {
        if (!OperatingSystem.IsWindows() && File.Exists(path))
            File.SetUnixFileMode(path, ForOwner);
    }
}
