/*
 * Orders post cards by one criterion per struct: link target, power, rarity, whether they can be
 * equipped, and model type. They compare y with x to put the greater first; only power and rarity
 * turn that round when Ascending is set. Except for the link target, the comparers dereference
 * both cards, so a null card would throw.
 */
namespace Nightlore;

/// <summary>Cards linked to this character first; no order without one.</summary>
public record struct SortPostCardDetailsByLinkTarget(string? LinkTarget) : IComparer<PostCardInstanceDetails>
{
    /// <summary>
    /// A linked card in x against another in y is false against true, thus -1.
    /// </summary>
    public readonly int Compare(PostCardInstanceDetails? x, PostCardInstanceDetails? y) => Matches(y).CompareTo(Matches(x));

    /// <summary>
    /// Without the check for empty, a missing LinkTarget would equal that of cards that have none
    /// and move those to the front.
    /// </summary>
    private readonly bool Matches(PostCardInstanceDetails? card) => !string.IsNullOrEmpty(LinkTarget) && card?.PostCard.LinkTarget == LinkTarget;
}

/// <summary>Strong ones first.</summary>
public readonly record struct SortPostCardDetailsByPower(bool Ascending = false) : IComparer<PostCardInstanceDetails>
{
    public int Compare(PostCardInstanceDetails? x, PostCardInstanceDetails? y) => Ascending ? x!.Power.CompareTo(y!.Power) : y!.Power.CompareTo(x!.Power);
}

/// <summary>Rare ones first.</summary>
public readonly record struct SortPostCardDetailsByRarity(bool Ascending = false) : IComparer<PostCardInstanceDetails>
{
    public int Compare(PostCardInstanceDetails? x, PostCardInstanceDetails? y) => Ascending ? x!.Rarity.CompareTo(y!.Rarity) : y!.Rarity.CompareTo(x!.Rarity);
}

/// <summary>What the character can wear comes first, in either direction.</summary>
public readonly record struct SortPostCardDetailsByCanEquip(bool Ascending = false) : IComparer<PostCardInstanceDetails>
{
    public int Compare(PostCardInstanceDetails? x, PostCardInstanceDetails? y) => y!.CanEquip.CompareTo(x!.CanEquip);
}

/// <summary>Backwards by name, in either direction.</summary>
public readonly record struct SortPostCardDetailsByModelType(bool Ascending = false) : IComparer<PostCardInstanceDetails>
{
    /// <summary>
    /// Compares by the current culture, so the order can differ between languages.
    /// </summary>
    public int Compare(PostCardInstanceDetails? x, PostCardInstanceDetails? y) => string.Compare(y!.ModelType, x!.ModelType, StringComparison.CurrentCulture);
}
