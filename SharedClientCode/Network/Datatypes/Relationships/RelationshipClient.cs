namespace Duskmere;

/// <summary>Characters who belong together, and what that gives.</summary>
public sealed class RelationshipClient
{
    public string Name { get; set; } = null!;
    public string LocKey { get; set; } = null!;
    public List<string>? Mobs { get; set; }
    public RelationshipBuffs? Buffs { get; set; }
    public string? Package { get; set; }
}
