/*
 * Turns a track's path and property text into a pair of delegates that read and write the property
 * as a float. Find walks to the object, picks the component and asks it first if it is
 * IAnimatable; otherwise Compile builds expression trees by reflection, with ToFloat and FromFloat
 * converting the values. The compiled access takes the component as an argument, so one cache
 * entry serves all components of a type, and Find binds it to the one it found.
 */
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Numerics;
using System.Reflection;

namespace Nightlore.Engine;

/// <summary>Finds the property that a track moves, and compiles the access to it, so that reading and writing are fast.</summary>
internal static class AnimatedProperty
{
    private sealed record Access(Func<Component, float> Read, Action<Component, float> Write);

    /// <summary>
    /// Keyed by runtime type and member path. A null is stored as well, so a member that can't be
    /// animated isn't examined by reflection again.
    /// </summary>
    private static readonly ConcurrentDictionary<(Type, string), Access?> known = [];

    /// <exception cref="FormatException">Names what is missing.</exception>
    public static AnimatedValue Find(SceneObject root, AnimationTrack track)
    {
        var transform = track.Path.Length == 0 ? root.Transform : root.Transform.Find(track.Path);
        if (transform is null)
            throw new FormatException($"'{root.Path}' has no '{track.Path}' below it");
        var item = transform.SceneObject;
        if (track.Property == "Active")
            return new(() => item.ActiveSelf ? 1 : 0, x => item.SetActive(x >= 0.5f));

        // Only the first dot splits: `Transform.LocalPosition.X` gives the type `Transform` and
        // the member `LocalPosition.X`, which Compile splits further.
        var dot = track.Property.IndexOf('.');
        var typeName = dot < 0 ? track.Property : track.Property[..dot];
        var member = dot < 0 ? "" : track.Property[(dot + 1)..];
        foreach (var component in item.Components)
        {
            // Base classes count too, so a track may name a base type. The first component that
            // matches decides: it either yields the access or ends the search with an exception.
            if (!IsCalled(component.GetType(), typeName))
                continue;
            if (component is IAnimatable animatable && animatable.FindAnimated(member) is { } value)
                return value;
            if (known.GetOrAdd((component.GetType(), member), static x => Compile(x.Item1, x.Item2)) is { } access)
                return new(() => access.Read(component), x => access.Write(component, x));
            throw new FormatException($"{component.GetType().Name} has no '{member}' that can be animated");
        }
        throw new FormatException($"'{item.Path}' has no {typeName}");
    }

    private static bool IsCalled(Type? type, string name)
    {
        for (; type is not null; type = type.BaseType)
        {
            if (type.Name == name)
                return true;
        }
        return false;
    }

    /// <summary>Returns the access to a number, a bool, or one part of a vector or colour.</summary>
    private static Access? Compile(Type type, string path)
    {
        var parts = path.Split('.');
        if (parts.Length > 2 || type.GetProperty(parts[0]) is not { CanRead: true, CanWrite: true } property)
            return null;

        var component = Expression.Parameter(typeof(Component));
        var number = Expression.Parameter(typeof(float));
        // The delegates take a plain Component, so it must be cast to the class that declares the
        // property before the access.
        var whole = Expression.Property(Expression.Convert(component, property.DeclaringType!), property);
        if (parts.Length == 1)
        {
            if (FromFloat(number, property.PropertyType) is not { } value)
                return null;
            return new(Expression.Lambda<Func<Component, float>>(ToFloat(whole), component).Compile(),
                Expression.Lambda<Action<Component, float>>(Expression.Assign(whole, value), component, number).Compile());
        }

        if (property.PropertyType != typeof(Vector2) && property.PropertyType != typeof(Vector3) && property.PropertyType != typeof(Color)
            && property.PropertyType != typeof(Rect))
        {
            return null;
        }
        if (property.PropertyType.GetMember(parts[1], BindingFlags.Instance | BindingFlags.Public) is not [FieldInfo or PropertyInfo { CanWrite: true }])
            return null;
        // A vector is a struct, so the getter returns a copy, and a change to one part of it would
        // be lost. The write therefore reads the whole, sets the part and assigns the whole: X = 5
        // on (1, 2, 3) stores (5, 2, 3).
        var copy = Expression.Variable(property.PropertyType);
        var write = Expression.Block([copy], Expression.Assign(copy, whole),
            Expression.Assign(Expression.PropertyOrField(copy, parts[1]), number), Expression.Assign(whole, copy));
        return new(Expression.Lambda<Func<Component, float>>(Expression.PropertyOrField(whole, parts[1]), component).Compile(),
            Expression.Lambda<Action<Component, float>>(write, component, number).Compile());
    }

    private static Expression ToFloat(Expression value) => value.Type == typeof(bool)
        ? Expression.Condition(value, Expression.Constant(1f), Expression.Constant(0f))
        : Expression.Convert(value, typeof(float));

    private static Expression? FromFloat(Expression number, Type type)
    {
        if (type == typeof(bool))
            return Expression.GreaterThanOrEqual(number, Expression.Constant(0.5f));
        // Converting alone would cut off the fraction, so 2.6 would become 2; rounded first, it
        // becomes 3. Halves go to the even neighbour: 2.5 becomes 2.
        if (type == typeof(int))
            return Expression.Convert(Expression.Call(typeof(MathF), nameof(MathF.Round), null, number), type);
        return type == typeof(float) || type == typeof(double) ? Expression.Convert(number, type) : null;
    }
}
