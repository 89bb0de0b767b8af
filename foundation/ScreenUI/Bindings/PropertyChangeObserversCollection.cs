using System.Collections.Specialized;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The bindings at one node. Observers may bind and unbind while they are told: who has left is skipped, who joins hears the next change.
/// A failing observer keeps no other from hearing it.
/// </summary>
internal sealed class PropertyChangeObserversCollection(BindingMetadata node)
{
    private readonly BindPropertyChangeEvent changeEvent = new();
    private readonly List<PropertyBindingState> states = [];

    public void Add(PropertyBindingState state) => states.Add(state);

    public bool Remove(PropertyBindingState state) => states.Remove(state);

    public void PublishChangeEvent(object? value) => Publish(changeEvent, value);

    public void PublishCollectionChangeEvent(NotifyCollectionChangedEventArgs e)
    {
        if (states.Count > 0)
            Publish(new BindPropertyCollectionChangedEvent(e), null);
    }

    public void EndAll()
    {
        foreach (var state in states)
            state.End();
        states.Clear();
    }

    private void Publish(PropertyChangeEvent change, object? value)
    {
        if (states.Count == 0)
            return;

        var lists = Host.Current.Lists;
        var told = lists.Take<PropertyBindingState>();
        try
        {
            told.AddRange(states);
            foreach (var state in told)
            {
                try
                {
                    // Set for each one: an observer may have caused a further change of the same node.
                    changeEvent.Value = value;
                    state.Observer?.OnNext(change);
                }
                catch (Exception e)
                {
                    Log.Exception(e, $"{state.Observer}, bound to {node.Path}");
                }
            }
        }
        finally
        {
            changeEvent.Value = null;
            lists.Give(told);
        }
    }
}
