namespace Nightlore.Engine;

/// <summary>A field that templates set and that a copy takes along. All else starts as the constructor leaves it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute : Attribute
{
    /// <summary>A missing reference is named by the loader unless the field is optional or nullable.</summary>
    public bool Optional { get; init; }
}

/// <summary>A method that a template may wire to an event.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class WiredAttribute : Attribute;

/// <summary>A field, property or method that the container fills or calls before the object is created.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Method)]
public sealed class InjectAttribute : Attribute;

/// <summary>Lower runs earlier in update and late update; 0 is the usual.</summary>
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

/// <summary>The name under which templates find a type, where the class name is taken or unhandy.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TemplateNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
