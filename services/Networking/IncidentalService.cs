using Brindle;
using Duskmere;

namespace Nightlore;

public delegate void IncidentalListener(GameResponse response);

/// <summary>
/// Hands every answer of the server to all who keep a part of the player's world. The later listeners may rely on all others having taken it in.
/// </summary>
public sealed class IncidentalService(ILogger logger)
{
    private readonly List<IncidentalListener> listeners = [];
    private readonly List<IncidentalListener> postListeners = [];

    public void RegisterListener(IncidentalListener listener) => listeners.Add(listener);

    public void UnregisterListener(IncidentalListener listener) => listeners.Remove(listener);

    public void RegisterPostListener(IncidentalListener listener) => postListeners.Add(listener);

    /// <summary>For a screen: it hears nothing more once the player leaves it.</summary>
    public void RegisterPostListener(IncidentalListener listener, CancellationToken until)
    {
        postListeners.Add(listener);
        until.Register(() => postListeners.Remove(listener));
    }

    public void UnregisterPostListener(IncidentalListener listener) => postListeners.Remove(listener);

    public void DispenseIncidentals(GameResponse? response) => Tell(listeners, response);

    public void PostDispenseIncidentals(GameResponse? response) => Tell(postListeners, response);

    /// <summary>The server has done its work already, so one listener's failure must not keep the news from the others.</summary>
    private void Tell(List<IncidentalListener> all, GameResponse? response)
    {
        if (response is null)
            return;
        foreach (var listener in all.ToArray())
        {
            try
            {
                listener(response);
            }
            catch (Exception e)
            {
                logger.LogError(nameof(IncidentalService), $"{listener.Method.DeclaringType?.Name}.{listener.Method.Name} failed on a {response.GetType().Name}.");
                logger.LogException(e);
            }
        }
    }
}
