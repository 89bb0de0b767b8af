namespace Brindle;

public abstract class AbstractCommandNode
{
    public const char KeySeperator = '.';

    private Dictionary<string, CommandConsoleNode>? children;

    public IReadOnlyCollection<string> Keys => children?.Keys ?? (IReadOnlyCollection<string>)[];

    public CommandConsoleNode? Find(string key) => children?.GetValueOrDefault(key);

    internal CommandConsoleNode FindOrAdd(string key)
    {
        children ??= [];
        if (!children.TryGetValue(key, out var child))
            children.Add(key, child = new());
        return child;
    }
}

public sealed class CommandConsoleNode : AbstractCommandNode, ICommandConsoleInvoker
{
    private List<Action<ICommandConsoleContext>>? commands;

    public bool HasCommands => commands is not null;

    public void AddHandler(Action<ICommandConsoleContext> handler) => (commands ??= []).Add(handler);

    /// <summary>Calls the handlers in the order in which they were added. An exception stops the rest and reaches the caller.</summary>
    public void Invoke(ICommandConsoleContext context)
    {
        if (commands is null)
            return;
        foreach (var command in commands.ToArray())
            command(context);
    }
}
