using System.Diagnostics.CodeAnalysis;

namespace Nightlore.Engine;

/// <summary>A named node of a scene, or of a template, with components and children.</summary>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> components = new(4);
    private bool activeSelf = true;
    private int layer;
    internal Scene? RootScene;
    internal int CopyIndex;

    /// <summary>An active object in the host's active scene.</summary>
    public SceneObject(string name) : this(name, null) { }

    /// <summary>An active object below a parent, with a rect when the parent has one; without parent, in the active scene.</summary>
    public SceneObject(string name, Transform? parent) : this(name, parent is RectTransform ? new RectTransform() : new Transform(), Host.Current)
    {
        if (parent is not null)
            Transform.SetParent(parent, worldPositionStays: false);
        else
            Host.Scenes.Active.Add(this);
    }

    private SceneObject(string name, Transform transform, Host host)
    {
        Name = name;
        Host = host;
        Transform = transform;
        transform.SceneObject = this;
        components.Add(transform);
    }

    /// <summary>An object outside every scene: the root of a template. Nothing runs on it.</summary>
    public static SceneObject Detached(string name, bool rect = true) => new(name, rect ? new RectTransform() : new Transform(), Host.Current);

    /// <summary>Returns a copy without components and children, outside of every scene, with the same place and settings.</summary>
    internal static SceneObject CopyOf(SceneObject source)
    {
        var copy = new SceneObject(source.Name, source.Transform is RectTransform ? new RectTransform() : new Transform(), source.Host)
        {
            Layer = source.Layer,
            Tag = source.Tag,
            HideFlags = source.HideFlags,
            activeSelf = source.activeSelf,
        };
        copy.Transform.CopyPlace(source.Transform);
        return copy;
    }

    public string Name { get; set; }
    public Host Host { get; }
    public Transform Transform { get; private set; }
    public RectTransform Rect => Transform as RectTransform ?? throw new InvalidOperationException($"'{Path}' has no rect.");

    /// <summary>A number from 0 to 31, named in <see cref="Layers"/>. Cameras select by it what they draw.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            if (layer == value)
                return;
            layer = value;
            if (ActiveInHierarchy)
                Host.Part<CanvasTree>().Invalidate();
        }
    }

    public string Tag { get; set; } = "";
    public HideFlags HideFlags { get; set; }
    public IReadOnlyList<Component> Components => components;

    public bool ActiveSelf => activeSelf;
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>Null for templates and their descendants.</summary>
    public Scene? Scene => Transform.Root.SceneObject.RootScene;

    public string Path => Transform.Parent is { } parent ? $"{parent.SceneObject.Path}/{Name}" : Name;

    /// <summary>
    /// While true, animators, particles, tweens and the timed waits of routines stand still here and in all objects below. Everything else goes on,
    /// and touches still arrive.
    /// </summary>
    public bool IsHeld
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Host.HeldObjects += value ? 1 : -1;
        }
    }

    /// <summary>This object is held, or one above it.</summary>
    public bool StandsStill
    {
        get
        {
            if (Host.HeldObjects == 0)
                return false;
            Transform? at = Transform;
            while (at is { SceneObject.IsHeld: false })
                at = at.Parent;
            return at is not null;
        }
    }

    /// <summary>Seconds since the last frame; none while the object stands still.</summary>
    public float Delta => StandsStill ? 0 : Host.Time.Delta;

    public void SetActive(bool active)
    {
        if (activeSelf == active || IsDestroyed)
            return;
        activeSelf = active;
        RefreshActive();
        if (Transform.Parent is { } parent)
            Host.TellArrangementChanged(parent);
    }

    public T AddComponent<T>() where T : Component, new() => (T)AddComponent(new T());

    public Component AddComponent(Type type) => AddComponent((Component)Activator.CreateInstance(type)!);

    private Component AddComponent(Component component)
    {
        if (component is Transform transform)
            return ReplaceTransform(transform);

        foreach (var required in ComponentType.Of(component.GetType()).Requires)
        {
            if (GetComponent(required) is null)
                AddComponent(required);
        }

        Attach(component);
        if (ActiveInHierarchy)
        {
            Transform.NoteLayoutChange();
            component.Create();
            component.RefreshRunning();
        }
        return component;
    }

    internal void Attach(Component component)
    {
        component.SceneObject = this;
        components.Add(component);
    }

    /// <summary>Replaces a plain transform by one with a rect. A transform that already has a rect stays.</summary>
    private Transform ReplaceTransform(Transform replacement)
    {
        if (replacement is not RectTransform || Transform is RectTransform)
            return Transform;

        replacement.SceneObject = this;
        replacement.TakePlaceOf(Transform);
        components[0] = replacement;
        Transform = replacement;
        return replacement;
    }

    public T GetOrAddComponent<T>() where T : Component, new() => GetComponent<T>() ?? AddComponent<T>();

    public T? GetComponent<T>() where T : class
    {
        foreach (var component in components)
        {
            if (component is T found)
                return found;
        }
        return null;
    }

    public Component? GetComponent(Type type)
    {
        foreach (var component in components)
        {
            if (type.IsInstanceOfType(component))
                return component;
        }
        return null;
    }

    public bool TryGetComponent<T>([NotNullWhen(true)] out T? component) where T : class => (component = GetComponent<T>()) is not null;

    public void GetComponents<T>(List<T> into) where T : class
    {
        foreach (var component in components)
        {
            if (component is T found)
                into.Add(found);
        }
    }

    public List<T> GetComponents<T>() where T : class
    {
        var found = new List<T>();
        GetComponents(found);
        return found;
    }

    /// <summary>Returns the component of the object, or else of its nearest ancestor that has one.</summary>
    public T? GetComponentInParent<T>() where T : class
    {
        for (var at = Transform; at is not null; at = at.Parent)
        {
            if (at.SceneObject.GetComponent<T>() is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Returns the first such component of the object or its descendants, depth first, including inactive ones.</summary>
    public T? GetComponentInChildren<T>() where T : class
    {
        if (GetComponent<T>() is { } own)
            return own;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i).SceneObject.GetComponentInChildren<T>() is { } found)
                return found;
        }
        return null;
    }

    public void GetComponentsInChildren<T>(List<T> into) where T : class
    {
        GetComponents(into);
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).SceneObject.GetComponentsInChildren(into);
    }

    public List<T> GetComponentsInChildren<T>() where T : class
    {
        var found = new List<T>();
        GetComponentsInChildren(found);
        return found;
    }

    /// <summary>Destroys the object, its components and its descendants at the end of the frame.</summary>
    public void Destroy() => Host.DestroyQueue.Add(this);

    public void DestroyNow()
    {
        if (IsDestroyed)
            return;

        if (ActiveInHierarchy)
            Deactivate();
        EndLife();

        Transform.Leave();
        RootScene?.Remove(this);
    }

    internal void Forget(Component component)
    {
        components.Remove(component);
        Transform.NoteLayoutChange();
    }

    /// <summary>Activates or deactivates the subtree, depending on the object's own setting and on its ancestors.</summary>
    internal void RefreshActive()
    {
        var active = activeSelf && !IsDestroyed && (Transform.Parent is { } parent ? parent.SceneObject.ActiveInHierarchy : RootScene is not null);
        if (active == ActiveInHierarchy)
            return;
        if (active)
            Activate();
        else
            Deactivate();
    }

    private void Activate()
    {
        var woken = Host.Lists.Take<Component>();
        Wake(woken);
        for (var i = 0; i < woken.Count; i++)
        {
            // An ancestor's OnCreated may have switched it off again.
            if (woken[i].SceneObject.ActiveInHierarchy)
                woken[i].Create();
        }
        for (var i = 0; i < woken.Count; i++)
            woken[i].RefreshRunning();
        Host.Lists.Give(woken);
    }

    private void Wake(List<Component> woken)
    {
        ActiveInHierarchy = true;
        woken.AddRange(components);
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.GetChild(i).SceneObject;
            if (child.activeSelf && !child.ActiveInHierarchy)
                child.Wake(woken);
        }
    }

    private void Deactivate()
    {
        var asleep = Host.Lists.Take<Component>();
        FallAsleep(asleep);
        for (var i = 0; i < asleep.Count; i++)
        {
            asleep[i].EndRunning();
            Host.Routines.StopAll(asleep[i]);
        }
        Host.Lists.Give(asleep);
    }

    private void FallAsleep(List<Component> asleep)
    {
        ActiveInHierarchy = false;
        asleep.AddRange(components);
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.GetChild(i).SceneObject;
            if (child.ActiveInHierarchy)
                child.FallAsleep(asleep);
        }
    }

    private void EndLife()
    {
        for (var i = Transform.ChildCount - 1; i >= 0; i--)
        {
            if (i < Transform.ChildCount)
                Transform.GetChild(i).SceneObject.EndLife();
        }
        for (var i = 0; i < components.Count; i++)
            components[i].EndLife();
        IsDestroyed = true;
    }

    internal void Broadcast(Callbacks callback)
    {
        for (var i = 0; i < components.Count; i++)
            components[i].CallIfCreated(callback);
    }

    internal void BroadcastDown(Callbacks callback)
    {
        Broadcast(callback);
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).SceneObject.BroadcastDown(callback);
    }

    public override string ToString() => IsDestroyed ? $"destroyed '{Name}'" : Path;
}

[Flags]
public enum HideFlags
{
    None = 0,
    HideInHierarchy = 1,
    HideInInspector = 2,
    DontSaveInEditor = 4,
    NotEditable = 8,
    DontSaveInBuild = 16,
    DontUnloadUnusedAsset = 32,
    DontSave = DontSaveInEditor | DontSaveInBuild | DontUnloadUnusedAsset,
    HideAndDontSave = HideInHierarchy | DontSave | NotEditable,
}
