using System.Collections;

namespace Brindle;

/// <summary>Reads one part of a path from the objects of one class.</summary>
public abstract class BindingTypeInfo
{
    /// <summary>The declared type of what it reads.</summary>
    public abstract Type? BindingType { get; }
    public abstract string Name { get; }

    /// <summary>True for a property whose object announces its changes. All other values are read again each time.</summary>
    public virtual bool IsAnnounced => false;

    /// <param name="known">The value read before. It is returned itself if the new value is equal, so that nothing is allocated.</param>
    public abstract object? GetValue(object? target, object? known = null);
}

public sealed class BindingPropertyTypeInfo(string name, MemberGetter getter) : BindingTypeInfo
{
    public override Type BindingType => getter.Type;
    public override string Name => name;
    public override bool IsAnnounced => true;

    public override object? GetValue(object? target, object? known = null) => target is null ? null : getter.Get(target, known);
}

/// <summary>Reads the result of a method without parameters.</summary>
public sealed class BindingMethodTypeInfo(string name, MemberGetter getter) : BindingTypeInfo
{
    public override Type BindingType => getter.Type;
    public override string Name => name;

    public override object? GetValue(object? target, object? known = null) => target is null ? null : getter.Get(target, known);
}

public sealed class BindingPropertyArrayInfo(int index, Type? indexType) : BindingTypeInfo
{
    public override Type? BindingType => indexType;
    public override string Name => index.ToString(System.Globalization.CultureInfo.InvariantCulture);

    public override object? GetValue(object? target, object? known = null) =>
        target is IList list && index >= 0 && index < list.Count ? list[index] : null;
}

public sealed class BindingPropertyKeyInfo(string key, Type? valueType) : BindingTypeInfo
{
    public override Type? BindingType => valueType;
    public override string Name => key;

    public override object? GetValue(object? target, object? known = null) =>
        target is IDictionary map && map.Contains(key) ? map[key] : null;
}
