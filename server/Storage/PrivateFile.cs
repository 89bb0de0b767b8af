namespace Nightlore.Server;

/// <summary>Creates files that other users of the machine can't read.</summary>
internal static class PrivateFile
{
    private const UnixFileMode ForOwner = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    /// <summary>Creates an empty file, or replaces a former one.</summary>
    public static FileStream Create(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = ForOwner;
        var file = new FileStream(path, options);
        RestrictAccess(path);
        return file;
    }

    /// <summary>Writes a whole file or nothing, also if the power goes off.</summary>
    public static void Write(string path, byte[] bytes)
    {
        using (var file = Create(path + ".new"))
        {
            file.Write(bytes);
            file.Flush();
            Disk.Flush(file.SafeFileHandle);
        }
        File.Move(path + ".new", path);
    }

    /// <summary>Corrects the permissions of a file from an older version.</summary>
    public static void RestrictAccess(string path)
    {
        if (!OperatingSystem.IsWindows() && File.Exists(path))
            File.SetUnixFileMode(path, ForOwner);
    }
}
