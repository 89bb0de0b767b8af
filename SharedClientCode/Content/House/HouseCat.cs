using Brindle.Battle;

namespace Duskmere;

/// <summary>A kind of cat that visits the guild house.</summary>
public sealed class HouseCat : Model
{
    public int Rarity { get; set; }
    public CatType Type { get; set; }
    public string? FavoriteFish { get; set; }
    public int RetentionHours { get; set; }
    public string? ThanksReward { get; set; }
    public string? BountyReward { get; set; }
    public string? BountyReward2 { get; set; }

    /// <summary>Number of visits to the package that it earns.</summary>
    public Dictionary<int, string>? MilestoneRewards { get; set; }

    /// <summary>Slots that the cat never takes.</summary>
    public List<int>? DisallowedPositions { get; set; }

    /// <summary>Cats of this rarity and above sit on slots of their own, higher up.</summary>
    public const int RARE_CAT_RARITY = 6;

    public const int COMMON_CAT_SLOTS = 3;
    public const int RARE_CAT_SLOTS = 5;

    public string DescriptionKey => Name + "Description";

    public string PersonalityKey => Name + "Personality";

    public string ThumbnailAddress => "TN" + Name;

    public string FavoriteFishThumbnailAddress => "TN" + FavoriteFish;

    public string FavoriteFishNameKey => FavoriteFish + "Name";

    public string TypeKey => Type + "Cat";
}
