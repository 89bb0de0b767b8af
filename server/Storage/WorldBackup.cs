using Microsoft.Data.Sqlite;

namespace Nightlore.Server;

/// <summary>The copies that lie beside a world's files: of the last three days on which somebody played, and of the key.</summary>
internal static class WorldBackup
{
    private const int DaysKept = 3;

    private static readonly TimeSpan day = TimeSpan.FromDays(1);

    /// <summary>The newest one.</summary>
    public static string PathFor(string file) => PathFor(file, 1);

    /// <summary>One from the future was made by a clock that was ahead.</summary>
    public static bool IsDue(string file) => (DateTime.UtcNow - File.GetLastWriteTimeUtc(PathFor(file))).Duration() >= day;

    public static bool HasAny(string file) => CopiesOf(file).Any();

    /// <summary>From the newest to the oldest.</summary>
    public static IEnumerable<string> CopiesOf(string file) => Enumerable.Range(1, DaysKept).Select(x => PathFor(file, x)).Where(File.Exists);

    /// <summary>A new copy, which is whole and on the disk, takes its place before the older ones.</summary>
    /// <param name="copy">Of which world the former copy is shows in its accounts, which no world ever loses: one that lacks some doesn't push it out.</param>
    /// <returns>Where the former copies are kept for good, if this is another world.</returns>
    public static string? Take(string copy, string file)
    {
        string? kept = null;
        if (CopiesOf(file).FirstOrDefault() is { } former && LacksAccounts(copy, former))
            File.Move(former, kept = FreeName(file + ".former"));
        for (var number = DaysKept; number > 1; number--)
        {
            if (File.Exists(PathFor(file, number - 1)))
                File.Move(PathFor(file, number - 1), PathFor(file, number), overwrite: true);
        }
        File.Move(copy, PathFor(file));
        return kept;
    }

    /// <summary>It never changes, so one copy is enough.</summary>
    public static void TakeKey(string key)
    {
        var copy = PathFor(key);
        if (File.Exists(copy))
        {
            if (File.ReadAllBytes(copy).AsSpan().SequenceEqual(File.ReadAllBytes(key)))
                return;
            // That of another world, whose copies are kept as well.
            File.Move(copy, FreeName(key + ".former"));
        }
        using (var file = PrivateFile.Create(copy + ".new"))
        {
            file.Write(File.ReadAllBytes(key));
            file.Flush(flushToDisk: true);
        }
        File.Move(copy + ".new", copy);
    }

    /// <summary>A copy takes the damaged file's place, which is kept under the first free name.</summary>
    public static void PutBack(string copy, string file)
    {
        var damaged = FreeName(file + ".damaged");
        PrivateFile.Create(file + ".new").Dispose();
        try
        {
            File.Copy(copy, file + ".new", overwrite: true);
        }
        catch
        {
            // Half of it would only take room.
            File.Delete(file + ".new");
            throw;
        }
        // The journal goes first: without its file it would be taken for that of the copy.
        foreach (var part in new[] { "-wal", "-shm", "" }.Where(x => File.Exists(file + x)))
            File.Move(file + part, damaged + part);
        File.Move(file + ".new", file);
    }

    private static string PathFor(string file, int number) => number == 1 ? file + ".backup" : $"{file}.backup{number}";

    private static string FreeName(string path)
    {
        var number = 1;
        while (File.Exists($"{path}{number}"))
            number++;
        return $"{path}{number}";
    }

    private static bool LacksAccounts(string copy, string former)
    {
        using var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = copy, Mode = SqliteOpenMode.ReadOnly, Pooling = false }.ToString());
        connection.Open();
        try
        {
            using var command = connection.CreateCommand();
            command.CommandText = $"""
                ATTACH $former AS former;
                SELECT EXISTS (SELECT 1 FROM former.things AS x WHERE kind = '{nameof(Account)}' AND NOT EXISTS (SELECT 1 FROM main.things WHERE owner = x.owner AND kind = x.kind AND key = x.key));
                """;
            command.Parameters.AddWithValue("$former", former);
            return command.ExecuteScalar() is 1L;
        }
        catch (SqliteException e) when (WorldFile.IsDamage(e))
        {
            // Nobody misses a copy that can't be read.
            return false;
        }
    }
}
