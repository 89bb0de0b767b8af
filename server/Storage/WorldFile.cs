using System.Globalization;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Nightlore.Server;

/// <summary>What the world remembers: one SQLite file of JSON records, found by owner, kind and key.</summary>
internal sealed class WorldFile : IDisposable
{
    /// <summary>Long enough for every try of a call, short enough for a small file.</summary>
    private const long SecondsToRemember = 3600;

    private readonly SqliteConnection connection;
    private readonly SemaphoreSlim turn = new(1, 1);
    private readonly List<SqliteCommand> commands = [];
    private long nextJob;
    private readonly SqliteCommand find, list, listKeys, store, delete, recall, remember, forget, readOrder, raiseOrder, begin, commit, rollback;
    private readonly SqliteCommand enter, leave, leaveAll, valueOf, top, above, below, countAbove, membersWith;

    /// <param name="maxBytes">For tests of a full disk.</param>
    public WorldFile(string path, long maxBytes = 0)
    {
        connection = new(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        connection.Open();
        // FULL waits for the disk at every commit: what was acknowledged survives a power cut, too.
        Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;");
        Run("""
            CREATE TABLE IF NOT EXISTS things (owner TEXT, kind TEXT, key TEXT, json TEXT NOT NULL, PRIMARY KEY (owner, kind, key)) WITHOUT ROWID;
            CREATE TABLE IF NOT EXISTS calls (caller TEXT, call TEXT, answer BLOB NOT NULL, at INTEGER NOT NULL, PRIMARY KEY (caller, call)) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS calls_by_age ON calls (at);
            CREATE TABLE IF NOT EXISTS lists (list TEXT, member TEXT, value, note TEXT, PRIMARY KEY (list, member)) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS lists_by_value ON lists (list, value, member);
            CREATE INDEX IF NOT EXISTS lists_by_member ON lists (member);
            CREATE TABLE IF NOT EXISTS commits (count INTEGER NOT NULL);
            INSERT INTO commits SELECT 1 WHERE NOT EXISTS (SELECT * FROM commits);
            """);
        if (maxBytes > 0)
            Run($"PRAGMA max_page_count = {(maxBytes / 4096).ToString(CultureInfo.InvariantCulture)};");

        find = Prepare("SELECT json FROM things WHERE owner = $owner AND kind = $kind AND key = $key", "$owner", "$kind", "$key");
        list = Prepare("SELECT key, json FROM things WHERE owner = $owner AND kind = $kind", "$owner", "$kind");
        listKeys = Prepare("SELECT kind, key FROM things WHERE owner = $owner", "$owner");
        store = Prepare("INSERT OR REPLACE INTO things VALUES ($owner, $kind, $key, $json)", "$owner", "$kind", "$key", "$json");
        delete = Prepare("DELETE FROM things WHERE owner = $owner AND kind = $kind AND key = $key", "$owner", "$kind", "$key");
        recall = Prepare("SELECT answer FROM calls WHERE caller = $caller AND call = $call", "$caller", "$call");
        remember = Prepare("INSERT OR REPLACE INTO calls VALUES ($caller, $call, $answer, $at)", "$caller", "$call", "$answer", "$at");
        // Taken before the first look: a second game on the same world can't change what a handler has just read.
        begin = Prepare("BEGIN IMMEDIATE");
        commit = Prepare("COMMIT");
        rollback = Prepare("ROLLBACK");
        readOrder = Prepare("SELECT count FROM commits");
        raiseOrder = Prepare("UPDATE commits SET count = count + 1");
        forget = Prepare("DELETE FROM calls WHERE at < $at", "$at");

        enter = Prepare("INSERT OR REPLACE INTO lists VALUES ($list, $member, $value, $note)", "$list", "$member", "$value", "$note");
        leave = Prepare("DELETE FROM lists WHERE list = $list AND member = $member", "$list", "$member");
        leaveAll = Prepare("DELETE FROM lists WHERE member = $member", "$member");
        valueOf = Prepare("SELECT value FROM lists WHERE list = $list AND member = $member", "$list", "$member");
        top = Prepare("SELECT member, value, note FROM lists WHERE list = $list ORDER BY value DESC, member LIMIT $count", "$list", "$count");
        above = Prepare("SELECT member, value, note FROM lists WHERE list = $list AND value >= $value ORDER BY value, member LIMIT $count", "$list", "$value", "$count");
        below = Prepare("SELECT member, value, note FROM lists WHERE list = $list AND value < $value ORDER BY value DESC, member LIMIT $count", "$list", "$value", "$count");
        countAbove = Prepare("SELECT COUNT(*) FROM lists WHERE list = $list AND (value > $value OR value = $value AND member < $member)", "$list", "$value", "$member");
        membersWith = Prepare("SELECT member FROM lists WHERE list = $list AND value = $value", "$list", "$value");
    }

    /// <summary>Waits for its turn: there is one transaction at a time.</summary>
    public async Task<World> OpenAsync(CancellationToken cancel = default)
    {
        await turn.WaitAsync(cancel);
        try
        {
            begin.ExecuteNonQuery();
            return new(this);
        }
        catch
        {
            turn.Release();
            throw;
        }
    }

    public void Dispose()
    {
        turn.Wait();
        commands.ForEach(x => x.Dispose());
        connection.Dispose();
    }

    /// <summary>No job is due before, in Unix seconds. It may be too early, never too late.</summary>
    internal long NextJob
    {
        get => Volatile.Read(ref nextJob);
        set => Volatile.Write(ref nextJob, value);
    }

    /// <summary>Wakes whoever runs the jobs.</summary>
    internal SemaphoreSlim JobPlanned { get; } = new(0);

    internal void LookForJobs()
    {
        NextJob = 0;
        JobPlanned.Release();
    }

    internal void StartAgain()
    {
        RollBack();
        begin.ExecuteNonQuery();
    }

    /// <summary>What isn't written by now never was.</summary>
    internal void Close()
    {
        try
        {
            RollBack();
        }
        finally
        {
            turn.Release();
        }
    }

    internal string? Find(string owner, string kind, string key) => With(find, owner, kind, key).ExecuteScalar() as string;

    internal List<(string Key, string Json)> List(string owner, string kind) => ReadPairs(With(list, owner, kind));

    internal List<(string Kind, string Key)> ListKeys(string owner) => ReadPairs(With(listKeys, owner));

    /// <summary>Higher after every change.</summary>
    internal long ReadOrder() => (long)readOrder.ExecuteScalar()!;

    internal byte[]? Recall(string caller, string call) => With(recall, caller, call).ExecuteScalar() as byte[];

    /// <summary>All or nothing, and on the disk when it returns.</summary>
    internal void Write(IEnumerable<(string Owner, string Kind, string Key, string? Json)> changes, RememberedCall? call)
    {
        foreach (var (owner, kind, key, json) in changes)
            (json is null ? With(delete, owner, kind, key) : With(store, owner, kind, key, json)).ExecuteNonQuery();
        if (call is not null)
        {
            With(remember, call.Caller, call.Id, call.Answer, call.At).ExecuteNonQuery();
            With(forget, call.At - SecondsToRemember).ExecuteNonQuery();
        }
        raiseOrder.ExecuteNonQuery();
        commit.ExecuteNonQuery();
    }

    internal void Enter(string list, string member, object value, string? note) => With(enter, list, member, value, note ?? (object)DBNull.Value).ExecuteNonQuery();

    internal void Leave(string list, string member) => With(leave, list, member).ExecuteNonQuery();

    internal void LeaveAll(string member) => With(leaveAll, member).ExecuteNonQuery();

    internal long? ValueOf(string list, string member) => With(valueOf, list, member).ExecuteScalar() as long?;

    internal List<Place> Top(string list, int count) => ReadPlaces(With(top, list, count));

    internal List<Place> Above(string list, long value, int count) => ReadPlaces(With(above, list, value, count));

    internal List<Place> Below(string list, long value, int count) => ReadPlaces(With(below, list, value, count));

    internal int CountAbove(string list, long value, string member) => Convert.ToInt32(With(countAbove, list, value, member).ExecuteScalar(), CultureInfo.InvariantCulture);

    internal List<string> MembersWith(string list, string value)
    {
        var all = new List<string>();
        using var reader = With(membersWith, list, value).ExecuteReader();
        while (reader.Read())
            all.Add(reader.GetString(0));
        return all;
    }

    private void RollBack()
    {
        // A failed write may have ended the transaction by itself.
        if (raw.sqlite3_get_autocommit(connection.Handle) == 0)
            rollback.ExecuteNonQuery();
    }

    private static List<Place> ReadPlaces(SqliteCommand command)
    {
        var all = new List<Place>();
        using var reader = command.ExecuteReader();
        while (reader.Read())
            all.Add(new(reader.GetString(0), reader.GetInt64(1), reader.IsDBNull(2) ? null : reader.GetString(2)));
        return all;
    }

    private static List<(string, string)> ReadPairs(SqliteCommand command)
    {
        var all = new List<(string, string)>();
        using var reader = command.ExecuteReader();
        while (reader.Read())
            all.Add((reader.GetString(0), reader.GetString(1)));
        return all;
    }

    private static SqliteCommand With(SqliteCommand command, params ReadOnlySpan<object> values)
    {
        for (var i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i];
        return command;
    }

    private SqliteCommand Prepare(string sql, params ReadOnlySpan<string> parameters)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        foreach (var name in parameters)
            command.Parameters.Add(new SqliteParameter { ParameterName = name });
        commands.Add(command);
        return command;
    }

    private void Run(string sql)
    {
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }
}

/// <summary>An answer that a repetition of the same call gets again.</summary>
internal sealed record RememberedCall(string Caller, string Id, byte[] Answer, long At);
