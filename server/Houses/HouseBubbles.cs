using Duskmere;

namespace Nightlore.Server;

/// <summary>The red dots of the player's house.</summary>
internal static class HouseBubbles
{
    public static void Tell(SyncResponse response, Call call)
    {
        var player = call.Player;
        if (player.HouseSeen is not { } house)
            return;
        var (member, book, cats) = (house.Members![player.Uid], call.World.See<HouseBook>(house.Gid!) ?? new(), player.Seen<CatDiary>());
        response.GuildLogin = player.Done(Deed.VisitGuild, Period.Day) == 0;
        response.CatGifts = cats.Gifts.Count;
        response.CatsToSpot = book.Cats.Count(x => Cats.IsHere(x, call.Now) && !cats.Bounties.ContainsKey(x.Name!));
        response.CanSendGift = member.Role.CanGift() && HouseGift.CanSend(book, player, call);
        response.HouseGift = HouseGift.CanClaim(book, player);
        response.RaidAttempts = RaidFight.WinsLeft(call);
        response.GuildApplicants = member.Role.CanApprove() && book.Applicants.Count > 0;
    }
}
