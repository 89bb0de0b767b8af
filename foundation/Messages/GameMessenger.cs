using CommunityToolkit.Mvvm.Messaging;

namespace Brindle;

/// <summary>The messenger of one host. Two games in one process receive only their own messages.</summary>
public sealed class GameMessenger
{
    public IMessenger Messenger { get; } = new StrongReferenceMessenger();
}
