using System.Collections;

namespace Nightlore.Engine;

/// <summary>
/// A part of a scene object. When objects are activated, every <see cref="OnCreated"/> of the subtree is called first (only once in its life),
/// then every <see cref="OnEnabled"/>, then, before the next update, every <see cref="OnStarted"/>.
/// </summary>
public abstract class Component : EngineObject
{
    private readonly ComponentType type;
    private CancellationTokenSource? destroyed;
    private bool enabled = true;
    private bool isCreated;
    internal bool IsStarted;
    internal int UpdateSlot = -1;
    internal int LateUpdateSlot = -1;
    internal int CopyIndex;

    protected Component() => type = ComponentType.Of(GetType());

    public SceneObject SceneObject { get; internal set; } = null!;
    public Transform Transform => SceneObject.Transform;
    public string Name => SceneObject.Name;
    public Host Host => SceneObject.Host;

    /// <summary>The place in a template that defines this component; null if code has created it.</summary>
    public TemplateOrigin? Origin { get; internal set; }

    /// <summary>The component's own setting; callbacks run only while the object is active, too.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value || IsDestroyed)
                return;
            enabled = value;
            SceneObject.Transform.NoteLayoutChange();
            RefreshRunning();
        }
    }

    /// <summary>Enabled on an active object, between OnEnabled and OnDisabled.</summary>
    public bool IsRunning { get; private set; }

    public bool IsActiveAndEnabled => !IsDestroyed && enabled && SceneObject is { ActiveInHierarchy: true };

    /// <summary>Cancelled when the component is destroyed.</summary>
    public CancellationToken DestroyToken
    {
        get
        {
            if (IsDestroyed && destroyed is null)
                return new(canceled: true);
            return (destroyed ??= new()).Token;
        }
    }

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnStarted() { }
    protected virtual void OnUpdate() { }
    protected virtual void OnLateUpdate() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }

    /// <summary>Called when the width or height of the object's rect has changed.</summary>
    protected virtual void OnRectChanged() { }
    protected virtual void OnParentChanging() { }
    protected virtual void OnParentChanged() { }
    protected virtual void OnChildrenChanged() { }

    /// <summary>Called when a canvas above was added, removed, enabled, disabled or re-sorted.</summary>
    protected virtual void OnCanvasChanged() { }

    public T? GetComponent<T>() where T : class => SceneObject.GetComponent<T>();
    public T? GetComponentInParent<T>() where T : class => SceneObject.GetComponentInParent<T>();
    public T? GetComponentInChildren<T>() where T : class => SceneObject.GetComponentInChildren<T>();
    public List<T> GetComponentsInChildren<T>() where T : class => SceneObject.GetComponentsInChildren<T>();

    /// <summary>Starts a routine, whose first step runs before this returns. It ends when the component is destroyed or its object is deactivated.</summary>
    public Routine StartRoutine(IEnumerator steps) => Host.Routines.Start(this, steps);

    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines() => Host.Routines.StopAll(this);

    /// <summary>Destroys this component at the end of the frame.</summary>
    public void Destroy()
    {
        RefuseTransform();
        Host.DestroyQueue.Add(this);
    }

    public void DestroyNow()
    {
        if (IsDestroyed)
            return;
        RefuseTransform();
        EndLife();
        SceneObject.Forget(this);
    }

    private void RefuseTransform()
    {
        if (this is Transform)
            throw new InvalidOperationException($"The transform of '{Name}' can't be destroyed alone; destroy its object.");
    }

    internal bool Wants(Callbacks callback) => (type.Callbacks & callback) != 0;

    internal int Order => type.Order;

    internal void CopyOwn(Component source) => (enabled, Origin) = (source.enabled, source.Origin);

    internal void Create()
    {
        if (isCreated || IsDestroyed)
            return;
        isCreated = true;
        Call(Callbacks.Created);
    }

    /// <summary>Calls OnEnabled or OnDisabled if the component must start or stop running.</summary>
    internal void RefreshRunning()
    {
        if (IsDestroyed || !isCreated || IsActiveAndEnabled == IsRunning)
            return;
        if (IsRunning)
            EndRunning();
        else
            BeginRunning();
    }

    private void BeginRunning()
    {
        IsRunning = true;
        Call(Callbacks.Enabled);
        if (!IsRunning)
            return;

        Host.Updates.Add(this);
        if (!IsStarted)
            Host.Starts.Enqueue(this);
    }

    internal void EndRunning()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        Host.Updates.Remove(this);
        Call(Callbacks.Disabled);
    }

    internal void Start()
    {
        if (IsStarted || !IsRunning || IsDestroyed)
            return;
        IsStarted = true;
        Call(Callbacks.Started);
    }

    internal void EndLife()
    {
        EndRunning();
        if (IsDestroyed)
            return;
        if (isCreated)
        {
            // Once, even when the callback destroys its object itself.
            isCreated = false;
            Call(Callbacks.Destroyed);
        }
        Host.Routines.StopAll(this);
        IsDestroyed = true;
        destroyed.TellCancelled("the end of a component");
    }

    /// <summary>Makes a callback. If it fails, the error is logged, and other components aren't affected.</summary>
    internal void Call(Callbacks callback)
    {
        if (!Wants(callback))
            return;
        try
        {
            switch (callback)
            {
                case Callbacks.Created: OnCreated(); break;
                case Callbacks.Enabled: OnEnabled(); break;
                case Callbacks.Started: OnStarted(); break;
                case Callbacks.Update: OnUpdate(); break;
                case Callbacks.LateUpdate: OnLateUpdate(); break;
                case Callbacks.Disabled: OnDisabled(); break;
                case Callbacks.Destroyed: OnDestroyed(); break;
                case Callbacks.RectChanged: OnRectChanged(); break;
                case Callbacks.ParentChanging: OnParentChanging(); break;
                case Callbacks.ParentChanged: OnParentChanged(); break;
                case Callbacks.ChildrenChanged: OnChildrenChanged(); break;
                case Callbacks.CanvasChanged: OnCanvasChanged(); break;
            }
        }
        catch (Exception e)
        {
            Log.Exception(e, $"{GetType().Name}.On{callback} of '{SceneObject.Path}'");
        }
    }

    /// <summary>Makes a callback for layout, drawing or the hierarchy. Components receive these from their creation on, enabled or not.</summary>
    internal void CallIfCreated(Callbacks callback)
    {
        if (isCreated && !IsDestroyed)
            Call(callback);
    }

    public override string ToString() => IsDestroyed ? $"destroyed {GetType().Name}" : $"{GetType().Name} of '{SceneObject?.Path}'";
}
