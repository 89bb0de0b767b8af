using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How many people have written and wait for the player.</summary>
public sealed class WaitingChats : WaitingCount
{
    [Inject] private StoryChatService chats = null!;

    protected override int Now => chats.CountWaiting();

    protected override void Follow(Action changed) => chats.Moved += changed;

    protected override void Leave(Action changed) => chats.Moved -= changed;
}
