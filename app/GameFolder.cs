using System.Data.Common;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.App;

/// <summary>Locks the player's files, and starts the game's own world in them unless the game joins another one.</summary>
internal sealed class GameFolder : IDisposable
{
    /// <summary>The free bytes that SQLite needs to open a world. With less, its errors vary, so they don't show that the disk is full.</summary>
    private const long LeastRoom = 1_000_000;

    private readonly string path;
    private readonly bool hasWorld;
    private FolderLock? folderLock;
    private OwnWorld? world;
    private Exception? failure;

    /// <summary>Begins to open the world, and doesn't wait for it.</summary>
    public GameFolder(string path, bool hasWorld, bool repairs)
    {
        (this.path, this.hasWorld) = (path, hasWorld);
        Open(repairs);
    }

    public string Address => world!.Address;

    private bool HasNoRoom => new DriveInfo(path).AvailableFreeSpace < LeastRoom;

    private string WorldPath => Path.Combine(path, "world");

    /// <summary>Opens the world as the player has chosen after an error: with the copy, as a new world beside the damaged one, or simply again.</summary>
    public void Mend()
    {
        Dispose();
        if (failure is DamagedWorldException { CopyOf: null })
            Directory.Move(WorldPath, $"{WorldPath}.damaged-{Guid.NewGuid():N}"[..^24]);
        // Damage that is found only now is asked about, too.
        Open(repairs: failure is DamagedWorldException);
    }

    private void Open(bool repairs)
    {
        failure = null;
        try
        {
            folderLock = new(path);
            ReadAll();
            world = hasWorld ? new OwnWorld(path, repairs: repairs) : null;
        }
        catch (Exception e) when (IsKnown(e))
        {
            failure = e;
        }
    }

    /// <summary>Waits until the world is open, or returns the error.</summary>
    public (StartTrouble Trouble, string Reason)? FindTrouble()
    {
        try
        {
            if (failure is null)
                _ = world?.Address;
        }
        catch (Exception e) when (IsKnown(e))
        {
            failure = e;
        }
        return failure switch
        {
            null => null,
            DamagedWorldException { CopyOf: { } day } => (new("StartFromCopy", Argument: day), failure.Message),
            DamagedWorldException => (new("StartWithoutCopy", Argument: WorldPath), failure.Message),
            NewerWorldException => (new("StartNewerWorld", CanBeMended: false), failure.Message),
            FolderInUseException => (new("StartInUse"), failure.Message),
            _ when DataFolder.IsFull(failure) || failure is DbException && HasNoRoom =>
                (new("DiskFullError"), $"The world in {path} can't be opened: the disk is full."),
            _ => (new("StartUnusable", Argument: path),
                $"Nightlore can't keep its files in {path}: {failure.Message.TrimEnd('.')}. Mend that, or choose another folder with --data FOLDER."),
        };
    }

    public void Dispose()
    {
        world?.Dispose();
        folderLock?.Dispose();
        (world, folderLock) = (null, null);
    }

    /// <summary>Opens every file once, so that missing permission is reported: the game would treat an unreadable save as lost.</summary>
    private void ReadAll()
    {
        foreach (var file in Directory.EnumerateFiles(path).Where(static x => Path.GetFileName(x) != FolderLock.Name))
            File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete).Dispose();
    }

    private static bool IsKnown(Exception e) => e is IOException or UnauthorizedAccessException or DbException;
}
