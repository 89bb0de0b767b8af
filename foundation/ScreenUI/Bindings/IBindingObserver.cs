using System.Collections.Specialized;

namespace Brindle;

/// <summary>What a binding tells its observer.</summary>
public abstract class PropertyChangeEvent;

/// <summary>One event serves a whole publication: read the value during the call and keep nothing of the event.</summary>
public sealed class BindPropertyChangeEvent : PropertyChangeEvent
{
    public object? Value { get; set; }
}

public sealed class BindPropertyCollectionChangedEvent(NotifyCollectionChangedEventArgs eventArgs) : PropertyChangeEvent
{
    public NotifyCollectionChangedEventArgs EventArgs { get; } = eventArgs;
}

/// <summary>Hears that its way can't be followed from the object that lies on it now.</summary>
internal interface IDeadEndObserver
{
    void OnDeadEnd();
}

/// <summary>The widget's end of a binding. It hears of its own failures, too.</summary>
public interface IBindingObserver : IObserver<PropertyChangeEvent>
{
    PropertyBindingState? Handle { get; set; }

    /// <summary>Reads the present value through its handle and shows it.</summary>
    void SendChange();
    object? GetValue();
    void OnBoundToState(PropertyBindingState state);
}
