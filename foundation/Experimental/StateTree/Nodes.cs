/*
 * Supplies the nodes that a tree is made of: a base for nodes around one child, two composites
 * that leave their ticking to CompositeBase, and a base for leaves with a version that runs a
 * function.
 */
namespace StateTreeModule;

public abstract class DecoratorBase : IDecoratorStateST
{
    public string? Name { get; set; }
    public IParentStateST? Root { get; set; }
    public IParentStateST? Parent { get; set; }
    protected IStateST? Child { get; private set; }

    public IParentStateST AddChild(IStateST child)
    {
        // A second call replaces the first child, which still keeps this node as its Parent.
        Child = child;
        (child.Root, child.Parent) = (Root, this);
        return this;
    }

    public abstract StateTreeStatus Tick(IStateTreeContext context);
    public abstract void Cancel();
    public abstract void Reset();
}

public sealed class Selector : CompositeBase
{
    public override StateTreeStatus Tick(IStateTreeContext context) => TickUntilOneHolds(context);
}

/// <summary>Behaves like <see cref="Selector"/>: stays at the first child that doesn't fail.</summary>
public sealed class Sequence : CompositeBase
{
    public override StateTreeStatus Tick(IStateTreeContext context) => TickUntilOneHolds(context);
}

public abstract class TaskBase : IStateST
{
    public string? Name { get; set; }
    public IParentStateST? Root { get; set; }
    public IParentStateST? Parent { get; set; }

    public abstract StateTreeStatus Tick(IStateTreeContext context);

    /// <summary>
    /// Does nothing by default, so a task overrides this and Reset only if it has something to stop
    /// or clear.
    /// </summary>
    public virtual void Cancel() { }

    public virtual void Reset() { }
}

/// <summary>
/// Calls the function on every tick and returns its status unchanged; an exception from it reaches
/// whoever ticks the node.
/// </summary>
public sealed class TaskExpressionST(Func<IStateTreeContext, StateTreeStatus> expr) : TaskBase
{
    public override StateTreeStatus Tick(IStateTreeContext context) => expr(context);
}
