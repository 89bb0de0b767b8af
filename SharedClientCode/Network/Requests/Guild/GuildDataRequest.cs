namespace Duskmere;

/// <summary>The rows come as <see cref="Incidentals.Guilds"/>.</summary>
public sealed class GuildDataRequest : GameRequest
{
    public List<string>? IDs { get; set; }
    public bool IncludeXp { get; set; }
}
