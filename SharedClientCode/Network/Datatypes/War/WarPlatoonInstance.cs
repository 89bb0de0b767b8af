/*
 * Tracks where a platoon stands and how often it fell. TakeDeath moves it on after a defeat,
 * Remaining tells what is left, and Copy with Equals lets two states be compared.
 */
using System.Text.Json.Serialization;

namespace Duskmere;

/// <summary>One platoon's standing in a war.</summary>
public sealed class WarPlatoonInstance
{
    public string Platoon { get; set; } = null!;
    public string? InCastle { get; set; }
    public int Deaths { get; set; }

    /// <summary>Since the platoon last entered a castle.</summary>
    public int Battles { get; set; }

    /// <summary>Since the platoon last entered a castle.</summary>
    public int Kills { get; set; }

    /// <summary>
    /// Never below 0: with a limit of 3, one death leaves 2 and four leave 0.
    /// </summary>
    [JsonIgnore]
    public int Remaining => Math.Max(Constants.WAR_MAX_DEATHS - Deaths, 0);

    /// <summary>
    /// Deaths last for the war, while the counters belong to one stay in a castle and restart.
    /// </summary>
    public void TakeDeath()
    {
        InCastle = null;
        Deaths++;
        Battles = 0;
        Kills = 0;
    }

    /// <summary>
    /// A shallow copy is independent, as the fields are numbers and immutable strings.
    /// </summary>
    public WarPlatoonInstance Copy() => (WarPlatoonInstance)MemberwiseClone();

    /// <summary>
    /// Compares every stored member; a new one must be added here and in Copy's users' hash below.
    /// </summary>
    public override bool Equals(object? obj) =>
        obj is WarPlatoonInstance other
        && Platoon == other.Platoon
        && InCastle == other.InCastle
        && Deaths == other.Deaths
        && Battles == other.Battles
        && Kills == other.Kills;

    /// <summary>
    /// Built from changeable values, so don't alter an instance while it is a key in a hash
    /// collection.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(Platoon, InCastle, Deaths, Battles, Kills);
}
