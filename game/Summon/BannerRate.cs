using Brindle.Battle;

namespace Nightlore;

/// <summary>How likely a guest is. Sorted by featured guests first, then rarity, odds and name.</summary>
/// <param name="rate">The probability, from 0 to 1.</param>
/// <param name="arrange">Higher values come first.</param>
public abstract class BannerRate(float rate, int arrange) : IComparable<BannerRate>
{
    public float Rate => rate;
    public int Arrange => arrange;
    public float RatePercent => rate * 100;
    public abstract Model Model { get; }
    public abstract MonsterRarity Rarity { get; }
    public virtual string Name => Model.Name;
    public string NameKey => Model.NameKey;

    public int CompareTo(BannerRate? other)
    {
        if (other is null)
            return 1;
        if (other.Arrange != Arrange)
            return other.Arrange.CompareTo(Arrange);
        return other.Rate != Rate ? other.Rate.CompareTo(Rate) : string.Compare(Name, other.Name, StringComparison.CurrentCulture);
    }
}

public sealed class MonsterBannerRate(Monster monster, float rate, int arrange) : BannerRate(rate, arrange)
{
    public Monster Monster => monster;
    public override Model Model => monster;
    public override MonsterRarity Rarity => monster.Rarity;
}

public sealed class PostCardBannerRate(PostCard postCard, float rate, int arrange) : BannerRate(rate, arrange)
{
    public PostCard PostCard => postCard;
    public override Model Model => postCard;
    public override MonsterRarity Rarity => postCard.Rarity;
}
