using Duskmere;

namespace Nightlore.Server;

/// <summary>Short conversations with characters on the campus: each once, and a few a day.</summary>
internal sealed partial class CampusBook
{
    private const string Talks = "CampusTalks";
    private const string Present = "CampusTalk";
    private const int TalksPerDay = 3;
    private const int MostFavorites = 6;

    public PackagePayout Listen(string character)
    {
        if (!Data.CharacterConversations!.TryGetValue(character, out var talk))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        player.Use(Talks, TalksPerDay, Period.Day);
        Heard(character)[talk] = true;
        return call.Give(Present);
    }

    /// <summary>Characters of members of the same house, then of friends, then of the strongest neighbours.</summary>
    public Dictionary<string, string> FavoritesOfOthers()
    {
        var housemates = House.Of(player.ProfileSeen.Gid, call.World)?.Members?.Keys ?? Enumerable.Empty<string>();
        var friends = Friendships.Of(player.Uid, call.World).Friends.Select(static x => x.Uid!);
        var neighbours = call.World.Top(Standings.In(player.ProfileSeen.Shard, Standing.Neighbours), MostFavorites * 2).Select(static x => x.Member);
        var favorites = new Dictionary<string, string>();
        foreach (var uid in housemates.Concat(friends).Concat(neighbours).Where(x => x != player.Uid))
        {
            if (favorites.Count == MostFavorites)
                break;
            if (call.World.Find<UserDataIncidental>(uid) is { Favorite: { } favorite and not Constants.DEFAULT_FAVORITE, CustomName: { Length: > 0 } name }
                && call.Content.Catalogues.Get<Brindle.Battle.Monster>(favorite)?.CharacterName is { } character)
                favorites.TryAdd(character, name);
        }
        return favorites;
    }

    private void OfferTalks()
    {
        var people = call.World.All<Brindle.Battle.MonsterInstance>(player.Uid).Keys.Select(x => call.Content.Catalogues.Get<Brindle.Battle.Monster>(x)?.CharacterName).ToHashSet();
        var left = TalksPerDay - player.Used(Talks, Period.Day);
        Data.CharacterConversations = rules.Conversations
            .Where(x => people.Contains(x.Character))
            .Select(x => (x.Character, Next: Array.IndexOf(Heard(x.Character), false, 0, Math.Min(x.Count, CampusUtils.CONVERSATIONS_PER_CHAR))))
            .Where(x => x.Next >= 0)
            .Take(left)
            .ToDictionary(x => x.Character, x => x.Next);
    }

    private bool[] Heard(string character)
    {
        var claimed = Data.CharacterConvoClaimed ??= [];
        return claimed.TryGetValue(character, out var heard) ? heard : claimed[character] = new bool[CampusUtils.CONVERSATIONS_PER_CHAR];
    }
}
