namespace Duskmere;

/// <summary>Categories of push notifications.</summary>
public enum NotificationType
{
    None,
    CampusEarnings,
    Sweepstakes,
    GuildChat,
    GuildNotice,
    GroupChat,
    DirectChat,
    MessageLikes,
    GuildReward,
    ChatGift,
    GuildWar,
    Arena,
    CatArrival,
    NewFish,
    RareFish,
    NewCatBountied,
}
