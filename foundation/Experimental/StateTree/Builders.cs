/*
 * Offers a chained way to describe states and to get a tree for an owner. AddState opens a
 * CompositeBuilder for a new item, AddTask with a type fills that item, and End steps back out.
 * Build stands apart from the chain: it makes a fresh StateTree on each call and doesn't read the
 * items.
 */
using StateTreeModule.Authoring;

namespace StateTreeModule;

public interface IStateTreeBuilder;

public interface IStateTreeRootBuilder : IStateTreeBuilder
{
    IStateTree Build(object owner);
    INestedStateBuilder AddState<T>(string name) where T : StateTreeItem, new();
    IStateTreeRootBuilder AddEvaluator();
}

public interface INestedStateBuilder : IStateTreeBuilder
{
    INestedStateBuilder AddState<T>(string name) where T : StateTreeItem, new();
}

/// <summary>Builds an empty tree for its owner; the described states don't become nodes yet.</summary>
public sealed class Builder : IStateTreeRootBuilder
{
    private readonly StateTreeItem root;
    private readonly StateTreeItem current;

    /// <summary>
    /// Both fields refer to the same item.
    /// </summary>
    public Builder() => root = current = new();

    public StateTreeItem Root => root;
    public StateTreeItem Current => current;

    public IStateTree Build(object owner)
    {
        var tree = new StateTree();
        // The first read of Context creates it with the tree inside, so the owner is stored in the
        // context that the tree keeps.
        tree.Context.Owner = owner;
        return tree;
    }

    public INestedStateBuilder AddState(string name) => AddState<StateTreeItem>(name);

    public INestedStateBuilder AddState<T>(string name) where T : StateTreeItem, new() => new CompositeBuilder(this, new T());

    public IStateTreeRootBuilder AddEvaluator() => this;

    public Builder Do(string name, Action callback) => this;

    public Builder AddParentTask<T>(string name) where T : IParentStateST, new() => this;
}

/// <summary>
/// Fills one item, and remembers the builder to go back to.
/// </summary>
public sealed class CompositeBuilder(IStateTreeBuilder builder, StateTreeItem item) : INestedStateBuilder
{
    public string? Name { get; set; }
    public StateTreeItem Item => item;

    public INestedStateBuilder AddState(string name) => AddState<StateTreeItem>(name);

    /// <summary>
    /// Passes itself on as the builder to return to, so two nested AddState calls need two End
    /// calls to get back to the start.
    /// </summary>
    public INestedStateBuilder AddState<T>(string name) where T : StateTreeItem, new() => new CompositeBuilder(this, new T());

    public CompositeBuilder AddTask<T>() where T : StateTreeTaskBase, new()
    {
        // Tasks stay in the order of the calls, and adding a type twice gives two instances.
        item.Tasks.Add(new T());
        return this;
    }

    public CompositeBuilder AddTask(Action action) => this;

    /// <summary>Returns the builder that created this one.</summary>
    public IStateTreeBuilder End() => builder;
}
