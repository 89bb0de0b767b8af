namespace Brindle;

public delegate TResult SerializedFunc<out TResult>();
public delegate TResult SerializedFunc<in T1, out TResult>(T1 a);
public delegate TResult SerializedFunc<in T1, in T2, out TResult>(T1 a, T2 b);
public delegate TResult SerializedFunc<in T1, in T2, in T3, out TResult>(T1 a, T2 b, T3 c);
public delegate TResult SerializedFunc<in T1, in T2, in T3, in T4, out TResult>(T1 a, T2 b, T3 c, T4 d);

/// <summary>The arguments that the method of a stored call takes.</summary>
public enum FuncListenerMode
{
    /// <summary>The arguments with which the event is invoked.</summary>
    EventSignature = 0,
    NoArgument = 1,
    ObjectArgument = 2,
    IntArgument = 3,
    FloatArgument = 4,
    StringArgument = 5,
    BoolArgument = 6,
}

public enum FuncCallState
{
    Off = 0,
    Always = 1,

    /// <summary>Has the same effect as <see cref="Always"/>, because the game is always playing.</summary>
    WhilePlaying = 2,
}

internal static class SerializedFuncEventMessages
{
    public const string RequireFunction = "Registering a Listener requires a function";
    public const string RequireNonNull = "Registering a Listener requires a non null call";
    public const string InvalidArraySize = "Passed argument 'args' is invalid size. Expected size is {0}";
    public const string CouldNotRegister_DoesNotDeriveEngineObjectFormat3 =
        "Could not register callback {0} on {1}. The class {2} does not derive from Nightlore.Engine.Component";
    public const string CouldNotRegister_StaticNotSupportedFormat2 = "Could not register listener {0} on {1} static functions are not supported.";
    public const string WrongArgTypeFormat2 = "Passed argument 'args[{2}]' is of the wrong type. Type:{0} Expected:{1}";
    public const string CouldNotRegister_MethodNotFound3 = "Could not register listener {0}.{1} on {2} the method could not be found.";
}
