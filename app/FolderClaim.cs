namespace Nightlore.App;

/// <summary>Keeps a data folder for one game: two would write over each other's files.</summary>
internal sealed class FolderClaim : IDisposable
{
    private const int SharingViolation = unchecked((int)0x80070020);

    private readonly FileStream claim;

    /// <exception cref="UnusableFolderException">Says what to do.</exception>
    public FolderClaim(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            claim = new(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException e) when (e.HResult == SharingViolation || !OperatingSystem.IsWindows() && e.HResult == WouldBlock)
        {
            throw new UnusableFolderException($"Another Nightlore is open with the files in {folder}. Close it first, or give this one a folder of its own: --data FOLDER.");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new UnusableFolderException($"Nightlore can't keep its files in {folder}: {e.Message.TrimEnd('.')}. Choose another folder with --data FOLDER.");
        }
    }

    /// <summary>EWOULDBLOCK, which each system numbers in its own way.</summary>
    private static int WouldBlock => OperatingSystem.IsMacOS() ? 35 : 11;

    public void Dispose() => claim.Dispose();
}

/// <summary>The player's files can't be read or written.</summary>
internal sealed class UnusableFolderException(string message) : Exception(message);
