using Duskmere;

namespace Nightlore.Server;

/// <summary>What waits for the player in the house.</summary>
internal static class HouseBubbles
{
    public static void Tell(SyncResponse response, Call call)
    {
        var player = call.Player;
        if (House.Of(player.Profile.Gid, call.World) is not { Members: { } members } || !members.TryGetValue(player.Uid, out var member))
            return;
        var book = HouseBook.Of(player.Profile.Gid!, call.World);
        response.GuildLogin = player.Done(Deed.VisitGuild, Period.Day) == 0;
        response.CatGifts = player.Cats.Gifts.Count;
        response.CatsToSpot = book.Cats.Count(x => x.ExitUtx > call.Now && !player.Cats.Bounties.ContainsKey(x.Name!));
        response.CanSendGift = member.Role.CanGift() && HouseGift.CanSend(book, player, call);
        response.GuildApplicants = member.Role.CanApprove() && book.Applicants.Count > 0;
    }
}
