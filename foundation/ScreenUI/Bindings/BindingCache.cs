/*
 * Turns a type and one part of a path into an object that reads this part. Named members are
 * searched by reflection once per type and name, and the result is kept in a concurrent
 * dictionary. Index and key parts need no search and get a new reader on each call.
 */
using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Brindle;

/// <summary>The getters of all members that were ever bound to.</summary>
public static class BindingCache
{
    /// <summary>
    /// A null entry records that the type has no such member, so failed searches aren't repeated
    /// either.
    /// </summary>
    private static readonly ConcurrentDictionary<(Type, string), BindingTypeInfo?> members = [];

    /// <summary>Finds a public property, or else a public method without parameters that returns a value. The most derived member is used.</summary>
    public static bool TryGetCachedProperty(Type? type, string? memberName, [NotNullWhen(true)] out BindingTypeInfo? info)
    {
        info = type is null || string.IsNullOrEmpty(memberName) ? null : members.GetOrAdd((type, memberName), static x => Find(x.Item1, x.Item2));
        return info is not null;
    }

    public static bool TryGetBindingTypeInfo(Type? parentType, PropertyPathPart part, [NotNullWhen(true)] out BindingTypeInfo? info)
    {
        info = null;
        if (parentType is null)
            return false;
        switch (part.Kind)
        {
            // Succeeds for every type, because whether the object is a list shows only when it is
            // read. The declared type is int for both int[] and List<int>, and null for a class
            // without type arguments.
            case PropertyPathPartKind.Index:
                info = new BindingPropertyArrayInfo(part.Index, parentType.GetElementType() ?? parentType.GenericTypeArguments.FirstOrDefault());
                return true;
            // The last type argument is taken as the value type, so Dictionary<string, int> gives
            // int.
            case PropertyPathPartKind.Key:
                info = new BindingPropertyKeyInfo(part.Name, parentType.GenericTypeArguments.LastOrDefault());
                return true;
            default:
                return TryGetCachedProperty(parentType, part.Name, out info);
        }
    }

    private static BindingTypeInfo? Find(Type type, string name)
    {
        const BindingFlags Own = BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;
        // Goes up class by class with declared members only, so a member that hides an inherited
        // one is found first and names can't be ambiguous. Properties of the whole chain come
        // before methods: a base class's property wins over a derived class's method.
        for (var at = type; at is not null; at = at.BaseType)
        {
            foreach (var property in at.GetProperties(Own))
            {
                // Indexers and properties without a public getter are passed over, and the search
                // continues.
                if (property.Name == name && property.GetIndexParameters().Length == 0
                    && property.GetMethod is { IsPublic: true, ReturnType.IsByRef: false } getter)
                {
                    return new BindingPropertyTypeInfo(name, MemberGetter.Of(getter));
                }
            }
        }
        for (var at = type; at is not null; at = at.BaseType)
        {
            foreach (var method in at.GetMethods(Own))
            {
                if (method.Name == name && IsValue(method))
                    return new BindingMethodTypeInfo(name, MemberGetter.Of(method));
            }
        }
        return null;
    }

    /// <summary>
    /// Special names are excluded, so a property's accessor can't be bound to as a method.
    /// </summary>
    private static bool IsValue(MethodInfo method) =>
        !method.IsSpecialName && !method.IsGenericMethod && method.GetParameters().Length == 0
            && method.ReturnType != typeof(void) && !method.ReturnType.IsByRef;
}
