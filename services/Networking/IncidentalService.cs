using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public delegate void IncidentalListener(GameResponse response);

/// <summary>
/// Hands every answer of the server to all who keep a part of the player's world. The later listeners may rely on all others having taken it in.
/// </summary>
public sealed class IncidentalService
{
    private IncidentalListener? listeners;
    private IncidentalListener? postListeners;

    public void RegisterListener(IncidentalListener listener) => listeners += listener;

    public void UnregisterListener(IncidentalListener listener) => listeners -= listener;

    public void RegisterPostListener(IncidentalListener listener) => postListeners += listener;

    /// <summary>For a screen: it hears nothing more once the player leaves it.</summary>
    public void RegisterPostListener(IncidentalListener listener, CancellationToken until)
    {
        postListeners += listener;
        until.Register(() => postListeners -= listener);
    }

    public void UnregisterPostListener(IncidentalListener listener) => postListeners -= listener;

    public void DispenseIncidentals(GameResponse? response) => Tell(listeners, response);

    public void PostDispenseIncidentals(GameResponse? response) => Tell(postListeners, response);

    /// <summary>The server has done its work already, so one listener's failure must not keep the news from the others.</summary>
    private static void Tell(IncidentalListener? all, GameResponse? response)
    {
        if (response is not null)
            Listeners.Tell(all, response, static (x, news) => x(news), response.GetType().Name);
    }
}
