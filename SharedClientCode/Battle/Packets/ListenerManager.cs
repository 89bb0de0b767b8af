/*
 * Files listeners by type and hands them out again as that type, in the order in which they were
 * added.
 */
namespace Brindle.Battle;

/// <summary>Listeners with a value each, kept under the type they listen for.</summary>
public sealed class ListenerManager<TListener, TValue>
{
    private readonly Dictionary<string, List<(TListener Listener, TValue Value)>> listeners = [];

    /// <summary>
    /// T decides the key, not the listener's own type. The listener must be a T, because
    /// GetListeners casts it.
    /// </summary>
    public void AddListener<T>(TListener listener, TValue value)
    {
        if (!listeners.TryGetValue(typeof(T).Name, out var pairs))
        {
            listeners[typeof(T).Name] = pairs = [];
        }

        pairs.Add((listener, value));
    }

    public void RemoveListener<T>(TListener listener, TValue value)
    {
        if (listeners.TryGetValue(typeof(T).Name, out var pairs))
        {
            // Removes one equal pair; a pair added twice stays once.
            pairs.Remove((listener, value));
        }
    }

    /// <summary>
    /// Returns a new list, so listeners may come and go while the caller walks it.
    /// </summary>
    public List<(T Listener, TValue Value)> GetListeners<T>()
        where T : TListener
    {
        return listeners.TryGetValue(typeof(T).Name, out var pairs)
            ? pairs.ConvertAll(pair => ((T)pair.Listener!, pair.Value))
            : [];
    }
}
