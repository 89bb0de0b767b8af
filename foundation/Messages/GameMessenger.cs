using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The messenger of one host. Two games in one process hear only their own messages.</summary>
public sealed class GameMessenger
{
    public GameMessenger(Host host) => _ = host;

    public IMessenger Messenger { get; } = new StrongReferenceMessenger();
}
