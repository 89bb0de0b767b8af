using System.Text.Json;
using System.Text.Json.Serialization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// One transaction: what a handler reads and changes. Nothing is written until the handler has answered, and then all of it or nothing.
/// A record that is asked for twice is the same object; what is changed in it counts once it is stored.
/// </summary>
public sealed partial class World : IDisposable
{
    private static readonly JsonSerializerOptions format = CreateFormat();

    private readonly WorldFile file;
    private readonly Dictionary<(string Kind, string Owner, string Key), object?> known = [];
    private readonly HashSet<(string, string)> listed = [];
    private readonly Dictionary<(string Kind, string Owner, string Key), object?> changes = [];

    internal World(WorldFile file) => this.file = file;

    /// <summary>Tells the news of this transaction from older ones.</summary>
    internal long Order => file.ReadOrder() + (HasChanges ? 1 : 0);

    public bool HasChanges => changes.Count > 0 || listsChanged;

    /// <summary>Nothing in place of what was deleted.</summary>
    public IEnumerable<(string Owner, string Kind, string Key, object? Value)> Changes => changes.Select(x => (x.Key.Owner, x.Key.Kind, x.Key.Key, x.Value));

    public T? Find<T>(string owner, string key = "")
        where T : class
    {
        if (known.TryGetValue((typeof(T).Name, owner, key), out var value))
            return (T?)value;
        var found = listed.Contains((typeof(T).Name, owner)) || file.Find(owner, typeof(T).Name, key) is not { } json ? null : Read<T>(json);
        known[(typeof(T).Name, owner, key)] = found;
        return found;
    }

    /// <summary>A new record where there is none yet.</summary>
    public T Get<T>(string owner, string key = "")
        where T : class, new()
    {
        if (Find<T>(owner, key) is { } found)
            return found;
        var made = new T();
        known[(typeof(T).Name, owner, key)] = made;
        return made;
    }

    /// <summary>By key.</summary>
    public Dictionary<string, T> All<T>(string owner)
        where T : class
    {
        if (listed.Add((typeof(T).Name, owner)))
        {
            foreach (var (key, json) in file.List(owner, typeof(T).Name))
            {
                if (!known.ContainsKey((typeof(T).Name, owner, key)))
                    known[(typeof(T).Name, owner, key)] = Read<T>(json);
            }
        }
        return known.Where(x => x.Key.Kind == typeof(T).Name && x.Key.Owner == owner && x.Value is not null).ToDictionary(x => x.Key.Key, x => (T)x.Value!);
    }

    public void Store<T>(string owner, T value, string key = "")
        where T : class =>
        known[(typeof(T).Name, owner, key)] = changes[(typeof(T).Name, owner, key)] = value;

    public void Delete<T>(string owner, string key = "")
        where T : class =>
        known[(typeof(T).Name, owner, key)] = changes[(typeof(T).Name, owner, key)] = null;

    /// <summary>Everything that is kept under this owner.</summary>
    public void DeleteAll(string owner)
    {
        foreach (var (kind, key) in file.ListKeys(owner))
            known[(kind, owner, key)] = changes[(kind, owner, key)] = null;
    }

    public void Dispose() => file.Close();

    /// <summary>Forgets all that this transaction has read and changed.</summary>
    internal void StartAgain()
    {
        known.Clear();
        listed.Clear();
        changes.Clear();
        listsChanged = false;
        file.StartAgain();
    }

    internal byte[]? Recall(string caller, string call) => file.Recall(caller, call);

    internal void Commit(RememberedCall? call = null)
    {
        file.Write(changes.Select(x => (x.Key.Owner, x.Key.Kind, x.Key.Key, x.Value is null ? null : CommonUtils.Serialize(x.Value, format))), call);
        changes.Clear();
        listsChanged = false;
        if (jobsPlanned)
            file.LookForJobs();
        jobsPlanned = false;
    }

    private static T? Read<T>(string json) => CommonUtils.Deserialize<T>(json, format);

    /// <summary>A stored 0 must stay 0, also where a new record starts with something else.</summary>
    private static JsonSerializerOptions CreateFormat()
    {
        var options = CommonUtils.CreateOption_DontIgnoreDefaultProperties();
        options.DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull;
        options.IgnoreReadOnlyProperties = true;
        return options;
    }
}
