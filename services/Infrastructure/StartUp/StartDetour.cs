using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leads the start to one place, without stories and greetings on the way: for the gallery and for tests.</summary>
public sealed class StartDetour
{
    /// <summary>None leads home as usual.</summary>
    public Func<Task>? Open { get; set; }

    /// <summary>Starts without the tutorial for new players.</summary>
    public bool WithoutTutorial { get; set; }

    /// <summary>True when the game starts only for a picture of it: no player is there who could agree to anything.</summary>
    public bool IsUnattended { get; set; }

    /// <summary>The game's routes; with a detour, those of the gallery's own screens, too.</summary>
    public string[] RouteFolders => Open is null ? [Folder("routes")] : [Folder("routes"), Folder("gallery")];

    private static string Folder(string name) => Path.Combine(ContentFolder.Find(), name);
}
