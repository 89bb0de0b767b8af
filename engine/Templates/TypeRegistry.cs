using System.Collections.Concurrent;
using System.Reflection;

namespace Nightlore.Engine;

/// <summary>
/// The game's own component and record classes by name. Type names in files are only looked up here, so that files can use no other classes.
/// </summary>
public static class TypeRegistry
{
    private static readonly Lock gate = new();
    private static readonly HashSet<Assembly> assemblies = [];
    private static readonly Dictionary<string, List<LazyType>> byName = [];

    /// <summary>Loaded assemblies that aren't read yet. The runtime holds locks while it loads an assembly, so it is read later.</summary>
    private static readonly ConcurrentQueue<Assembly> pending = [];
    private static bool isWatching;

    public static IReadOnlyCollection<Assembly> Assemblies
    {
        get
        {
            lock (gate)
            {
                AddPending();
                return [.. assemblies];
            }
        }
    }

    /// <summary>Adds the types of an assembly, even if none has been used yet.</summary>
    public static void Add(Assembly assembly)
    {
        lock (gate)
        {
            if (!assemblies.Add(assembly))
                return;
            foreach (var type in new TypeMetadata(assembly).Nameable)
            {
                AddName(type.FullName, type);
                AddName(type.Name, type);
            }
        }
    }

    /// <summary>Finds a type by its name or full name, or returns null. A name that several types of the kind share must be written in full.</summary>
    public static Type? Find(string name, Type? kind = null)
    {
        lock (gate)
        {
            AddPending();
            if (!byName.TryGetValue(name, out var types))
                return null;
            var fitting = types.ConvertAll(static x => x.Type);
            if (kind is not null)
                fitting.RemoveAll(x => !kind.IsAssignableFrom(x));
            return fitting.Count switch
            {
                0 => null,
                1 => fitting[0],
                _ => throw new InvalidOperationException($"'{name}' may be {string.Join(" or ", fitting.Select(x => x.FullName))}; write the full name."),
            };
        }
    }

    public static string[] NamesOf(Type kind)
    {
        lock (gate)
        {
            AddPending();
            return [.. byName.Where(x => !x.Key.Contains('.') && x.Value.Exists(y => kind.IsAssignableFrom(y.Type))).Select(x => x.Key)];
        }
    }

    /// <summary>Returns all classes that can be created and have an attribute, or that name an interface in their own declaration, sorted by name.</summary>
    public static List<Type> FindMarked(Type attributeOrInterface) =>
        [.. Assemblies.SelectMany(x => new TypeMetadata(x).Find(attributeOrInterface)).OrderBy(static x => x.Name, StringComparer.Ordinal)];

    /// <summary>Returns all classes of a kind whose names have this ending. Classes with other names aren't loaded for it.</summary>
    public static List<Type> FindNamed(string ending, Type kind)
    {
        lock (gate)
        {
            AddPending();
            return [.. byName.Where(x => x.Key.EndsWith(ending, StringComparison.Ordinal) && !x.Key.Contains('.')).SelectMany(static x => x.Value)
                .Select(static x => x.Type).Where(kind.IsAssignableFrom).OrderBy(static x => x.FullName, StringComparer.Ordinal)];
        }
    }

    private static void AddName(string name, LazyType type)
    {
        if (!byName.TryGetValue(name, out var types))
            byName.Add(name, types = []);
        if (!types.Contains(type))
            types.Add(type);
    }

    private static void AddPending()
    {
        if (!isWatching)
        {
            isWatching = true;
            AppDomain.CurrentDomain.AssemblyLoad += static (_, e) => pending.Enqueue(e.LoadedAssembly);
            foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
                pending.Enqueue(assembly);
            if (Assembly.GetEntryAssembly() is { } program)
                LoadReferences(program);
        }
        while (pending.TryDequeue(out var assembly))
        {
            if (IsOurs(assembly))
                Add(assembly);
        }
    }

    /// <summary>Loads all of the game's assemblies that the program refers to, even if none of their code has run yet.</summary>
    private static void LoadReferences(Assembly from)
    {
        foreach (var name in from.GetReferencedAssemblies())
        {
            if (name.Name is { } text && (text.StartsWith("Nightlore") || text.StartsWith("Brindle"))
                && name.Name != typeof(TypeRegistry).Assembly.GetName().Name)
            {
                LoadReferences(Assembly.Load(name));
            }
        }
    }

    /// <summary>True for the engine and for every assembly that refers to it.</summary>
    private static bool IsOurs(Assembly assembly)
    {
        var engine = typeof(TypeRegistry).Assembly;
        return assembly == engine || !assembly.IsDynamic && Array.Exists(assembly.GetReferencedAssemblies(), x => x.Name == engine.GetName().Name);
    }
}
