/*
 * Gives senders of notification messages and the code that reads flags one common spelling.
 * NotificationBubbleServiceBase compares flags by their exact text and needs no list of known
 * names, so a constant here has no effect until something raises it. ExchangeShopFlags bundles
 * flags for calls that take several, such as Any or MarkViewed.
 */
namespace Brindle;

/// <summary>Names of flags for things that wait for the player. Any other text may be a flag too; that of a shop is the shop's name.</summary>
public static class NotificationFlags
{
    /// <summary>
    /// The text is the constant's own name, so renaming a constant changes the flag. Flags authored
    /// on a NotificationDot are plain strings and don't follow such a rename. Other assemblies hold
    /// a const's value from their own build and must be rebuilt as well.
    /// </summary>
    public const string VipDailyChest = nameof(VipDailyChest);
    public const string VipDeals = nameof(VipDeals);
    public const string BannerChests = nameof(BannerChests);
    public const string PendingFriends = nameof(PendingFriends);
    public const string GuildLogin = nameof(GuildLogin);
    public const string RaidAttempts = nameof(RaidAttempts);
    public const string CatGifts = nameof(CatGifts);
    public const string CanSendGift = nameof(CanSendGift);
    public const string HouseGift = nameof(HouseGift);
    public const string CatsToSpot = nameof(CatsToSpot);
    public const string ConquestInvestigate = nameof(ConquestInvestigate);
    public const string Arena = nameof(Arena);
    public const string FreeCamp = nameof(FreeCamp);
    public const string CampusReport = nameof(CampusReport);
    public const string CampusBuild = nameof(CampusBuild);
    public const string CampusAssign = nameof(CampusAssign);
    public const string CanFish = nameof(CanFish);
    public const string CampusAfk = nameof(CampusAfk);
    public const string CampusMilestone = nameof(CampusMilestone);
    public const string SpecialsClaim = nameof(SpecialsClaim);
    public const string GuildApplicants = nameof(GuildApplicants);
    public const string GuildWarFightPhase = nameof(GuildWarFightPhase);
    public const string ClusterWarFightPhase = nameof(ClusterWarFightPhase);
    public const string AccessoryExchange = nameof(AccessoryExchange);
    public const string Mailbox = nameof(Mailbox);
    public const string Missions = nameof(Missions);
    public const string Platoons = nameof(Platoons);
    public const string Relationships = nameof(Relationships);
    public const string StoryEvent = nameof(StoryEvent);
    /// <summary>
    /// Separate from PersonalStoryMilestoneReward despite the shared beginning: clearing one leaves
    /// the other raised.
    /// </summary>
    public const string PersonalStory = nameof(PersonalStory);
    public const string PersonalStoryMilestoneReward = nameof(PersonalStoryMilestoneReward);
    public const string Training = nameof(Training);
    public const string ChatUnread = nameof(ChatUnread);
    public const string GuildBulletin = nameof(GuildBulletin);
    public const string Bag = nameof(Bag);

    /// <summary>The flags of exchange shops.</summary>
    public static readonly IReadOnlyList<string> ExchangeShopFlags = [AccessoryExchange];
}
