using System.Collections.Specialized;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The bindings at one node. Observers may bind and unbind during a notification: those that left are skipped, those that joined get the next
/// change. If an observer fails, the others are still notified.
/// </summary>
internal sealed class PropertyChangeObserversCollection(BindingMetadata node)
{
    private readonly BindPropertyChangeEvent changeEvent = new();
    private readonly List<PropertyBindingState> states = [];
    private int valueNumber;

    public void Add(PropertyBindingState state) => states.Add(state);

    public bool Remove(PropertyBindingState state) => states.Remove(state);

    public void PublishChangeEvent(object? value)
    {
        if (states.Count == 0)
            return;
        changeEvent.Value = value;
        valueNumber++;
        Publish(changeEvent);
    }

    public void PublishCollectionChangeEvent(NotifyCollectionChangedEventArgs e)
    {
        if (states.Count > 0)
            Publish(new BindPropertyCollectionChangedEvent(e));
    }

    public void TellDeadEnd()
    {
        foreach (var state in states)
            (state.Observer as IDeadEndObserver)?.OnDeadEnd();
    }

    public void EndAll()
    {
        foreach (var state in states)
            state.End();
        states.Clear();
    }

    private void Publish(PropertyChangeEvent change)
    {
        var number = valueNumber;
        var lists = Host.Current.Lists;
        var told = lists.Take<PropertyBindingState>();
        told.AddRange(states);
        foreach (var state in told)
        {
            // An observer changed the value again. All observers already have the newer value, so the older one must not follow.
            if (change == changeEvent && number != valueNumber)
                break;
            try
            {
                state.Observer?.OnNext(change);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{state.Observer}, bound to {node.Path}");
                state.Observer?.OnError(e);
            }
        }
        lists.Give(told);
    }
}
