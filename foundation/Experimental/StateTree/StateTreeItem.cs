/*
 * Describes one state as plain data in a tree, where Add and Insert create the child themselves so
 * that its Parent and this item's Children agree.
 */
namespace StateTreeModule.Authoring;

/// <summary>Describes a state: when it may be entered, what it does, and which state follows.</summary>
public class StateTreeItem
{
    public string? Name { get; set; }
    public List<StateTreeConditionBase> OnEnterConditions { get; } = [];
    public StateTreeLinkBase? OnSuccessTransition { get; set; }
    public StateTreeLinkBase? OnFailedTransition { get; set; }
    public List<StateTreeTaskBase> Tasks { get; } = [];
    /// <summary>
    /// An item put into this list directly doesn't get its Parent set.
    /// </summary>
    public List<StateTreeItem> Children { get; } = [];
    public StateTreeItem? Parent { get; set; }

    public T Add<T>() where T : StateTreeItem, new()
    {
        var item = new T { Parent = this };
        Children.Add(item);
        return item;
    }

    public StateTreeItem Insert(int index)
    {
        var item = new StateTreeItem { Parent = this };
        // The index may run from 0 to the number of children, which appends; any other value
        // throws and leaves the list as it was.
        Children.Insert(index, item);
        return item;
    }

    /// <summary>
    /// Inserting at the current count puts the condition last.
    /// </summary>
    public T AddCondition<T>() where T : StateTreeConditionBase, new() => InsertCondition<T>(OnEnterConditions.Count);

    public T InsertCondition<T>(int index) where T : StateTreeConditionBase, new()
    {
        var condition = new T();
        OnEnterConditions.Insert(index, condition);
        return condition;
    }
}
