using System.Collections.Concurrent;
using System.Reflection;

namespace Nightlore.Engine;

/// <summary>A field that templates can set, and its name in templates.</summary>
internal sealed record AuthoredField(string Name, FieldInfo Field, bool IsOptional)
{
    public Type Type => Field.FieldType;
}

/// <summary>The authored fields of a component or record class, found once; base classes first.</summary>
internal sealed class AuthoredType
{
    private static readonly ConcurrentDictionary<Type, AuthoredType> known = [];

    public required AuthoredField[] Fields { get; init; }

    public static AuthoredType Of(Type type) => known.GetOrAdd(type, static x => new() { Fields = [.. FieldsOf(x)] });

    /// <summary>True for a class with authored fields that is no engine object. Such a record belongs to its owner and is copied with it, not shared.</summary>
    public static bool IsRecord(Type type) =>
        type.IsClass && !typeof(EngineObject).IsAssignableFrom(type) && Of(type).Fields.Length > 0;

    public AuthoredField? Find(string name) => Array.Find(Fields, x => x.Name == name);

    private static IEnumerable<AuthoredField> FieldsOf(Type type)
    {
        if (type.BaseType is { } above && above != typeof(object))
        {
            foreach (var field in Of(above).Fields)
                yield return field;
        }

        var nullability = new NullabilityInfoContext();
        foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        {
            if (field.GetCustomAttribute<AuthoredAttribute>() is not { } authored)
                continue;
            if (field.IsInitOnly)
                throw new InvalidOperationException($"{type.Name}.{field.Name} is authored and can't be readonly.");

            var isOptional = authored.Optional || field.FieldType.IsValueType || nullability.Create(field).WriteState != NullabilityState.NotNull;
            yield return new(NameOf(field), field, isOptional);
        }
    }

    /// <summary>Returns the property's name for `[field: Authored]` on a property, instead of that of its backing field.</summary>
    private static string NameOf(FieldInfo field) =>
        field.Name[0] == '<' ? field.Name[1..field.Name.IndexOf('>')] : field.Name;
}
