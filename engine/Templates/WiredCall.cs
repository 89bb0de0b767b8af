using System.Reflection;

namespace Nightlore.Engine;

/// <summary>A call that a template connects to an event: a method of a component, with a constant or with the event's own argument.</summary>
public sealed class WiredCall
{
    [Authored] private Component target = null!;
    [Authored] private string method = "";
    [Authored] private object? constant;
    [Authored] private bool hasConstant;
    private Action<object?>? call;

    public WiredCall() { }

    public WiredCall(Component target, string method, object? constant, bool hasConstant) =>
        (this.target, this.method, this.constant, this.hasConstant) = (target, method, constant, hasConstant);

    public Component Target => target;
    public string Method => method;

    internal void Invoke(object? argument)
    {
        if (target == null)
            return;
        call ??= Bind();
        call(hasConstant ? constant : argument);
    }

    private Action<object?> Bind()
    {
        var found = FindMethod(target.GetType(), method)
            ?? throw new InvalidOperationException($"{target.GetType().Name} has no wired method '{method}'.");
        if (found.GetParameters().Length == 0)
        {
            var plain = found.ReturnType == typeof(void) ? found.CreateDelegate<Action>(target) : () => Run(found, null);
            return _ => plain();
        }
        return argument => Run(found, [argument]);
    }

    private void Run(MethodInfo found, object?[]? arguments)
    {
        try
        {
            if (found.Invoke(target, arguments) is Task task)
                task.Forget();
        }
        catch (TargetInvocationException e)
        {
            System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(e.InnerException!);
        }
    }

    /// <summary>Finds a method marked as wired, or the setter of a wired property by the property's name. Templates can call no others.</summary>
    internal static MethodInfo? FindMethod(Type type, string name)
    {
        const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        for (var at = type; at is not null && at != typeof(object); at = at.BaseType)
        {
            foreach (var method in at.GetMethods(Any))
            {
                if (method.Name == name && method.GetParameters().Length <= 1 && method.IsDefined(typeof(WiredAttribute), inherit: true))
                    return method;
            }
            if (at.GetProperty(name, Any) is { SetMethod: { } setter } property && property.IsDefined(typeof(WiredAttribute)))
                return setter;
        }
        return null;
    }
}
