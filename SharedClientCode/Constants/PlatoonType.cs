namespace Duskmere;

public enum PlatoonType
{
    Main,
    Arena,
    War,
    Raid,
    /// <summary>The number of modes, not one of them.</summary>
    Last,
}
