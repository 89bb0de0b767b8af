namespace Nightlore.Engine;

/// <summary>An event to which code adds listeners and templates connect methods. If one of them fails, the others are still called.</summary>
public abstract class WiredEventBase
{
    [Authored] private List<WiredCall> calls = [];

    public bool HasWiredCalls => calls.Count > 0;

    internal abstract Type? ArgumentType { get; }

    internal void Wire(WiredCall call) => calls.Add(call);

    private protected void InvokeCalls(object? argument)
    {
        for (var i = 0; i < calls.Count; i++)
        {
            try
            {
                calls[i].Invoke(argument);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{calls[i].Target}.{calls[i].Method}, wired to an event");
            }
        }
    }

    private protected static void Guard(Delegate listener, Exception failure) =>
        Log.Exception(failure, $"{listener.Target?.GetType().Name}.{listener.Method.Name}, listening to an event");
}

public sealed class WiredEvent : WiredEventBase
{
    private readonly List<Action> listeners = [];
    private int depth;

    internal override Type? ArgumentType => null;

    public void AddListener(Action listener) => listeners.Add(listener);

    public void RemoveListener(Action listener) => listeners.Remove(listener);

    public void RemoveAllListeners() => listeners.Clear();

    public void Invoke()
    {
        if (depth > 16)
            throw new InvalidOperationException("An event calls itself without end.");
        depth++;
        try
        {
            InvokeCalls(null);
            if (listeners.Count == 0)
                return;
            foreach (var listener in listeners.ToArray())
            {
                try
                {
                    listener();
                }
                catch (Exception e)
                {
                    Guard(listener, e);
                }
            }
        }
        finally
        {
            depth--;
        }
    }
}

public sealed class WiredEvent<T> : WiredEventBase
{
    private readonly List<Action<T>> listeners = [];

    /// <summary>True if there is a listener or a connected method to call.</summary>
    public bool IsHeard => HasWiredCalls || listeners.Count > 0;

    internal override Type ArgumentType => typeof(T);

    public void AddListener(Action<T> listener) => listeners.Add(listener);

    public void RemoveListener(Action<T> listener) => listeners.Remove(listener);

    public void Invoke(T argument)
    {
        if (HasWiredCalls)
            InvokeCalls(argument);
        if (listeners.Count == 0)
            return;
        foreach (var listener in listeners.ToArray())
        {
            try
            {
                listener(argument);
            }
            catch (Exception e)
            {
                Guard(listener, e);
            }
        }
    }
}
