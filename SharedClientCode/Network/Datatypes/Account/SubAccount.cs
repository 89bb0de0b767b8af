/*
 * Sums up one account as plain data. Name and Uid are null until they are set, although their
 * types do not say so.
 */
namespace Duskmere;

/// <summary>A player's account on one shard.</summary>
public sealed class SubAccount
{
    [Secret]
    public string? Clid { get; set; }

    public long Last { get; set; }
    public string Name { get; set; } = null!;
    public string? Favorite { get; set; }
    public long Xp { get; set; }
    public long Created { get; set; }
    public string Uid { get; set; } = null!;
    public Dictionary<ClientVariable, string>? ClientVariables { get; set; }
}
