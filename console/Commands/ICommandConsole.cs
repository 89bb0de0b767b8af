namespace Brindle;

/// <summary>Developer commands by dotted path, such as "time.scale".</summary>
public interface ICommandConsole
{
    void AddCommand(string commandPath, Action<ICommandConsoleContext> action);
    void InvokeCommand(string commandPath);
}

/// <summary>The argument that a command is called with.</summary>
public interface ICommandConsoleContext;

public interface ICommandConsoleInvoker
{
    void Invoke(ICommandConsoleContext context);
    void AddHandler(Action<ICommandConsoleContext> handler);
}

public sealed class CommandConsoleEventContext : ICommandConsoleContext;

/// <summary>Describes a command beside the method that carries it out.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CommandConsoleItemAttribute(string key, string[]? arguments = null, string description = "") : Attribute
{
    public string key { get; } = key;
    public string[] arguments { get; } = arguments ?? [];
    public string description { get; } = description;
}
