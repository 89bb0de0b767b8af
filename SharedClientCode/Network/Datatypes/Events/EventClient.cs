namespace Duskmere;

/// <summary>One episode of a season.</summary>
public sealed class EventClient
{
    public string Name { get; set; } = null!;

    /// <summary>Event points that unlock the episode.</summary>
    public int RequiredPoints { get; set; }

    public string Template { get; set; } = null!;
    public string? Package { get; set; }
    public long StoneUnlockPrice { get; set; }
    public int RequiredConquestFloor { get; set; }
}
