namespace Nightlore.Server;

/// <summary>Keeps a folder for one program: two would write over each other's files. It ends with the program, however that ends.</summary>
public sealed class FolderClaim : IDisposable
{
    public const string Name = "in-use";

    private const int SharingViolation = unchecked((int)0x80070020);

    private readonly FileStream claim;

    /// <exception cref="FolderInUseException">Somebody else has it.</exception>
    public FolderClaim(string folder)
    {
        Directory.CreateDirectory(folder);
        var path = Path.Combine(folder, Name);
        // Whoever can open the file can also claim it: no other user of the machine may.
        PrivateFile.Close(path);
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.ReadWrite, Share = FileShare.None };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            claim = new(path, options);
        }
        catch (IOException e) when (e.HResult == SharingViolation || !OperatingSystem.IsWindows() && e.HResult == WouldBlock)
        {
            throw new FolderInUseException(folder);
        }
    }

    /// <summary>EWOULDBLOCK, which each system numbers in its own way.</summary>
    private static int WouldBlock => OperatingSystem.IsMacOS() ? 35 : 11;

    public void Dispose() => claim.Dispose();
}

public sealed class FolderInUseException(string folder)
    : IOException($"Another Nightlore is open with the files in {folder}. Close it first, or give this one a folder of its own: --data FOLDER.");
