using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Buttons that a player's row may offer.</summary>
[Flags]
public enum FriendActionType
{
    None = 0,
    DirectMessage = 1,
    Ask = 2,
    AcceptRequest = 4,
    RejectRequest = 8,
    Blocked = 16,
}

/// <summary>A player's row in a list.</summary>
public sealed class FriendDetails(IModelMultiContainerProvider? cacheContainer)
{
    private Monster? favoriteMob;

    public UserDataIncidental? User { get; init; }
    public GuildIncidental? Guild { get; init; }
    public FriendsService? FriendService { get; init; }
    public FriendActionType ActionType { get; init; }
    public long TotalPower { get; init; }
    public Dictionary<string, long> MobPowers { get; init; } = [];
    public bool IsBlocked { get; set; }
    public bool IsFriend { get; set; }
    public bool IsLeader { get; set; }

    public string Uid => User?.Uid ?? "";
    public string Gid => Guild?.Gid ?? "";
    public string Name => User?.CustomName ?? "";
    public string House => Guild?.Name ?? "";
    public string Message => User?.CustomMessage ?? "";
    public long Exp => User?.Exp ?? 0;
    public long Rank => Tables.HeroLevel(Exp);
    public string Favorite => User?.Favorite ?? Constants.DEFAULT_FAVORITE;
    public string IconAddress => $"Thumbnails/{Favorite}.png[Square]";

    public Monster? FavoriteMob
    {
        get
        {
            if (favoriteMob?.Name != Favorite)
                favoriteMob = cacheContainer?.Get<Monster>(Favorite) ?? cacheContainer?.Get<Monster>(Constants.DEFAULT_FAVORITE);
            return favoriteMob;
        }
    }

    public MonsterRarity FavoriteMobRarity => FavoriteMob?.Rarity ?? default;
}
