namespace Duskmere;

/// <summary>The one command that is set, for the war of a shard or a cluster.</summary>
public sealed class WarCommandRequest : GameRequest
{
    public string? Instance { get; set; }

    /// <summary>Counts the commands that the client has sent.</summary>
    public int CommandIndex { get; set; }

    public WarAssignCommand? AssignCommand { get; set; }
    public WarDeclareCommand? DeclareCommand { get; set; }
    public WarReorderCommand? ReorderCommand { get; set; }
    public bool GetClusterWars { get; set; }

    public override string GetCacheIdentifier() => CacheIdentifierWithFields();
}
