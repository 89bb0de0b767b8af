using System.Data.Common;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.App;

/// <summary>The player's files, which no other game may use meanwhile, and the game's own world in them unless it plays in another one.</summary>
internal sealed class GameFolder : IDisposable
{
    /// <summary>With less, SQLite can't open a world, and has several words for that.</summary>
    private const long LeastRoom = 1_000_000;

    private readonly string path;
    private readonly bool hasWorld;
    private FolderClaim? claim;
    private OwnWorld? world;
    private Exception? failure;

    /// <summary>The world opens meanwhile.</summary>
    public GameFolder(string path, bool hasWorld, bool repairs)
    {
        (this.path, this.hasWorld) = (path, hasWorld);
        Open(repairs);
    }

    public string Address => world!.Address;

    private bool HasNoRoom => new DriveInfo(path).AvailableFreeSpace < LeastRoom;

    private string WorldPath => Path.Combine(path, "world");

    /// <summary>Does what the player was offered: goes on from the copy, begins another world beside the damaged one, or only tries again.</summary>
    public void Mend()
    {
        Dispose();
        if (failure is DamagedWorldException { CopyOf: null })
            Directory.Move(WorldPath, $"{WorldPath}.damaged-{Guid.NewGuid():N}"[..^24]);
        Open(repairs: true);
    }

    private void Open(bool repairs)
    {
        failure = null;
        try
        {
            claim = new(path);
            ReadAll();
            world = hasWorld ? new OwnWorld(path, repairs: repairs) : null;
        }
        catch (Exception e) when (IsKnown(e))
        {
            failure = e;
        }
    }

    /// <summary>Waits until the world is open, and tells why it can't be.</summary>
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
            _ when DataFolder.IsFull(failure) || failure is DbException && HasNoRoom => (new("DiskFullError"), $"The world in {path} can't be opened: the disk is full."),
            _ => (new("StartUnusable", Argument: path), $"Nightlore can't keep its files in {path}: {failure.Message.TrimEnd('.')}. Mend that, or choose another folder with --data FOLDER."),
        };
    }

    public void Dispose()
    {
        world?.Dispose();
        claim?.Dispose();
        (world, claim) = (null, null);
    }

    /// <summary>A save that may not be read would look like one that is lost.</summary>
    private void ReadAll()
    {
        foreach (var file in Directory.EnumerateFiles(path).Where(static x => Path.GetFileName(x) != FolderClaim.Name))
            File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete).Dispose();
    }

    private static bool IsKnown(Exception e) => e is IOException or UnauthorizedAccessException or DbException;
}
