using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>The running event, and how far the player has come in it. Points open its episodes.</summary>
public sealed partial class ActiveEventFamilyDetails(EventFamilyClient client) : EventFamilyDetails(client, null, null)
{
    /// <summary>Negative until the server has sent the points.</summary>
    [ObservableProperty] private long currentPoints = -1;

    /// <summary>The highest one that was won.</summary>
    [ObservableProperty] private long storyFloor;
    [ObservableProperty] private long storyCurrency;

    /// <summary>Stamina for the next floor, and for several at once.</summary>
    [ObservableProperty] private int staminaCosts;
    [ObservableProperty] private int staminaCostsMultiple;
    [ObservableProperty] private HashSet<int>? pointsRewardsClaimed;

    /// <summary>Points to the package that they earn.</summary>
    public Dictionary<int, string> PointRewards => Client.PointRewards ?? [];

    /// <summary>Earned, and not taken yet.</summary>
    public bool HasReadyRewards => PointRewards.Keys.Any(x => x <= CurrentPoints && PointsRewardsClaimed?.Contains(x) != true);
    public List<string> FeaturedRewards => Client.FeaturedRewards ?? [];
    public List<string> RaidChibis => Client.RaidChibis ?? [];
    public string? RaidPackage => Client.RaidPackage;
    public Dictionary<int, string> PointPayouts => Client.PointPayouts ?? [];
    public bool IsPlayable => CommonUtils.UnixTimeSeconds() < SoftStop;
    public Dictionary<string, StoryEventStatContribution> CharBonuses => Client.CharBonuses ?? [];
    public Dictionary<string, StoryEventStatContribution> PostCardBonuses => Client.PostCardBonuses ?? [];

    /// <summary>A fraction: 0.1 is a tenth more.</summary>
    public float MaxBonusPercent => CharBonuses.Values.Concat(PostCardBonuses.Values)
        .Where(static x => !x.IsBonusFixed && x.BonusValues.Count > 0).Select(static x => x.BonusValues[^1]).DefaultIfEmpty().Max();

    public static ActiveEventFamilyDetails? GenerateDetails(EventsResponse response) => response.ActiveEventFamily is not { } family ? null : new(family)
    {
        CurrentPoints = response.ActiveEventPoints,
        StoryFloor = response.ActiveEventFloor,
        StoryCurrency = response.ActiveEventCurrency,
        PointsRewardsClaimed = response.PointsRewardsClaimed,
    };

    public ActiveEventFamilyDetails Copy() => new(Client)
    {
        CurrentPoints = CurrentPoints,
        StoryFloor = StoryFloor,
        StoryCurrency = StoryCurrency,
        StaminaCosts = StaminaCosts,
        StaminaCostsMultiple = StaminaCostsMultiple,
        PointsRewardsClaimed = PointsRewardsClaimed,
    };

    /// <summary>The characters and postcards that help in this event, in this order.</summary>
    public List<BonusItemData> BonusMobs(IModelMultiContainerProvider? catalogue, INLInventoryProvider inventory)
    {
        var rows = new List<BonusItemData>();
        foreach (var (name, bonus) in CharBonuses)
        {
            if (catalogue?.Get<Monster>(name) is { } monster)
                rows.Add(new(monster, bonus, Awakenings(name), Awakenings(name) >= 1 || inventory.TryGetMonster(name, out _), InventoryCategory.Mobs));
        }
        foreach (var (name, bonus) in PostCardBonuses)
        {
            if (catalogue?.Get<PostCard>(name) is { } postCard)
                rows.Add(new(postCard, bonus, Awakenings(name), Awakenings(name) >= 1 || IsOwned(name), InventoryCategory.PostCards));
        }
        return rows;

        long Awakenings(string name) => inventory.GetAmount(InventoryCategory.Awks, name);

        // A postcard counts whichever character wears it.
        bool IsOwned(string postCard) => inventory.GetAmount(InventoryOwnershipKey.CreatePostCard(postCard, awakenings: false, awkTokens: false)) > 0;
    }
}
