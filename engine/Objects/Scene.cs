/*
 * Keeps the list of a scene's roots in step with each root's RootScene, without which a root can't
 * be active, and destroys the roots on unloading.
 */
namespace Nightlore.Engine;

/// <summary>A named group of root objects that are loaded and unloaded together.</summary>
public sealed class Scene
{
    private readonly Scenes owner;
    private readonly List<SceneObject> roots = [];

    internal Scene(Scenes owner, string name)
    {
        this.owner = owner;
        Name = name;
    }

    public string Name { get; }
    public bool IsLoaded { get; private set; } = true;
    public IReadOnlyList<SceneObject> Roots => roots;

    /// <summary>Moves an object and its descendants from its parent into this scene, as a root.</summary>
    public void Add(SceneObject root)
    {
        if (!IsLoaded)
            throw new InvalidOperationException($"Scene '{Name}' is unloaded; '{root.Name}' can't move into it.");
        if (root.IsDestroyed)
            throw new InvalidOperationException($"'{root.Name}' is destroyed and can't move into scene '{Name}'.");
        if (root.RootScene == this)
            return;

        if (root.Transform.Parent is not null)
            root.Transform.SetParent(null);
        root.RootScene?.roots.Remove(root);
        root.RootScene = this;
        roots.Add(root);
        // Must follow the assignment of RootScene, which RefreshActive reads for a root; a
        // detached object whose activeSelf is set wakes here.
        root.RefreshActive();
    }

    internal void Remove(SceneObject root)
    {
        roots.Remove(root);
        root.RootScene = null;
    }

    internal void Unload()
    {
        if (!IsLoaded)
            return;
        // DestroyNow takes the root off the list through Remove, so the loop ends. IsLoaded stays
        // true meanwhile: a root that a callback adds is accepted and destroyed too.
        while (roots.Count > 0)
            roots[^1].DestroyNow();
        IsLoaded = false;
        owner.Forget(this);
    }
}
