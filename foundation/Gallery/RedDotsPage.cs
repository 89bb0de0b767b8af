/*
 * Registers a gallery page and links its notification dots to one service. OnCreated builds the
 * service on the game's messenger and hands it to the dots below; Turn sends through that same
 * messenger.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Red dots", "Widgets")]
public sealed class RedDotsPage() : TemplatePage("Gallery/RedDots");

/// <summary>Sets and clears notification flags by message, as the features of the game do.</summary>
public sealed class RedDotsPageView : Component
{
    private NotificationBubbleServiceBase service = null!;

    [Wired]
    public void Turn(string flag)
    {
        var messenger = Host.Part<GameMessenger>().Messenger;
        // Sends the opposite of the flag's present state.
        messenger.ShowDot(flag, !service.AllFlags.Contains(flag));
    }

    protected override void OnCreated()
    {
        service = new(Host.Part<GameMessenger>().Messenger);
        foreach (var dot in GetComponentsInChildren<NotificationDot>())
            dot.Construct(service);
    }

    protected override void OnDestroyed() => service.Dispose();
}
