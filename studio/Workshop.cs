using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Nightlore.Engine;

namespace Nightlore.Studio;

/// <summary>Makes the files of the sample world that are missing or have changed.</summary>
public sealed class Workshop(string content, string output, IMaker[] makers)
{
    /// <summary>The ending of files that aren't finished.</summary>
    private const string Half = ".half";

    private const int DiskFull = 28, DiskFullOnWindows = unchecked((int)0x80070070);

    private static readonly JsonSerializerOptions format = new() { WriteIndented = false };

    /// <summary>The folder in which several working copies on one machine share the files that they have made.</summary>
    private static readonly string? shared = Environment.GetEnvironmentVariable("NIGHTLORE_MADE");

    /// <summary>What all files of the sample world take, and those that are being written beside them.</summary>
    public const int WorldMegabytes = 860;

    /// <summary>Whatever can't be written while less is free fails for that reason.</summary>
    private const long LeastRoom = 1_000_000;

    private const int Tries = 5;
    private const int Pause = 200;

    private string Ledger => Path.Combine(output, "made.json");

    /// <summary>Has a line for each file that was made since the ledger was written, so that an interrupted run loses nothing.</summary>
    private string Diary => Path.Combine(output, "made.log");

    /// <summary>Raised regularly during the work, with the number of completed files and the number of all files.</summary>
    public event Action<int, int>? Advanced;

