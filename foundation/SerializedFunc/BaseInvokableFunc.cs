/*
 * Wraps a delegate so that it can be called with an untyped argument array and found again by
 * target and method. Invoke checks the number and types of the arguments, then asks AllowInvoke
 * whether the target may still run, and calls the method by reflection. Derived classes add typed
 * calls that share AllowInvoke.
 */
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
        // With two parameters, a null array or one with a single element throws. These checks come
        // before AllowInvoke, so wrong arguments throw even if the target is destroyed.
        if (parameters.Length > 0 && args?.Length != parameters.Length)
            throw new ArgumentException(string.Format(SerializedFuncEventMessages.InvalidArraySize, parameters.Length));
        for (var i = 0; i < parameters.Length; i++)
            ThrowOnInvalidArg(args![i], parameters[i].ParameterType, i);
        // DoNotWrapExceptions lets an exception from the method reach the caller as it is, not
        // inside a TargetInvocationException.
        return AllowInvoke()
            ? (TResult?)function.Method.Invoke(function.Target, BindingFlags.DoNotWrapExceptions, null, parameters.Length == 0 ? null : args, null) : default;
    }

    /// <summary>
    /// Compares the target by reference, so an equal but different object doesn't match when
    /// InvokableFuncList removes a listener.
    /// </summary>
    public bool Find(object? targetObj, MethodInfo method) => ReferenceEquals(function.Target, targetObj) && function.Method == method;

    protected bool AllowInvoke() => function.Target switch
    {
        null => true,
        EngineObject target => !target.IsDestroyed,
        _ => function.Method.ReturnType == typeof(TResult),
    };

    private static void ThrowOnInvalidArg(object? arg, Type type, int index)
    {
        // Null passes for a string or an int?, but not for an int.
        if (arg is null && type.IsValueType && Nullable.GetUnderlyingType(type) is null)
            throw new InvalidCastException($"Nothing can't become a {type.Name}.");
        // Values aren't converted: an int for a long parameter is rejected.
        if (arg is not null && !type.IsInstanceOfType(arg))
            throw new ArgumentException(string.Format(SerializedFuncEventMessages.WrongArgTypeFormat2, arg.GetType(), type, index));
    }
}
