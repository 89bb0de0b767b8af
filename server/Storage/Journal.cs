using Microsoft.Data.Sqlite;
using Microsoft.Win32.SafeHandles;

namespace Nightlore.Server;

/// <summary>SQLite's write-ahead log. Commits are flushed to the disk here, and from time to time a checkpoint copies them into the world's file.</summary>
/// <param name="connect">Opens another connection to the world's file.</param>
internal sealed class Journal(string path, Func<SqliteConnection> connect) : IDisposable
{
    /// <summary>Small checkpoints: every commit meanwhile shares the disk with them, and after 40,000 changes each would wait for 150 ms.</summary>
    private const int ChangesBeforeCheckpoint = 5_000;

    private readonly SafeFileHandle? file = File.Exists(path) ? File.OpenHandle(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete) : null;
    private int changes;
    private volatile bool isNearlyDone;
    private Task checkpoint = Task.CompletedTask;

    /// <summary>Some file systems allow no journal of this kind. Then SQLite itself flushes each commit.</summary>
    public bool Exists => file is not null;

    /// <summary>Until all commits are on the disk.</summary>
    public void Flush()
    {
        if (file is not null)
            RandomAccess.FlushToDisk(file);
    }

    public void Count(int written) => changes += written;

    /// <summary>
    /// Called after each commit. Most of a checkpoint runs beside other commits. <paramref name="finish"/> copies what has come meanwhile with the next one,
    /// and the journal begins anew. If somebody still reads from it then, that is left to the next checkpoint.
    /// </summary>
    public void CheckpointIfDue(Action finish)
    {
        if (changes < ChangesBeforeCheckpoint || !checkpoint.IsCompleted)
            return;
        if (isNearlyDone)
        {
            (isNearlyDone, changes) = (false, 0);
            TryCheckpoint(finish);
            return;
        }
        checkpoint = Task.Run(() =>
        {
            TryCheckpoint(() =>
            {
                using var connection = connect();
                using var command = connection.CreateCommand();
                command.CommandText = "PRAGMA wal_checkpoint(PASSIVE)";
                // Each time, less is left of what came meanwhile. All commits wait for the rest.
                for (var rounds = 0; rounds < 3; rounds++)
                    command.ExecuteNonQuery();
            });
            isNearlyDone = true;
        });
    }

    public void Dispose()
    {
        checkpoint.Wait();
        file?.Dispose();
    }

    public static void TryCheckpoint(Action work)
    {
        try
        {
            work();
        }
        catch (SqliteException)
        {
            // The disk is probably full. Everything is safe in the journal, and players are told with their next change.
        }
    }
}
