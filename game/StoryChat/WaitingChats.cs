using Nightlore.Engine;

namespace Nightlore;

/// <summary>The number of story chats that wait for the player.</summary>
public sealed class WaitingChats : WaitingCount
{
    [Inject] private StoryChatService chats = null!;

    protected override int Now => chats.CountWaiting();

    protected override void Follow(Action changed) => chats.Moved += changed;

    protected override void Leave(Action changed) => chats.Moved -= changed;
}
