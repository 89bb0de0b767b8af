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

/// <summary>The root of all commands.</summary>
public sealed class CommandCollection : AbstractCommandNode
{
    /// <summary>The paths of all commands.</summary>
    public IReadOnlyCollection<string> Paths
    {
        get
        {
            var paths = new List<string>();
            Collect(this, "", paths);
            return paths;
        }
    }

    public void InsertCommand(string? commandPath, Action<ICommandConsoleContext> action)
    {
        if (string.IsNullOrEmpty(commandPath))
            throw new ArgumentNullException(nameof(commandPath), "commandpath has no entries");
        AbstractCommandNode at = this;
        foreach (var key in Split(commandPath))
            at = at.FindOrAdd(key);
        (at as ICommandConsoleInvoker)?.AddHandler(action);
    }

    public void InvokeAction(string commandPath)
    {
        AbstractCommandNode? at = this;
        foreach (var key in Split(commandPath))
        {
            at = at.Find(key);
            if (at is null)
                return;
        }
        (at as ICommandConsoleInvoker)?.Invoke(new CommandConsoleEventContext());
    }

    private static string[] Split(string path) => path.Split(KeySeperator, StringSplitOptions.RemoveEmptyEntries);

    private static void Collect(AbstractCommandNode node, string path, List<string> paths)
    {
        if (node is CommandConsoleNode { HasCommands: true })
            paths.Add(path);
        foreach (var key in node.Keys)
            Collect(node.Find(key)!, path.Length == 0 ? key : $"{path}{KeySeperator}{key}", paths);
    }
}
