using Duskmere;

namespace Nightlore;

/// <summary>A message as its row shows it. Each change creates a new record.</summary>
public sealed record ChatMessageViewModel(ChatMessage Message, ChatVariable? Variable)
{
    public bool IsOwn { get; init; }
    public bool UserLiked { get; init; }

    /// <summary>Whether the player has claimed a share of the gift.</summary>
    public bool UserClaimedGift { get; init; }

    /// <summary>The room that shows the message. The house's own room leaves out the house's name.</summary>
    public ChatRoomType ActiveChatRoom { get; init; }
    public string LocalizedGuildRole { get; init; } = "";
    public string ShardName { get; init; } = "";

    /// <summary>Text of a system message in the player's language.</summary>
    public string? LocalizedBody { get; init; }
    public LocalMessageStatus Status { get; init; } = LocalMessageStatus.Sent;

    public string Id => Message.Id;
    public string Body => LocalizedBody ?? Message.ChatBody ?? "";
    public long Utx => Message.Utx;
    public string StampAsset => $"stamp_{Message.StickerID}";
    public string IconAddress => $"Thumbnails/{Message.Favorite ?? Constants.DEFAULT_FAVORITE}.png[Square]";
    public bool IsPlainMessage => Message.ChatBody is not null;
    public bool IsLocalizedMessage => Message.ChatBodyLocalizationKey is not null;
    public bool IsSticker => Message.StickerID > 0;
    public bool IsGift => Message.GiveStonesAmount > 0;
    public int GiftSize => Message.GiveStonesAmount;

    /// <summary>Whether it is the house's daily gift, which every member can claim.</summary>
    public bool IsHouseGift => Gift?.GuildMode == true;
    public int RemainingGifts => Gift?.GiftsLeft ?? 0;
    public bool GiftAllClaimed => Gift is { } gift && (gift.Takers?.Count ?? 0) == gift.MaxTakers;
    public bool UserClaimedOrGiftAllClaimed => UserClaimedGift || GiftAllClaimed;
    public bool CanClaimGift => IsHouseGift ? IsHouseGiftWaiting : IsGift && !IsOwn && !UserClaimedOrGiftAllClaimed;

    /// <summary>Whether it is today's gift and the player hasn't claimed it.</summary>
    public bool IsHouseGiftWaiting { get; init; }
    public string? FrameAddress => Message.Banner > 0 ? $"chatframe_{Message.Banner}" : null;
    public bool HasBadge => Message.Badge > 0;
    public string? ClusterArenaOldTierBadgeAddress => HasBadge ? $"ArenaBadge{Message.Badge}" : null;
    public bool IsSystemMessage => Message.Source == ChatConstants.SYSTEM_SOURCE;
    public bool CanLike => !IsSystemMessage;
    public int LikesCount => Variable?.Likes?.Count ?? 0;
    public bool HasLikes => LikesCount > 0;
    public bool Sent => Status == LocalMessageStatus.Sending;
    public bool Delivered => Status == LocalMessageStatus.Sent;
    public bool Errored => Status == LocalMessageStatus.Error;

    /// <summary>The author's house, role and shard, without those that are clear from the chat room.</summary>
    public string Origin
    {
        get
        {
            if (IsSystemMessage)
                return "";
            var isInHouse = ActiveChatRoom is ChatRoomType.Guild or ChatRoomType.GuildPrivate;
            string?[] parts = [isInHouse ? null : Message.GuildName, Message.GuildName is null ? null : LocalizedGuildRole,
                ActiveChatRoom == ChatRoomType.Cluster ? ShardName : null];
            return string.Join(" · ", parts.Where(static x => x is { Length: > 0 }));
        }
    }

    private GiveStonesData? Gift => Variable?.GiveStonesData;

    /// <summary>Takes a newer state of likes and gifts.</summary>
    public ChatMessageViewModel With(ChatVariable variable, string uid) => Variable?.Version >= variable.Version ? this : this with
    {
        Variable = variable,
        UserLiked = variable.Likes?.Contains(uid) == true,
        UserClaimedGift = variable.GiveStonesData?.Takers?.Contains(uid) == true,
    };
}
