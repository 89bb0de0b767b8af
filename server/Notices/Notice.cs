using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Sends notifications about players' successes to everybody on the shard. Their texts are in the table "Notices".</summary>
internal static class Notice
{
    private const int TopPlaces = 3;
    private const int RareFish = 3;

    /// <param name="more">Values for the text's placeholders, after the name.</param>
    public static void Tell(Call call, Player who, string key, params string[] more)
    {
        var notice = new ServerNotification(key, [who.Profile.CustomName ?? "", .. more], who.Uid, utx: call.Now);
        call.Post(Room.Notices(who.Profile.Shard), notice, new StreamPacket { ServerNotification = notice });
    }

    public static void Tell(Call call, Player who, ServerNotificationKeys key, params string[] more) => Tell(call, who, key.ToString(), more);

    /// <summary>Sends a notification to one player, unless this kind is switched off. Players who are offline never get it.</summary>
    public static void TellOne(Call call, string uid, NotificationType kind, string key, params string[] args)
    {
        if (call.FindPlayer(uid)?.Profile is not { } profile || profile.PushBlocks?.GetValueOrDefault(kind) == true || call.World.IsNeighbour(uid))
            return;
        call.Publish(CacheAndStreamConstants.DirectToUserStreamKey(uid), new() { ServerNotification = new(key, [.. args], utx: call.Now) });
    }

    public static void TellOfFish(Call call, string uid, string fish) =>
        TellOne(call, uid,
            call.Content.Catalogues.Get<HouseFish>(fish)?.Rarity >= RareFish ? NotificationType.RareFish : NotificationType.NewFish, "NewFish", fish);

    /// <summary>Sends a notification about a rare guest, or one about several at once.</summary>
    public static void TellOfGuests(Call call, Player who, IEnumerable<string> won)
    {
        var rare = won.Where(x => IsRare(x, call)).ToArray();
        if (rare.Length > 1)
            Tell(call, who, ServerNotificationKeys.EarthquakeFormatKey);
        else if (rare.Length == 1)
            TellOfGuest(call, who, rare[0]);
    }

    public static void TellOfGuest(Call call, Player who, string guest) => Tell(call, who, $"Guest{call.Chance.Next(2)}", guest);

    public static void TellIfAwake(Call call, Player who, MonsterInstance character, int before)
    {
        if (before < Tables.MAX_AWAKENING && character.Awakening >= Tables.MAX_AWAKENING)
            Tell(call, who, ServerNotificationKeys.FullyAwakenFormatKey, character.ModelType);
    }

    /// <param name="before">The winner's rank before the fight; null before the first one.</param>
    public static void TellOfPlace(Call call, Player winner, Player loser, int? before)
    {
        if (call.World.RankIn(Arena.ListOf(winner), winner.Uid) is { } place and <= TopPlaces && !(before <= place))
            Tell(call, winner, ServerNotificationKeys.ArenaTopSwapFormatKey, loser.Profile.CustomName ?? "", $"{place}");
    }

    public static void TellOfNight(Call call, IEnumerable<Place> ladder)
    {
        foreach (var (place, index) in ladder.Take(TopPlaces).Select(static (x, i) => (x, i)).Reverse())
        {
            if (call.FindPlayer(place.Member) is { } winner)
                Tell(call, winner, ServerNotificationKeys.ArenaDayWinPlaceFormatKey, $"{index + 1}");
        }
    }

    private static bool IsRare(string guest, Call call) => call.Content.Catalogues.Get<Monster>(guest)?.Rarity == MonsterRarity.SSR;
}
