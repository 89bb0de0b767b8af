using System.Collections.Specialized;
using System.ComponentModel;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// One part of a path below a source, shared by all bindings whose paths contain it. While a binding uses the node, it holds the part's
/// value and listens for changes. When a member changes, everything below that member is read again, parents before children; then the
/// widgets are notified. A node that no binding uses holds and reads nothing.
/// </summary>
public class BindingMetadata
{
    private readonly List<BindingMetadata> children = [];
    private readonly PropertyChangeObserversCollection observers;
    private PropertyChangedEventHandler? propertyChanged;
    private NotifyCollectionChangedEventHandler? collectionChanged;
    private BindingTypeInfo? accessor;
    private Type? accessorOwner;
    private int uses;
    private bool isChanged;

    private protected BindingMetadata(PropertyPathPart id, BindingMetadata? parent)
    {
        (Id, Parent) = (id, parent);
        observers = new(this);
    }

    public PropertyPathPart Id { get; }
    public BindingMetadata? Parent { get; }
    public IReadOnlyList<BindingMetadata> Properties => children;

    /// <summary>The held value, without reading anything.</summary>
    public object? Target { get; private set; }

    /// <summary>The declared type of the value, once it was read.</summary>
    public virtual Type? BindingType => accessor?.BindingType;

    /// <summary>The source and the path from it, for messages.</summary>
    public virtual string Path => Parent!.Parent is null || Id.Kind != PropertyPathPartKind.Name ? $"{Parent.Path}{Id}" : $"{Parent.Path}.{Id}";

    /// <summary>True when the object that was read last has no such member.</summary>
    public bool IsDeadEnd => accessorOwner is not null && accessor is null;

    /// <summary>The path as a template would write it.</summary>
    public string PathFromSource => Parent?.Parent is null ? Id.ToString() : Parent.PathFromSource + (Id.Kind == PropertyPathPartKind.Name ? "." : "") + Id;

    /// <summary>
    /// Returns the held value if it is an observable object from a property; any other value is read again.
    /// </summary>
    public object? GetValue() =>
        Parent is null || uses > 0 && Target is INotifyPropertyChanged && accessor is { IsAnnounced: true } ? Target : Read(Parent.GetValue());

    /// <summary>
    /// Puts a value into the tree and updates everything below. The source's own member isn't written, so its next change replaces the value.
    /// </summary>
    public bool SetValue(object? value)
    {
        if (!Hold(value))
            return false;
        UpdateBelow(null);
        return true;
    }

    internal BindingMetadata GetOrCreate(PropertyPathPart part)
    {
        foreach (var child in children)
        {
            if (child.Id == part)
                return child;
        }
        var created = new BindingMetadata(part, this);
        children.Add(created);
        return created;
    }

    internal void Attach(PropertyBindingState state)
    {
        BeginUse();
        observers.Add(state);
    }

    internal void Detach(PropertyBindingState state)
    {
        if (observers.Remove(state))
            EndUse();
    }

    /// <summary>Ends all bindings of the node and of those below.</summary>
    private protected void End()
    {
        StopListening();
        observers.EndAll();
        uses = 0;
        Target = null;
        foreach (var child in children)
            child.End();
        children.Clear();
    }

    private void BeginUse()
    {
        Parent?.BeginUse();
        if (uses++ > 0)
            return;
        if (Parent is null)
            Listen();
        else
            Refresh();
    }

    private void EndUse()
    {
        if (--uses == 0)
        {
            StopListening();
            if (Parent is not null)
                Target = null;
        }
        Parent?.EndUse();
    }

    private object? Read(object? owner)
    {
        if (owner is null)
            return null;
        if (accessorOwner != owner.GetType())
        {
            accessorOwner = owner.GetType();
            if (!BindingCache.TryGetBindingTypeInfo(accessorOwner, Id, out accessor))
                TellDeadEnd();
        }
        return accessor?.GetValue(owner, Target);
    }

    /// <summary>Notifies the observers here and below that such an object can never provide their values.</summary>
    private void TellDeadEnd()
    {
        observers.TellDeadEnd();
        foreach (var child in children)
            child.TellDeadEnd();
    }

    /// <summary>Reads the value again. If the member fails, the value is null, and other members are still read.</summary>
    private bool Refresh()
    {
        try
        {
            return Hold(Read(Parent!.Target));
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Reading {Path}");
            return Hold(null);
        }
    }

    /// <summary>
    /// Stores a value and returns whether it must be shown. A number that is set again counts as changed, because callers expect it to be shown again.
    /// </summary>
    private bool Hold(object? value)
    {
        if (ReferenceEquals(value, Target))
            return value is ValueType;
        StopListening();
        Target = value;
        if (uses > 0)
            Listen();
        return true;
    }

    private void Listen()
    {
        if (Target is INotifyPropertyChanged observable)
            observable.PropertyChanged += propertyChanged ??= OnPropertyChanged;
        if (Target is INotifyCollectionChanged collection)
            collection.CollectionChanged += collectionChanged ??= OnCollectionChanged;
    }

    private void StopListening()
    {
        if (Target is INotifyPropertyChanged observable && propertyChanged is not null)
            observable.PropertyChanged -= propertyChanged;
        if (Target is INotifyCollectionChanged collection && collectionChanged is not null)
            collection.CollectionChanged -= collectionChanged;
    }

    private void OnPropertyChanged(object? sender, PropertyChangedEventArgs e) => UpdateBelow(e.PropertyName);

    private void OnCollectionChanged(object? sender, NotifyCollectionChangedEventArgs e) => observers.PublishCollectionChangeEvent(e);

    /// <param name="member">The name of the member that changed; without a name, all of them.</param>
    private void UpdateBelow(string? member)
    {
        var lists = Host.Current.Lists;
        var walk = lists.Take<BindingMetadata>();
        try
        {
            foreach (var child in children)
            {
                if (child.uses > 0 && (string.IsNullOrEmpty(member) || child.Id.Kind == PropertyPathPartKind.Name && child.Id.Name == member))
                    walk.Add(child);
            }

            for (var i = 0; i < walk.Count; i++)
            {
                var node = walk[i];
                // Kept until the observers are notified, because another observer's change may read this node again before then.
                node.isChanged |= node.Refresh();
                foreach (var child in node.children)
                {
                    if (child.uses > 0)
                        walk.Add(child);
                }
            }
            foreach (var node in walk)
            {
                if (!node.isChanged)
                    continue;
                node.isChanged = false;
                node.observers.PublishChangeEvent(node.Target);
            }
        }
        finally
        {
            lists.Give(walk);
        }
    }
}
