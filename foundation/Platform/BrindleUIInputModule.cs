using Nightlore.Engine;

namespace Brindle;

/// <summary>Blocks touches for the game. Touches made in the meantime are lost, not delivered later.</summary>
public sealed class BrindleUIInputModule(Host host)
{
    public void SetInputBlocked(bool blocked) => host.Part<EventSystem>().IsPointerBlocked = blocked;
}
