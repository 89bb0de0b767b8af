using Nightlore.Engine;

namespace Brindle;

/// <summary>The switch by which the game shuts out touches. Those made meanwhile are lost, not delivered later.</summary>
public sealed class BrindleUIInputModule(Host host)
{
    public void SetInputBlocked(bool blocked) => host.Part<EventSystem>().IsPointerBlocked = blocked;
}
