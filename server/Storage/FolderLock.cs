namespace Nightlore.Server;

/// <summary>Locks a folder for one program, so that no second one writes the same files. The lock ends with the program, even after a crash.</summary>
public sealed class FolderLock : IDisposable
{
    public const string Name = "in-use";

    private const int SharingViolation = unchecked((int)0x80070020);

    private readonly FileStream file;

    /// <exception cref="FolderInUseException">Another program has locked it.</exception>
    public FolderLock(string folder)
    {
        Directory.CreateDirectory(folder);
        var path = Path.Combine(folder, Name);
        // Other users of the machine must not be able to open the file, because that would lock the folder.
        PrivateFile.RestrictAccess(path);
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.ReadWrite, Share = FileShare.None };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            file = new(path, options);
        }
        catch (IOException e) when (e.HResult == SharingViolation || !OperatingSystem.IsWindows() && e.HResult == WouldBlock)
        {
            throw new FolderInUseException(folder);
        }
    }

    /// <summary>EWOULDBLOCK, which has a different number on each system.</summary>
    private static int WouldBlock => OperatingSystem.IsMacOS() ? 35 : 11;

    public void Dispose() => file.Dispose();
}

public sealed class FolderInUseException(string folder)
    : IOException($"Another Nightlore is open with the files in {folder}. Close it first, or give this one a folder of its own: --data FOLDER.");
