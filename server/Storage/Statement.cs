using System.Text;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Nightlore.Server;

/// <summary>A prepared statement that calls SQLite directly, because thousands run in a second.</summary>
internal sealed class Statement : IDisposable
{
    /// <summary>Longest text that is converted to UTF-8 on the stack.</summary>
    private const int ShortText = 256;

    private readonly sqlite3 connection;
    private readonly sqlite3_stmt handle;

    public Statement(sqlite3 connection, string sql)
    {
        this.connection = connection;
        Check(raw.sqlite3_prepare_v2(connection, sql, out handle));
    }

    /// <summary>Resets the statement and binds these values: texts, UTF-8 texts, whole numbers, bytes or null.</summary>
    public Statement Bind(params ReadOnlySpan<object?> values)
    {
        raw.sqlite3_reset(handle);
        for (var i = 0; i < values.Length; i++)
        {
            Check(values[i] switch
            {
                string text => Bind(i + 1, text),
                Utf8 text => raw.sqlite3_bind_text(handle, i + 1, text.Bytes),
                byte[] bytes => raw.sqlite3_bind_blob(handle, i + 1, bytes),
                long number => raw.sqlite3_bind_int64(handle, i + 1, number),
                int number => raw.sqlite3_bind_int64(handle, i + 1, number),
                null => raw.sqlite3_bind_null(handle, i + 1),
                var other => throw new ArgumentException($"{other.GetType().Name} can't be stored."),
            });
        }
        return this;
    }

    public void Execute()
    {
        while (Step())
        {
        }
    }

    /// <summary>Whether there is another row.</summary>
    public bool Step()
    {
        var result = raw.sqlite3_step(handle);
        if (result == raw.SQLITE_ROW)
            return true;
        // An open statement would keep the transaction from ending.
        var reset = raw.sqlite3_reset(handle);
        if (result != raw.SQLITE_DONE)
            Check(reset == raw.SQLITE_OK ? result : reset);
        return false;
    }

    /// <summary>Call it if not all rows are read: an open statement keeps the transaction from ending.</summary>
    public void Reset() => raw.sqlite3_reset(handle);

    /// <summary>The first row, or null.</summary>
    public T? First<T>(Func<Statement, T> read)
    {
        if (!Step())
            return default;
        var row = read(this);
        raw.sqlite3_reset(handle);
        return row;
    }

    public List<T> All<T>(Func<Statement, T> read)
    {
        var all = new List<T>();
        while (Step())
            all.Add(read(this));
        return all;
    }

    public string Text(int column) => raw.sqlite3_column_text(handle, column).utf8_to_string();

    public long Number(int column) => raw.sqlite3_column_int64(handle, column);

    public byte[] Bytes(int column) => raw.sqlite3_column_blob(handle, column).ToArray();

    public bool IsNumber(int column) => raw.sqlite3_column_type(handle, column) == raw.SQLITE_INTEGER;

    public bool IsNull(int column) => raw.sqlite3_column_type(handle, column) == raw.SQLITE_NULL;

    public void Dispose() => handle.Dispose();

    private int Bind(int place, string text)
    {
        Span<byte> bytes = stackalloc byte[ShortText];
        return Encoding.UTF8.TryGetBytes(text, bytes, out var count)
            ? raw.sqlite3_bind_text(handle, place, bytes[..count])
            : raw.sqlite3_bind_text(handle, place, text);
    }

    private void Check(int result)
    {
        if (result != raw.SQLITE_OK)
            throw new SqliteException($"SQLite Error {result}: '{raw.sqlite3_errmsg(connection).utf8_to_string()}'.",
                result, raw.sqlite3_extended_errcode(connection));
    }
}

/// <summary>UTF-8 text that is written without conversion.</summary>
internal sealed record Utf8(byte[] Bytes);
