using System.Reflection;
using Nightlore.Engine;

namespace Brindle;

/// <summary>An event without arguments that returns a result.</summary>
public class SerializedFuncEvent<TResult> : SerializedFuncEventBase<TResult>
{
    private protected override Type[] ArgumentTypes => [];

    public TResult? Invoke() => PrepareInvoke() switch
    {
        InvokableFunc<TResult> call => call.Invoke(),
        var stored => stored is null ? default : stored.Invoke(null),
    };

    /// <summary>Replaces an earlier listener.</summary>
    public void AddListener(SerializedFunc<TResult> function) => AddListener(new InvokableFunc<TResult>(function));

    public void RemoveListener(SerializedFunc<TResult> function) => base.RemoveListener(function);

    public void RegisterPersistentListener(SerializedFunc<TResult>? function) => Register(function, FuncListenerMode.EventSignature);

    public void SetPersistentListener(SerializedFunc<TResult>? function, FuncCallState state = FuncCallState.WhilePlaying) =>
        base.SetPersistentListener(function, state);

    internal override BaseInvokableFunc<TResult> GetDelegate(Component target, MethodInfo method) =>
        new InvokableFunc<TResult>(method.CreateDelegate<SerializedFunc<TResult>>(target));
}

public sealed class SerializedFuncEvent<T0, TResult> : SerializedFuncEventBase<TResult>
{
    private protected override Type[] ArgumentTypes => [typeof(T0)];

    public TResult? Invoke(T0 a) => PrepareInvoke() switch
    {
        InvokableFunc<T0, TResult> call => call.Invoke(a),
        InvokableFunc<TResult> plain => plain.Invoke(),
        var stored => stored is null ? default : stored.Invoke(null),
    };

    /// <summary>Replaces an earlier listener.</summary>
    public void AddListener(SerializedFunc<T0, TResult> function) => AddListener(new InvokableFunc<T0, TResult>(function));

    public void RemoveListener(SerializedFunc<T0, TResult> function) => base.RemoveListener(function);

    public void RegisterPersistentListener(SerializedFunc<T0, TResult>? function) => Register(function, FuncListenerMode.EventSignature);

    public void SetPersistentListener(SerializedFunc<T0, TResult>? function, FuncCallState state = FuncCallState.WhilePlaying) =>
        base.SetPersistentListener(function, state);

    internal override BaseInvokableFunc<TResult> GetDelegate(Component target, MethodInfo method) =>
        new InvokableFunc<T0, TResult>(method.CreateDelegate<SerializedFunc<T0, TResult>>(target));
}

public sealed class SerializedFuncEvent<T0, T1, TResult> : SerializedFuncEventBase<TResult>
{
    private protected override Type[] ArgumentTypes => [typeof(T0), typeof(T1)];

    public TResult? Invoke(T0 a, T1 b) => PrepareInvoke() switch
    {
        InvokableFunc<T0, T1, TResult> call => call.Invoke(a, b),
        InvokableFunc<TResult> plain => plain.Invoke(),
        var stored => stored is null ? default : stored.Invoke(null),
    };

    /// <summary>Replaces an earlier listener.</summary>
    public void AddListener(SerializedFunc<T0, T1, TResult> function) => AddListener(new InvokableFunc<T0, T1, TResult>(function));

    public void RemoveListener(SerializedFunc<T0, T1, TResult> function) => base.RemoveListener(function);

    public void RegisterPersistentListener(SerializedFunc<T0, T1, TResult>? function) => Register(function, FuncListenerMode.EventSignature);

    public void SetPersistentListener(SerializedFunc<T0, T1, TResult>? function, FuncCallState state = FuncCallState.WhilePlaying) =>
        base.SetPersistentListener(function, state);

    internal override BaseInvokableFunc<TResult> GetDelegate(Component target, MethodInfo method) =>
        new InvokableFunc<T0, T1, TResult>(method.CreateDelegate<SerializedFunc<T0, T1, TResult>>(target));
}

public sealed class SerializedFuncEvent<T0, T1, T2, TResult> : SerializedFuncEventBase<TResult>
{
    private protected override Type[] ArgumentTypes => [typeof(T0), typeof(T1), typeof(T2)];

    public TResult? Invoke(T0 a, T1 b, T2 c) => PrepareInvoke() switch
    {
        InvokableFunc<T0, T1, T2, TResult> call => call.Invoke(a, b, c),
        InvokableFunc<TResult> plain => plain.Invoke(),
        var stored => stored is null ? default : stored.Invoke(null),
    };

    /// <summary>Replaces an earlier listener.</summary>
    public void AddListener(SerializedFunc<T0, T1, T2, TResult> function) => AddListener(new InvokableFunc<T0, T1, T2, TResult>(function));

    public void RemoveListener(SerializedFunc<T0, T1, T2, TResult> function) => base.RemoveListener(function);

    public void RegisterPersistentListener(SerializedFunc<T0, T1, T2, TResult>? function) => Register(function, FuncListenerMode.EventSignature);

    public void SetPersistentListener(SerializedFunc<T0, T1, T2, TResult>? function, FuncCallState state = FuncCallState.WhilePlaying) =>
        base.SetPersistentListener(function, state);

    internal override BaseInvokableFunc<TResult> GetDelegate(Component target, MethodInfo method) =>
        new InvokableFunc<T0, T1, T2, TResult>(method.CreateDelegate<SerializedFunc<T0, T1, T2, TResult>>(target));
}

public sealed class SerializedFuncEvent<T0, T1, T2, T3, TResult> : SerializedFuncEventBase<TResult>
{
    private protected override Type[] ArgumentTypes => [typeof(T0), typeof(T1), typeof(T2), typeof(T3)];

    public TResult? Invoke(T0 a, T1 b, T2 c, T3 d) => PrepareInvoke() switch
    {
        InvokableFunc<T0, T1, T2, T3, TResult> call => call.Invoke(a, b, c, d),
        InvokableFunc<TResult> plain => plain.Invoke(),
        var stored => stored is null ? default : stored.Invoke(null),
    };

    /// <summary>Replaces an earlier listener.</summary>
    public void AddListener(SerializedFunc<T0, T1, T2, T3, TResult> function) => AddListener(new InvokableFunc<T0, T1, T2, T3, TResult>(function));

    public void RemoveListener(SerializedFunc<T0, T1, T2, T3, TResult> function) => base.RemoveListener(function);

    public void RegisterPersistentListener(SerializedFunc<T0, T1, T2, T3, TResult>? function) => Register(function, FuncListenerMode.EventSignature);

    public void SetPersistentListener(SerializedFunc<T0, T1, T2, T3, TResult>? function, FuncCallState state = FuncCallState.WhilePlaying) =>
        base.SetPersistentListener(function, state);

    internal override BaseInvokableFunc<TResult> GetDelegate(Component target, MethodInfo method) =>
        new InvokableFunc<T0, T1, T2, T3, TResult>(method.CreateDelegate<SerializedFunc<T0, T1, T2, T3, TResult>>(target));
}

public sealed class SerializedStringFuncEvent : SerializedFuncEvent<string>;

public sealed class SerializedIntFuncEvent : SerializedFuncEvent<int>;

public sealed class SerializedFloatFuncEvent : SerializedFuncEvent<float>;

public sealed class SerializedBoolFuncEvent : SerializedFuncEvent<bool>;

public sealed class SerializedObjectFuncEvent : SerializedFuncEvent<EngineObject>;
