/*
 * Holds an ordered list of children and a position in it that outlasts a tick. Subclasses tick
 * through TickUntilOneHolds, which resumes at that position, so children that failed earlier
 * aren't asked again before a Reset.
 */
namespace StateTreeModule;

/// <summary>Stays at the first child that runs or succeeds, and skips those that fail.</summary>
public abstract class CompositeBase : ICompositeStateST
{
    protected int index;

    public string? Name { get; set; }
    public IParentStateST? Root { get; set; }
    public IParentStateST? Parent { get; set; }
    protected List<IStateST> Children { get; } = [];

    public IParentStateST AddChild(IStateST child)
    {
        // The child takes the Root that this node has now; a Root set later doesn't reach it.
        Children.Add(child);
        (child.Root, child.Parent) = (Root, this);
        return this;
    }

    public abstract StateTreeStatus Tick(IStateTreeContext context);

    public void Cancel()
    {
        for (; index < Children.Count; index++)
            Children[index].Cancel();
    }

    /// <summary>Resets the current child and those after it.</summary>
    public void Reset()
    {
        for (; index < Children.Count; index++)
            Children[index].Reset();
        // The loop leaves the position at the end, so it must go back to the first child.
        index = 0;
    }

    protected StateTreeStatus TickUntilOneHolds(IStateTreeContext context)
    {
        // If child 0 fails and child 1 runs, the position stays at 1 and the next tick starts
        // there.
        for (; index < Children.Count; index++)
        {
            var status = Children[index].Tick(context);
            if (status is StateTreeStatus.Running or StateTreeStatus.Success)
                return status;
        }
        // Also the result without children. The position now equals the count, so further ticks
        // fail at once.
        return StateTreeStatus.Failed;
    }
}
