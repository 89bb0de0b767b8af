using Duskmere;

namespace Nightlore;

/// <summary>A message as its row shows it. A change makes a new one.</summary>
public sealed record ChatMessageViewModel(ChatMessage Message, ChatVariable? Variable)
{
    public bool IsOwn { get; init; }
    public bool UserLiked { get; init; }

    /// <summary>The player has taken stones from the gift.</summary>
    public bool UserClaimedGift { get; init; }

    /// <summary>Where it is shown: in one's own house nobody needs to be told whose it is.</summary>
    public ChatRoomType ActiveChatRoom { get; init; }
    public string LocalizedGuildRole { get; init; } = "";
    public string ShardName { get; init; } = "";

    /// <summary>What the school says, in the player's language.</summary>
    public string? LocalizedBody { get; init; }
    public LocalMessageStatus Status { get; init; } = LocalMessageStatus.Sent;

    /// <summary>The castle of which somebody speaks, as "Table/Entry".</summary>
    public string? Castle => Message is { ChatBodyLocalizationKey: null, ChatBodyLocalizedArgTables: ["War"], ChatBodyLocalizedArgs: [var castle] } ? $"War/{castle}" : null;
    public bool HasCastle => Castle is not null;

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

    /// <summary>There is one for everybody who lives there, and its stones aren't counted.</summary>
    public bool IsHouseGift => Gift?.GuildMode == true;
    public int RemainingGifts => Gift?.GiftsLeft ?? 0;
    public bool GiftAllClaimed => Gift is { } gift && (gift.Takers?.Count ?? 0) == gift.MaxTakers;
    public bool UserClaimedOrGiftAllClaimed => UserClaimedGift || GiftAllClaimed;
    public bool CanClaimGift => IsHouseGift ? IsHouseGiftWaiting : IsGift && !IsOwn && !UserClaimedOrGiftAllClaimed;

    /// <summary>It is today's, and the player has not taken it yet.</summary>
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

    /// <summary>House, office and academy, as far as the room doesn't say so already.</summary>
    public string Origin
    {
        get
        {
            if (IsSystemMessage)
                return "";
            var isInHouse = ActiveChatRoom is ChatRoomType.Guild or ChatRoomType.GuildPrivate;
            string?[] parts = [isInHouse ? null : Message.GuildName, Message.GuildName is null ? null : LocalizedGuildRole, ActiveChatRoom == ChatRoomType.Cluster ? ShardName : null];
            return string.Join(" · ", parts.Where(static x => x is { Length: > 0 }));
        }
    }

    private GiveStonesData? Gift => Variable?.GiveStonesData;

    /// <summary>The newer state counts.</summary>
    public ChatMessageViewModel With(ChatVariable variable, string uid) => Variable?.Version >= variable.Version ? this : this with
    {
        Variable = variable,
        UserLiked = variable.Likes?.Contains(uid) == true,
        UserClaimedGift = variable.GiveStonesData?.Takers?.Contains(uid) == true,
    };
}
