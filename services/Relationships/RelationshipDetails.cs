using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A relationship as screens show it: who belongs to it, how far they are, and what it gives.</summary>
public sealed class RelationshipDetails
{
    private const int Bulbs = 5;

    public RelationshipDetails(RelationshipClient client, bool completed, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory)
    {
        (Client, Completed, Rank) = (client, completed, inventory.GetAmount("Player", "Rank"));
        foreach (var name in client.Mobs ?? [])
        {
            var isOwned = IsOwned(name, inventory);
            var awakenings = isOwned ? inventory.GetAmount(InventoryOwnershipKey.CreateMobOrPostCard(name, awakenings: true, awkTokens: true)) - 1 : 0;
            switch (catalogue.Find(name))
            {
                case Monster character: Items.Add(new(character, Math.Max(awakenings, 0), isOwned, "Mobs")); break;
                case PostCard postCard: Items.Add(new(postCard, Math.Max(awakenings, 0), isOwned, "PostCards")); break;
            }
        }
    }

    public RelationshipClient Client { get; }
    public bool Completed { get; }
    public long Rank { get; }

    /// <summary>The members whom the catalogues know, with their awakenings.</summary>
    public List<AwakenedItemData> Items { get; } = [];

    public string Name => Client.Name;
    public string LocKey => Client.LocKey;
    public string TextKey => LocKey + "Text";
    public List<string> Mobs => Client.Mobs ?? [];
    public string? Package => Client.Package;

    public bool Claimable => !Completed && Items.TrueForAll(static x => x.Quantity >= Tables.MAX_AWAKENING);
    public bool Locked => !Completed && !Claimable;
    public int AwakenCount => Items.Count(static x => x.Quantity >= Tables.MAX_AWAKENING);
    public int TotalCount => Items.Count;

    /// <summary>1 when all are fully awake; tokens to spare may bring it above that.</summary>
    public float Completeness => Completed ? 1
        : TotalCount == 0 ? 0
        : Items.Where(static x => x.Owned).Sum(static x => x.Quantity + 1) / (float)(TotalCount * (Tables.MAX_AWAKENING + 1));

    /// <summary>How many of the five bulbs on the string shine. Spare tokens of one member don't count for another.</summary>
    public int BulbsLit => Completed || Claimable ? Bulbs
        : Items.Where(static x => x.Owned).Sum(static x => (int)x.Steps + 1) * Bulbs / (TotalCount * (Tables.MAX_AWAKENING + 1));

    public bool HasFlatBonus => Client.Buffs?.FixedBonuses is not null;
    public bool HasRankScaleBonus => Client.Buffs?.RankScaleBonuses is not null;
    public bool HasPercentBonus => Client.Buffs?.PercentBonuses is not null;
    public BattleStats? FlatBonusStat => FirstOf(Client.Buffs?.FixedBonuses);
    public BattleStats? RankScaleBonusesStat => FirstOf(Client.Buffs?.RankScaleBonuses);
    public BattleStats? PercentBonusStat => FirstOf(Client.Buffs?.PercentBonuses);
    public string FlatBonusStatNameKey => FlatBonusStat + "Short";
    public string RankScaleBonusStatNameKey => RankScaleBonusesStat + "Short";
    public string PercentBonusStatNameKey => PercentBonusStat + "Short";
    public long FlatBonusStatValue => FlatBonusStat is { } stat ? Client.Buffs!.FixedBonuses![stat] : 0;
    public int RankScaleBonusStatValue => RankScaleBonusesStat is { } stat ? Client.Buffs!.RankScaleBonuses![stat] : 0;
    public float PercentBonusStatValue => PercentBonusStat is { } stat ? Client.Buffs!.PercentBonuses![stat] : 0;
    public float PercentBonusStatValueDisplay => PercentBonusStatValue * 100;

    public static List<RelationshipDetails> GetDetailsList(
        IEnumerable<RelationshipClient> relationships, IReadOnlyCollection<string>? completed,
        IModelMultiContainerProvider catalogue, INLInventoryProvider inventory) =>
        [.. relationships.Select(x => new RelationshipDetails(x, completed?.Contains(x.Name) == true, catalogue, inventory))];

    /// <summary>Returns only the relationships to which the member belongs.</summary>
    public static List<RelationshipDetails> GetDetailsListForMobOrPostCard(
        string member, IEnumerable<RelationshipClient> relationships, IReadOnlyCollection<string>? completed,
        IModelMultiContainerProvider catalogue, INLInventoryProvider inventory) =>
        GetDetailsList(relationships.Where(x => x.Mobs?.Contains(member) == true), completed, catalogue, inventory);

    /// <summary>True when the player has the character or card itself. Tokens alone don't count.</summary>
    public static bool IsOwned(string member, INLInventoryProvider inventory) =>
        inventory.GetAmount(InventoryOwnershipKey.CreateMobOrPostCard(member, awakenings: false, awkTokens: false)) > 0
        || inventory.TryGetMonster(member, out _) || inventory.TryGetPostCard(member, out _);

    private static BattleStats? FirstOf<T>(Dictionary<BattleStats, T>? bonuses) => bonuses is { Count: > 0 } ? bonuses.First().Key : null;
}
