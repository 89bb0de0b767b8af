namespace Brindle;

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
