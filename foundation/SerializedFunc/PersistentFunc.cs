using System.Reflection;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The stored arguments of a call. Only the one for the call's mode is used.</summary>
public sealed class ArgumentCache
{
    [Authored] private EngineObject? m_ObjectArgument;
    [Authored] private int m_IntArgument;
    [Authored] private float m_FloatArgument;
    [Authored] private string? m_StringArgument;
    [Authored] private bool m_BoolArgument;

    public EngineObject? engineObjectArgument { get => m_ObjectArgument; set => m_ObjectArgument = value; }
    public int intArgument { get => m_IntArgument; set => m_IntArgument = value; }
    public float floatArgument { get => m_FloatArgument; set => m_FloatArgument = value; }
    public string? stringArgument { get => m_StringArgument; set => m_StringArgument = value; }
    public bool boolArgument { get => m_BoolArgument; set => m_BoolArgument = value; }
}

/// <summary>
/// The call that a template sets for an event with a result: a component, one of the methods that its class marks as wired, and the source of
/// the argument. Templates can't call any other method.
/// </summary>
public sealed class PersistentFunc<TResult>
{
    [Authored] private Component? m_Target;
    [Authored] private string? m_MethodName;
    [Authored] private FuncListenerMode m_Mode;
    [Authored] private ArgumentCache m_Arguments = new();
    [Authored] private FuncCallState m_CallState = FuncCallState.WhilePlaying;

    public Component? target => m_Target;
    public string? methodName => m_MethodName;
    public FuncListenerMode mode => m_Mode;
    public ArgumentCache arguments => m_Arguments;
    public FuncCallState callState { get => m_CallState; set => m_CallState = value; }

    public bool IsValid() => m_Target != null && !string.IsNullOrEmpty(m_MethodName);

    public void Register(Component? to, string method, FuncListenerMode withMode) => (m_Target, m_MethodName, m_Mode) = (to, method, withMode);

    public void UnregisterPersistentListener() => (m_Target, m_MethodName) = (null, "");

    /// <summary>Returns null when the call is switched off, or when no method fits.</summary>
    public BaseInvokableFunc<TResult>? GetRuntimeCall(SerializedFuncEventBase<TResult> theEvent)
    {
        if (m_CallState == FuncCallState.Off || !IsValid() || theEvent.FindMethod(m_MethodName!, m_Target!, m_Mode) is not { } method)
            return null;
        return m_Mode switch
        {
            FuncListenerMode.EventSignature => theEvent.GetDelegate(m_Target!, method),
            FuncListenerMode.NoArgument => new InvokableFunc<TResult>(method.CreateDelegate<SerializedFunc<TResult>>(m_Target)),
            FuncListenerMode.ObjectArgument => GetObjectCall(method),
            FuncListenerMode.IntArgument => Cached(method, m_Arguments.intArgument),
            FuncListenerMode.FloatArgument => Cached(method, m_Arguments.floatArgument),
            FuncListenerMode.StringArgument => Cached(method, m_Arguments.stringArgument),
            FuncListenerMode.BoolArgument => Cached(method, m_Arguments.boolArgument),
            _ => null,
        };
    }

    private CachedInvokableFunc<T, TResult> Cached<T>(MethodInfo method, T argument) =>
        new(method.CreateDelegate<SerializedFunc<T, TResult>>(m_Target), argument);

    /// <summary>Templates name objects. If the method needs a component, it gets that component of the object.</summary>
    private BaseInvokableFunc<TResult> GetObjectCall(MethodInfo method)
    {
        var type = method.GetParameters()[0].ParameterType;
        var argument = m_Arguments.engineObjectArgument.Live();
        if (!type.IsInstanceOfType(argument))
            argument = (argument as SceneObject)?.GetComponent(type);
        var function = method.CreateDelegate(typeof(SerializedFunc<,>).MakeGenericType(type, typeof(TResult)), m_Target);
        return (BaseInvokableFunc<TResult>)Activator.CreateInstance(typeof(CachedInvokableFunc<,>).MakeGenericType(type, typeof(TResult)), function, argument)!;
    }
}
