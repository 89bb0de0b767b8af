using System.Text.Json.Serialization;

namespace Duskmere;

/// <summary>A gift of stones in a chat: each taker claims a share.</summary>
public sealed class GiveStonesData
{
    /// <summary>The smallest share a taker gets.</summary>
    public int Min { get; set; }

    public int MaxTakers { get; set; }
    public int TotalPool { get; set; }

    /// <summary>The largest share a taker gets.</summary>
    public int Max { get; set; }

    public bool GuildMode { get; set; }
    public int GuildParticipants { get; set; }
    public HashSet<string>? Takers { get; set; }
    public string SourceName { get; set; } = null!;

    [JsonIgnore]
    public int GiftsLeft => Math.Max(MaxTakers - (Takers?.Count ?? 0), 0);
}
