/*
 * Keeps a tree of nested scroll views that follows the scene. Enable finds a handler among the
 * ancestors and joins the scroll it holds, Disable leaves that parent, and OnDestroy hands the
 * children on before this node disappears.
 */
using Nightlore.Engine;

namespace Brindle;

public interface ISharedScrollHandler
{
    ISharedScroll? SharedScroll { get; set; }
}

/// <summary>The nesting of scroll views, for code that looks for the views around or inside another one.</summary>
public interface ISharedScroll
{
    ISharedScroll? Parent { get; set; }
    List<ISharedScroll>? Children { get; set; }
    Component Component { get; set; }
    int Axis { get; set; }
    void Enable();
    void Disable();
    void RemoveChildScroll(ISharedScroll sharedScroll);
    void AddChildScroll(ISharedScroll sharedScroll);
    void OnDestroy();
}

public sealed class SharedScroll(Component component) : ISharedScroll
{
    public ISharedScroll? Parent { get; set; }
    public List<ISharedScroll>? Children { get; set; }
    public Component Component { get; set; } = component;
    public int Axis { get; set; }

    public void Enable()
    {
        // Leaving the old parent first keeps a repeated Enable from listing this scroll twice.
        Disable();
        if (!Component.Transform.TryGetAncestor<ISharedScrollHandler>(out var outer))
            return;
        Parent = outer.SharedScroll;
        Parent?.AddChildScroll(this);
    }

    public void Disable() => Parent?.RemoveChildScroll(this);

    /// <summary>
    /// Only the list changes here; the caller sets the child's Parent itself.
    /// </summary>
    public void AddChildScroll(ISharedScroll sharedScroll) => (Children ??= []).Add(sharedScroll);

    public void RemoveChildScroll(ISharedScroll sharedScroll)
    {
        // A scroll that isn't in this list keeps its Parent, since it may belong to another one.
        if (Children?.Remove(sharedScroll) == true)
            sharedScroll.Parent = null;
    }

    /// <summary>Moves the children up to the parent.</summary>
    public void OnDestroy()
    {
        // Disable can clear Parent, so it is read beforehand. With no parent, the children become
        // roots.
        var former = Parent;
        Disable();
        foreach (var child in Children ?? [])
        {
            child.Parent = former;
            former?.AddChildScroll(child);
        }
        Children?.Clear();
    }
}
