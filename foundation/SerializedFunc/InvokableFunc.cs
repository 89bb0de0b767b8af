/*
 * Gives the calls typed forms for zero to four parameters, which run the delegate directly,
 * without an argument array or reflection. Each class hands the same delegate to its base, so the
 * array form runs the same function.
 */
namespace Brindle;

public sealed class InvokableFunc<TResult>(SerializedFunc<TResult> function) : BaseInvokableFunc<TResult>(function)
{
    /// <summary>
    /// A refused call returns the default, such as 0 for an int, which the caller can't tell from a
    /// real result of 0.
    /// </summary>
    public TResult? Invoke() => AllowInvoke() ? function() : default;
}

public class InvokableFunc<T0, TResult>(SerializedFunc<T0, TResult> function) : BaseInvokableFunc<TResult>(function)
{
    /// <summary>
    /// Virtual so that CachedInvokableFunc can put its stored argument in place of the given one.
    /// </summary>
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
    /// <summary>
    /// Binds to the typed overload, which skips the array checks, so a null array or one of any
    /// length is accepted. With 5 stored, the function gets 5.
    /// </summary>
    public override TResult? Invoke(object?[]? args) => base.Invoke(argument);

    public override TResult? Invoke(T a) => base.Invoke(argument);
}