    /// <param name="only">Makes only the files whose names contain this text, even if nothing has changed.</param>
    /// <returns>How many files were made, and how many the world has.</returns>
    public (int Made, int All) Run(string? only = null)
    {
        Directory.CreateDirectory(output);
        using var alone = WaitForOthers();
        var works = makers.SelectMany(m =>
        {
            var version = MakerVersion.Of(m.GetType());
            return m.Works(content).Select(x => x with { Recipe = version + x.Recipe });
        }).ToArray();
        if (works.GroupBy(w => w.File, StringComparer.OrdinalIgnoreCase).FirstOrDefault(g => g.Count() > 1) is { } twice)
            throw new InvalidOperationException($"Two makers want to write {twice.Key}. Addresses must be unique.");

        DropHalves();
        var made = new ConcurrentDictionary<string, string>(Read(Ledger));
        foreach (var line in File.Exists(Diary) ? File.ReadAllLines(Diary) : [])
            if (line.Split(' ') is [var file, var hash]) made[file] = hash;
        Reserve(works, made);
        var failures = new ConcurrentQueue<Exception>();
        var (count, seen) = (0, 0);
        var isFull = false;
        using var diary = TextWriter.Synchronized(new StreamWriter(Diary,
            new FileStreamOptions { Mode = FileMode.Append, Access = FileAccess.Write, BufferSize = 0 })
        { AutoFlush = true });
        Parallel.ForEach(Partitioner.Create(works, EnumerablePartitionerOptions.NoBuffering),
            new ParallelOptions { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount - 2) }, (work, loop) =>
        {
            var path = Path.Combine(output, work.File);
            var hash = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(work.Recipe)));
            var current = made.GetValueOrDefault(work.File) == hash && IsThere(path);
            var place = Interlocked.Increment(ref seen);
            if (only is null ? current : !work.File.Contains(only, StringComparison.OrdinalIgnoreCase)) return;
            try
            {
                if (only is not null || !Fetch(work.File, hash))
                {
                    Make(work, path);
                    Share(work.File, hash);
                }
                diary.WriteLine($"{work.File} {hash}");
            }
            catch (Exception e)
            {
                failures.Enqueue(new InvalidOperationException($"{work.File} could not be made: {e.Message}", e));
                made.TryRemove(work.File, out _);
                if (IsFull(e))
                {
                    File.Delete(path);
                    isFull = true;
                    loop.Stop();
                }
                return;
            }
            made[work.File] = hash;
            if (Interlocked.Increment(ref count) % 10 == 0)
                Advanced?.Invoke(place, works.Length);
        });

        var wanted = works.Select(w => w.File).ToHashSet();
        foreach (var old in made.Keys.Where(f => !wanted.Contains(f) && !makers.Any(m => m.Keeps(f)))) Forget(old, made);
        try
        {
            if (!isFull) WriteIndex(works);
        }
        catch (IOException e) when (IsFull(e))
        {
            isFull = true;
        }
        Write(Ledger, new SortedDictionary<string, string>(made, StringComparer.Ordinal));
        diary.Dispose();
        File.Delete(Diary);
        // The build runs the studio only if something is newer than this list.
        if (isFull || !failures.IsEmpty) File.SetLastWriteTimeUtc(Ledger, DateTime.UnixEpoch);
        if (isFull) throw new IOException(TellFull());
        // A failed file doesn't stop the others, but is reported at the end.
        if (!failures.IsEmpty)
            throw new InvalidOperationException(string.Join('\n', failures.Select(static x => x.Message).Order(StringComparer.Ordinal)), failures.First());
        return (count, works.Length);
    }

    /// <summary>Keeps room for the list of what was made. Without the list, a full disk would cost all of it.</summary>
    private void Reserve(Work[] works, ConcurrentDictionary<string, string> made)
    {
        const int Line = 80;
        try
        {
            File.WriteAllBytes(Ledger + Half, new byte[works.Select(static x => x.File).Union(made.Keys).Sum(static x => x.Length + Line)]);
        }
        catch (IOException e) when (IsFull(e))
        {
            throw new IOException(TellFull(), e);
        }
    }

    /// <summary>Deletes what a full disk or a killed process has left half written.</summary>
    private void DropHalves()
    {
        foreach (var half in Directory.GetFiles(output, "*" + Half)) File.Delete(half);
    }

    /// <summary>Only some of the errors say it: where room is reserved for a text, there is just no file.</summary>
    private bool IsFull(Exception e) => e is IOException && (e.HResult is DiskFull or DiskFullOnWindows
        || !OperatingSystem.IsWindows() && new DriveInfo(Path.GetFullPath(output)).AvailableFreeSpace < LeastRoom);

    private string TellFull()
    {
        DropHalves();
        var written = new DirectoryInfo(output).EnumerateFiles().Sum(static x => x.Length) / 1_000_000;
        return $"The disk is full. The pictures and sounds of the world need {Math.Max(WorldMegabytes - written, 1)} MB more. Make room, and start again: what is drawn stays.";
    }

    /// <summary>A power cut may have left an empty file.</summary>
    private static bool IsThere(string path) => new FileInfo(path) is { Exists: true, Length: > 0 };

    private bool Fetch(string file, string hash)
    {
        if (shared is null || !IsThere(Path.Combine(shared, hash + file))) return false;
        Copy(shared, hash, output, "", file);
        return true;
    }

    private void Share(string file, string hash)
    {
        if (shared is null) return;
        Directory.CreateDirectory(shared);
        Copy(output, "", shared, hash, file);
    }

    /// <summary>Makes a file. On Windows that fails while a virus scanner holds what was just written.</summary>
    private void Make(Work work, string path)
    {
        for (var left = OperatingSystem.IsWindows() ? Tries : 1; ; left--)
        {
            try
            {
                work.Make(path);
                return;
            }
            catch (Exception e) when (left > 1 && e is IOException or UnauthorizedAccessException && !IsFull(e))
            {
                Thread.Sleep(Pause);
            }
        }
    }

    /// <summary>Copies a file. The description beside a picture is copied first, so that a picture never exists without it.</summary>
    private static void Copy(string from, string before, string to, string after, string file)
    {
        foreach (var name in new[] { Path.ChangeExtension(file, ".json"), file }.Distinct())
        {
            var source = Path.Combine(from, before + name);
            if (!File.Exists(source)) continue;
            var half = Path.Combine(to, Guid.NewGuid().ToString("N") + Half);
            File.Copy(source, half);
            DataFolder.Replace(Path.Combine(to, after + name), half);
        }
    }

    /// <summary>Locks the folder. If another process is making the same files, this one waits, and then makes only the missing ones.</summary>
    private FileStream WaitForOthers()
    {
        for (var waits = 0; ; waits++)
        {
            try
            {
                return new(Path.Combine(output, "made.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (waits < 3000)
            {
                Thread.Sleep(200);
            }
        }
    }

    private void Forget(string file, ConcurrentDictionary<string, string> made)
    {
        File.Delete(Path.Combine(output, file));
        File.Delete(Path.Combine(output, Path.ChangeExtension(file, ".json")));
        made.TryRemove(file, out _);
    }

    /// <summary>Writes the list in which the game finds the parts of pictures and their other addresses.</summary>
    private void WriteIndex(Work[] works)
    {
        var index = new SortedDictionary<string, object>(StringComparer.Ordinal);
        foreach (var work in works)
        {
            var name = Path.GetFileNameWithoutExtension(work.File);
            if (work.Parts.Count > 0 || work.Aliases.Length > 0) index[name] = new { work.File, work.Parts };
            foreach (var alias in work.Aliases) index[alias] = new { work.File, work.Parts };
        }
        Write(Path.Combine(output, "pictures.json"), index);
    }

    private static Dictionary<string, string> Read(string file)
    {
        try
        {
            return File.Exists(file) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file)) ?? [] : [];
        }
        catch (JsonException)
        {
            // The list is damaged, so all files are made again.
            return [];
        }
    }

    private static void Write(string file, object value)
    {
        using (var half = File.Create(file + Half))
        {
            JsonSerializer.Serialize(half, value, format);
            half.Flush();
            DataFolder.Flush(half.SafeFileHandle);
        }
        DataFolder.Replace(file, file + Half);
    }
}
