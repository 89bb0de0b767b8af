/*
 * Declares the parts that a StateTreeItem is described with: its conditions and tasks, and the
 * links to the states that follow it.
 */
namespace StateTreeModule.Authoring;

public enum StateTreeItemLinkType
{
    None = 0,
    Root = 1,
    Parent = 2,
    Next = 3,
    Direct = 4,
}

public abstract class StateTreeConditionBase;

public abstract class StateTreeEvaluatorBase;

public abstract class StateTreeTaskBase;

public sealed class StateTreeInvokableTask : StateTreeTaskBase;

public abstract class StateTreeLinkBase
{
    /// <summary>
    /// A new link starts as None, the enum's zero value.
    /// </summary>
    public StateTreeItemLinkType LinkType { get; set; }
    public StateTreeItem? Link { get; set; }
}

public sealed class StateTreeGraphData : StateTreeItem;
