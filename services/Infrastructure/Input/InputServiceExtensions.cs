using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public static class InputServiceExtensions
{
    /// <summary>A block that no failure can leave behind.</summary>
    /// <param name="network">Shows the loading sign when the block lasts.</param>
    public static IDisposable Block(this IInputService service, string name, bool network = false)
    {
        service.SetBlock(name, network);
        return new Release(() => service.RemoveBlock(name));
    }
}
