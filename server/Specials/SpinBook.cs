namespace Nightlore.Server;

/// <summary>How often a player has spun in one special.</summary>
public sealed class SpinBook
{
    /// <summary>Ever.</summary>
    public int Level { get; set; }

    /// <summary>Since the last reset, or since the highest bonus.</summary>
    public int ResettingLevel { get; set; }

    /// <summary>In Unix seconds.</summary>
    public long ResetAt { get; set; }

    public void BringUpTo(long now, long nextReset)
    {
        if (now >= ResetAt)
            ResettingLevel = 0;
        // A reset in the far future was set by a wrong clock, and comes with the next one.
        if (now >= ResetAt || ResetAt > nextReset)
            ResetAt = nextReset;
    }
}
