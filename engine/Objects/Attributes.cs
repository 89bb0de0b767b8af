namespace Nightlore.Engine;

/// <summary>A field that templates set and copies keep. All other fields of a copy have the values that the constructor sets.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute : Attribute
{
    /// <summary>The loader reports a missing reference, unless the field is optional or nullable.</summary>
    public bool Optional { get; init; }
}

/// <summary>A method that a template may wire to an event.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class WiredAttribute : Attribute;

/// <summary>A field, property or method that the container fills or calls before the object is created.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Method)]
public sealed class InjectAttribute : Attribute;

/// <summary>Components with a lower order run earlier in update and late update; the default is 0.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ExecutionOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>Component types that are added along with this one when the object lacks them.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class RequiresAttribute(Type component) : Attribute
{
    public Type Component { get; } = component;
}

/// <summary>The name of a type in templates, if its class name is already taken or unsuitable.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TemplateNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
