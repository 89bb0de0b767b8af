namespace Duskmere;

public sealed class RelationshipsResponse : GameResponse
{
    public long Refresh { get; set; }
    public List<RelationshipClient>? Relationships { get; set; }
    public PackagePayout? Payout { get; set; }
    public RelationshipBuffs? Buffs { get; set; }
}
