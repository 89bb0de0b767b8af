/*
 * Explains failed bindings from declared types alone, without reading any object. Find follows a
 * path while keeping the set of types that the value may have at each part, and reports a fault
 * only if no candidate leads on or fits at the end. FindSource does the same for source names.
 * Both return the rest of a sentence, so the caller must put the subject in front. The type list
 * and the member lookups are computed on demand and then kept.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Finds out from the types along a binding's path why the binding can never show anything.</summary>
public static partial class BindingFaults
{
    /// <summary>
    /// Collected at first use; classes from assemblies loaded later are not considered.
    /// </summary>
    private static readonly Lazy<Type[]> types = new(() => [.. AppDomain.CurrentDomain.GetAssemblies()
        .Where(static x => !x.IsDynamic && x.GetName().Name is { } name && !name.StartsWith("System") && !name.StartsWith("Microsoft"))
        .SelectMany(static x => x.GetTypes())]);

    private static readonly ConcurrentDictionary<(Type, PropertyPathPart), Type[]> members = [];

    /// <summary>Returns null when the path leads to a value that fits. An item may be of any class that derives from the declared one.</summary>
    /// <param name="source">The class of the view model or cell where the path begins.</param>
    public static string? Find(Type source, string path, Type wanted)
    {
        var ends = new[] { source };
        foreach (var part in PropertyPath.Parse(path))
        {
            // A candidate without the part just drops out; the path fails only when none is left.
            var next = ends.SelectMany(x => MembersOf(x, part)).Distinct().ToArray();
            if (next.Length == 0)
                return $"is bound to '{path}', and {NameOf(ends[0])} has no '{part}'{NearMiss.Hint(part.Name, ends[0].GetProperties().Select(static x => x.Name))}";
            // The value may be anything from here on, so no fault can be proven. Items of
            // undeclared type arrive here as object too.
            if (next.Contains(typeof(object)))
                return null;
            ends = next;
        }
        return Array.Exists(ends, x => Fits(x, wanted)) ? null : $"is bound to '{path}', which is {NameOf(ends[0])}, not {NameOf(wanted)}";
    }

    /// <summary>Returns the reason why a binding finds no source of this name.</summary>
    public static string FindSource(string name)
    {
        var known = types.Value.Where(x => x.Name == name).ToArray();
        // Names are compared without namespace, so several classes may match, and one that can be
        // a source is enough.
        if (known.Length == 0 || Array.Exists(known, typeof(IBindingSourceProvider).IsAssignableFrom))
            return $"names the source '{name}', and nothing of that class lies above it";
        return typeof(IVisualViewModel).IsAssignableFrom(known[0])
            ? $"names the source '{name}', which is a view model; name its view{ViewOf(known[0])}"
            : $"names the source '{name}', which is neither a view nor a cell";
    }

    /// <summary>
    /// Writes types as in source code: Dictionary&lt;string, int?&gt; becomes
    /// 'Dictionary&lt;String, Int32?&gt;'.
    /// </summary>
    public static string NameOf(Type type)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return NameOf(inner) + "?";
        return type.IsGenericType ? $"{GenericMark().Replace(type.Name, "")}<{string.Join(", ", type.GenericTypeArguments.Select(NameOf))}>" : type.Name;
    }

    private static string ViewOf(Type viewModel) =>
        types.Value.FirstOrDefault(x => !x.IsAbstract && BindingUtility.FindViewModelType(x) == viewModel) is { } view ? $" '{view.Name}'" : "";

    private static Type[] MembersOf(Type type, PropertyPathPart part) => members.GetOrAdd((type, part), static key =>
    {
        var (type, part) = key;
        // Derived classes are searched only if the declared type lacks the part. The property name
        // is also looked up in the base classes by the cache.
        if (BindingCache.TryGetBindingTypeInfo(type, part, out var own))
            return [own.BindingType ?? typeof(object)];
        // Nothing can derive from a sealed or value type, so the answer is final. Otherwise the
        // member types of all known derived classes or implementers are gathered.
        return type.IsSealed || type.IsValueType ? [] : [.. types.Value.Where(type.IsAssignableFrom)
            .Select(x => BindingCache.TryGetBindingTypeInfo(x, part, out var member) ? member.BindingType ?? typeof(object) : null).OfType<Type>().Distinct()];
    });

    private static bool Fits(Type given, Type wanted)
    {
        if (wanted.IsAssignableFrom(given))
            return true;
        // Commands are never converted, so the declared type must fit.
        if (typeof(IRelayCommand).IsAssignableFrom(given) || typeof(IRelayCommand).IsAssignableFrom(wanted))
            return false;
        var (from, to) = (Nullable.GetUnderlyingType(given) ?? given, Nullable.GetUnderlyingType(wanted) ?? wanted);
        // The declared type may be wider than the wanted one, and the object itself may still fit.
        // An interface passes for any unsealed class, since a subclass could implement it.
        if (from.IsAssignableFrom(to) || from.IsInterface && !to.IsSealed)
            return true;
        // Anything convertible may become a string, and int may become float. String to int, int
        // to an enum, and DateTime to or from a number are refused.
        if (typeof(IConvertible).IsAssignableFrom(from) && typeof(IConvertible).IsAssignableFrom(to))
            return to == typeof(string) || from != typeof(string) && from != typeof(DateTime) && to != typeof(DateTime) && !to.IsEnum;
        // Sequences fit when either element type can hold the other, since the items may be more
        // derived than declared.
        return ElementOf(from) is { } item && ElementOf(to) is { } element && (element.IsAssignableFrom(item) || item.IsAssignableFrom(element));
    }

    /// <summary>
    /// A string is not treated as a sequence of characters. The type itself is appended because
    /// GetInterfaces leaves it out when it is IEnumerable&lt;T&gt;; a sequence without a type
    /// argument yields object.
    /// </summary>
    private static Type? ElementOf(Type type) => type == typeof(string) ? null : type.GetInterfaces().Append(type)
        .FirstOrDefault(static x => x.IsGenericType && x.GetGenericTypeDefinition() == typeof(IEnumerable<>))?.GenericTypeArguments[0]
        ?? (typeof(IEnumerable).IsAssignableFrom(type) ? typeof(object) : null);

    [GeneratedRegex("`.*")]
    private static partial Regex GenericMark();
}
