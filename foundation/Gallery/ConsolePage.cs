using Nightlore.Engine;

namespace Brindle;

/// <summary>The developer's console, as F12 opens it in the game.</summary>
[Gallery("Console", "Foundation")]
public sealed class ConsolePage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var console = new BConsole(root.Host, new() { Output = static _ => { } });
        // Disposed with the page, because the console receives the game's log until then.
        var pages = root.Host.Part<GalleryPages>();
        pages.Closing += End;

        console.AddCommand("lamps.light", _ => console.Log("Lamps", "412 lamps are lit."));
        console.AddCommand("lamps.count", _ => console.Log("Lamps", "Somebody took one home."));
        console.AddCommand("kettle.boil", _ => throw new InvalidOperationException("The kettle is empty."));
        console.Log("Porter", "The gate is open.");
        console.LogWarning("Porter", "The moon is late again.");
        console.LogError("Kitchen", "No biscuits.");

        ConsoleWindow.Attach(root.Transform, console).Open(true);

        void End()
        {
            pages.Closing -= End;
            console.Dispose();
        }
    }
}
