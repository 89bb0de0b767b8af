namespace StateTreeModule;

public enum StateTreeStatus
{
    Running = 0,
    Success = 1,
    Failed = 2,
}

public interface IStateTreeContext
{
    object? Tree { get; }
    object? Owner { get; set; }
}

public interface IStateST
{
    string? Name { get; set; }
    IParentStateST? Root { get; set; }
    IParentStateST? Parent { get; set; }
    StateTreeStatus Tick(IStateTreeContext context);
    void Cancel();
    void Reset();
}

public interface IParentStateST : IStateST
{
    /// <summary>Returns the parent, for chaining.</summary>
    IParentStateST AddChild(IStateST child);
}

public interface IDecoratorStateST : IParentStateST;

public interface ICompositeStateST : IParentStateST;

/// <summary>Behaviour as a tree of states. The game itself runs none: it is there for features to come.</summary>
public interface IStateTree : IParentStateST
{
    StateTreeStatus Tick();
}

public interface ITaskChildren
{
    List<IStateST> Children { get; }
}

public sealed class StateTreeContext(object? tree = null, object? owner = null) : IStateTreeContext
{
    public object? Tree { get; } = tree;
    public object? Owner { get; set; } = owner;
}

/// <summary>An experiment, offered to other code; the game itself doesn't use it. It holds its children, but doesn't tick them yet.</summary>
public sealed class StateTree : IStateTree
{
    private readonly List<IStateST> children = [];
    private IStateTreeContext? context;

    public string? Name { get; set; }
    public IParentStateST? Root { get; set; }
    public IParentStateST? Parent { get; set; }
    public IStateTreeContext Context => context ??= new StateTreeContext(this);
    public IReadOnlyList<IStateST> Children => children;
    public IStateTree? Tree => null;
    public IStateTree? TreeHandle => null;

    public IParentStateST AddChild(IStateST child)
    {
        children.Add(child);
        (child.Parent, child.Root) = (this, this);
        return this;
    }

    public StateTreeStatus Tick() => StateTreeStatus.Running;

    public StateTreeStatus Tick(IStateTreeContext context) => StateTreeStatus.Running;

    public void Cancel() { }

    public void Reset() { }
}
