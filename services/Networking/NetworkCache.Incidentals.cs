using Duskmere;

namespace Nightlore;

public sealed partial class NetworkCache
{
    private void CacheCollectionIncidentals(GameResponse response)
    {
        var news = response.Incidentals;
        var soon = Expiry();
        cachedMobs.Store(news.Mobs, ExpiryOf);
        cachedPostCards.Store(news.PostCards, ExpiryOf);
        cachedSpirits.Store(news.Spirits, ExpiryOf);
        cachedAccessories.Store(news.Accessories, ExpiryOf);
        cachedSubAccessories.Store(news.SubAccessories, ExpiryOf);
        foreach (var deleted in news.DeletedThings ?? [])
        {
            if (deleted.IsValid())
                Forget(deleted.Name!, deleted.Uid!, deleted.SK!);
        }

        // The server reports every change of the player's own things, but not of other players' things: those expire soon.
        long ExpiryOf(string owner) => owner == ownUid ? long.MaxValue : soon;
    }

    private void Forget(string kind, string owner, string id)
    {
        switch (kind)
        {
            case "MonsterItem": cachedMobs.Remove(owner, id); break;
            case "PostCardItem": cachedPostCards.Remove(owner, id); break;
            case "SpiritItem": cachedSpirits.Remove(owner, id); break;
            case "AccessoryItem": cachedAccessories.Remove(owner, id); break;
            case "SubAccessoryItem": cachedSubAccessories.Remove(owner, id); break;
        }
    }

    /// <summary>Writes names and ids into the things themselves, because the server sends them only as keys.</summary>
    private static void AssignModelCollectionIncidentals(GameResponse response)
    {
        var news = response.Incidentals;
        foreach (var (name, mob) in All(news.Mobs))
        {
            mob.ModelType = name;
            if (mob.MainAccessory is { ID: null } accessory)
                accessory.ID = accessory.ModelType;
            foreach (var worn in mob.SubAccessories ?? [])
            {
                if (worn is { ID: null })
                    worn.ID = worn.ModelType;
            }
        }
        foreach (var (name, postCard) in All(news.PostCards))
            postCard.ModelType = name;
        foreach (var (id, accessory) in All(news.Accessories))
            accessory.ID = id;
        foreach (var (id, subAccessory) in All(news.SubAccessories))
            subAccessory.ID = id;
        foreach (var (id, spirit) in All(news.Spirits))
            spirit.ID = id;

        static IEnumerable<KeyValuePair<string, T>> All<T>(Dictionary<string, Dictionary<string, T>>? items) => items?.Values.SelectMany(x => x) ?? [];
    }

    private void CacheUserIncidentals(GameResponse response)
    {
        var expiry = Expiry();
        // The server tells every change of the player's own power.
        if (ownUid is not null && response.Incidentals.TotalPower is { } power)
            cachedUserPowers[ownUid] = (power, expiry);
        if (response is FriendResponse friends)
            Keep(friends.TotalPowers, cachedUserPowers, expiry);
        foreach (var user in response.Incidentals.Users ?? [])
            cachedUsers[user.Uid!] = (user, expiry);
        if (response is not UserDataResponse users)
            return;
        Keep(users.TotalPowers, cachedUserPowers, expiry);
        Keep(users.MobPowers, cachedUserMobPowers, expiry);
        Keep(users.OwnedCharactersCount, cachedUserOwnedCharactersCount, expiry);
    }

    private void CacheGuildIncidentals(GameResponse response)
    {
        foreach (var guild in response.Incidentals.Guilds ?? [])
            cachedGuilds[guild.Gid!] = (guild, Expiry());
    }

    private void CachePackageIncidentals(GameResponse response)
    {
        foreach (var (name, payout) in response.Incidentals.Packages ?? [])
            cachedPackages[name] = payout;
    }

    private static void Keep<T>(Dictionary<string, T>? values, Dictionary<string, (T, long)> cache, long expiry)
    {
        foreach (var (uid, value) in values ?? [])
            cache[uid] = (value, expiry);
    }

    private static long Expiry() => CommonUtils.UnixTimeSeconds() + Lifetime;
}
