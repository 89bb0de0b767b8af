using System.Collections.Specialized;

namespace Brindle;

/// <summary>A notification from a binding to its observer.</summary>
public abstract class PropertyChangeEvent;

/// <summary>The same event object serves all observers of a change: read the value during the call, and don't keep the event.</summary>
public sealed class BindPropertyChangeEvent : PropertyChangeEvent
{
    public object? Value { get; set; }
}

public sealed class BindPropertyCollectionChangedEvent(NotifyCollectionChangedEventArgs eventArgs) : PropertyChangeEvent
{
    public NotifyCollectionChangedEventArgs EventArgs { get; } = eventArgs;
}

/// <summary>An observer that is notified when its path can't be followed from the current object.</summary>
internal interface IDeadEndObserver
{
    void OnDeadEnd();
}

/// <summary>The widget's end of a binding. It is notified of its own failures too.</summary>
public interface IBindingObserver : IObserver<PropertyChangeEvent>
{
    PropertyBindingState? Handle { get; set; }

    /// <summary>Reads the current value through its handle and shows it.</summary>
    void SendChange();
    object? GetValue();
    void OnBoundToState(PropertyBindingState state);
}
