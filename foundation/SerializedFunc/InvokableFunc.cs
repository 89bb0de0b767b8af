using System.Reflection;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// A call that an event with a result can make. If its target is destroyed, it returns the default result without running.
/// </summary>
public abstract class BaseInvokableFunc<TResult>(Delegate function)
{
    private readonly ParameterInfo[] parameters = function.Method.GetParameters();

    /// <summary>A call without parameters ignores the arguments.</summary>
    public virtual TResult? Invoke(object?[]? args)
    {
        if (parameters.Length > 0 && args?.Length != parameters.Length)
            throw new ArgumentException(string.Format(SerializedFuncEventMessages.InvalidArraySize, parameters.Length));
        for (var i = 0; i < parameters.Length; i++)
            ThrowOnInvalidArg(args![i], parameters[i].ParameterType, i);
        return AllowInvoke() ? (TResult?)function.Method.Invoke(function.Target, BindingFlags.DoNotWrapExceptions, null, parameters.Length == 0 ? null : args, null) : default;
    }

    public bool Find(object? targetObj, MethodInfo method) => ReferenceEquals(function.Target, targetObj) && function.Method == method;

    protected bool AllowInvoke() => function.Target switch
    {
        null => true,
        EngineObject target => !target.IsDestroyed,
        _ => function.Method.ReturnType == typeof(TResult),
    };

    private static void ThrowOnInvalidArg(object? arg, Type type, int index)
    {
        if (arg is null && type.IsValueType && Nullable.GetUnderlyingType(type) is null)
            throw new InvalidCastException($"Nothing can't become a {type.Name}.");
        if (arg is not null && !type.IsInstanceOfType(arg))
            throw new ArgumentException(string.Format(SerializedFuncEventMessages.WrongArgTypeFormat2, arg.GetType(), type, index));
    }
}

public sealed class InvokableFunc<TResult>(SerializedFunc<TResult> function) : BaseInvokableFunc<TResult>(function)
{
    public TResult? Invoke() => AllowInvoke() ? function() : default;
}

public class InvokableFunc<T0, TResult>(SerializedFunc<T0, TResult> function) : BaseInvokableFunc<TResult>(function)
{
    public virtual TResult? Invoke(T0 a) => AllowInvoke() ? function(a) : default;
}

public sealed class InvokableFunc<T0, T1, TResult>(SerializedFunc<T0, T1, TResult> function) : BaseInvokableFunc<TResult>(function)
{
    public TResult? Invoke(T0 a, T1 b) => AllowInvoke() ? function(a, b) : default;
}

public sealed class InvokableFunc<T0, T1, T2, TResult>(SerializedFunc<T0, T1, T2, TResult> function) : BaseInvokableFunc<TResult>(function)
{
    public TResult? Invoke(T0 a, T1 b, T2 c) => AllowInvoke() ? function(a, b, c) : default;
}

public sealed class InvokableFunc<T0, T1, T2, T3, TResult>(SerializedFunc<T0, T1, T2, T3, TResult> function) : BaseInvokableFunc<TResult>(function)
{
    public TResult? Invoke(T0 a, T1 b, T2 c, T3 d) => AllowInvoke() ? function(a, b, c, d) : default;
}

/// <summary>Always runs with its stored argument, whatever arguments it gets.</summary>
public sealed class CachedInvokableFunc<T, TResult>(SerializedFunc<T, TResult> function, T argument) : InvokableFunc<T, TResult>(function)
{
    public override TResult? Invoke(object?[]? args) => base.Invoke(argument);

    public override TResult? Invoke(T a) => base.Invoke(argument);
}
