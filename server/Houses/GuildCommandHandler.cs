using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Runs one command for each property of the request that is set.</summary>
internal sealed class GuildCommandHandler : RequestHandler<GuildCommandRequest, GuildCommandResponse>
{
    public override GuildCommandResponse Answer(GuildCommandRequest request, Call call)
    {
        var response = new GuildCommandResponse();
        Residence.LeaveLost(call.Player, call.World);
        if (request.GuildAutoSearch)
            response.SearchResults = House.Suggest(call);
        else if (request.GuildNameSearch is { } text)
            response.SearchResults = House.Search(text, call);
        else if (request.GuildCreateName is { } name)
            House.Found(name, call);
        else if (request.GuildJoin is { } open)
            House.Join(open, call);
        else if (request.GuildApply is { } closed)
            House.Apply(closed, call);
        else
            AnswerMember(request, House.Of(call.Player.ProfileSeen.Gid, call.World) ?? throw new Refusal(APIExceptionConstants.NOT_IN_GUILD), response, call);
        response.GID = call.Player.ProfileSeen.Gid;
        return response;
    }

    private static void AnswerMember(GuildCommandRequest request, GuildIncidental house, GuildCommandResponse response, Call call)
    {
        var book = HouseBook.Of(house.Gid!, call.World);
        if (request.GuildLogin)
            LogIn(house, response, call);
        if (request.GuildQuit)
        {
            // The commands below are for members only.
            SeekHouse.MoveOut(call.Player.Uid, call.World, call.Now);
            return;
        }
        if (request.GuildKick is { } thrownOut)
            HouseOffice.Kick(thrownOut, house, call);
        if (request.GuildUpdateSettings is { } change)
            HouseOffice.Update(change, house, call);
        if (request.GuildApplicationApprove is { } welcome)
            response.GuildApproveFailed = !HouseOffice.Approve(welcome, house, call);
        if (request.GuildApplicationReject is { } unwelcome)
            HouseOffice.Reject(unwelcome, house, call);
        if (request.GuildApplicationList)
            response.Applications = HouseOffice.RoleOf(house, call).CanApprove() ? HouseOffice.ReviewApplicants(house, book, call) : [];
        if (request.GuildOverthrowCheck)
            response.OverthrowRole = HouseOffice.OverthrowRole(house, call);
        if (request.GuildOverthrow)
            HouseOffice.Overthrow(house, call);
        if (request.GuildFishAndCatsCheck)
            (response.Fish, response.Cats) = (book.Fish, [.. book.Cats.Where(x => Cats.IsHere(x, call.Now))]);
        if (request.FishCharacter is { } character)
            response.FishCaught = Fish(character, house, book, call);
        if (request.SpotCat is { } cat)
            response.PayoutGiven = Cats.Spot(cat, book, call);
        if (request.ClaimGifts)
            response.PayoutGiven = Cats.ClaimGifts(call);
        if (request.GiftsList)
            response.GuildGifts = CatDiary.Of(call.Player.Uid, call.World).Gifts;
        if (request.GuildGiftSend)
            SendGift(house, book, call);
        if (request.GuildGiftDetails)
        {
            response.FishCaughtToday = book.CaughtOn(call.Player.Today);
            response.GuildGiftSendEnabled = HouseGift.CanSend(book, call.Player, call);
            response.GuildGiftClaimEnabled = HouseGift.CanClaim(book, call.Player);
            response.GuildGiftTaken = HouseGift.HasClaimed(book, call.Player);
            response.GMTOffset = call.Content.Shards[call.Player.ProfileSeen.Shard].DailyActivityTimeOffset;
        }
    }

    private static void LogIn(GuildIncidental house, GuildCommandResponse response, Call call)
    {
        var player = call.Player;
        response.TimeUntilNextLogin = call.NextDay - call.Now;
        response.DidLogin = player.Done(Deed.VisitGuild, Period.Day) == 0;
        if (!response.DidLogin)
            return;
        player.Did(Deed.VisitGuild);
        player.Add(Stock.Currencies, Constants.GOLD, player.Rank * HouseRules.Of(call.Content).GoldPerRank);
        house.Xp += HouseRules.Of(call.Content).LoginExp;
        Residence.Save(house, call.World);
    }

    private static string Fish(string character, GuildIncidental house, HouseBook book, Call call)
    {
        var (player, rules) = (call.Player, HouseRules.Of(call.Content));
        if (!call.World.All<MonsterInstance>(player.Uid).Keys.Any(x => call.Content.Catalogues.Get<Monster>(x)?.CharacterName == character))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (CommonUtils.IsWaiting(player.Profile.NextFish, call.Now, rules.SecondsPerFish))
            throw new Refusal(APIExceptionConstants.ALREADY_FISHED_TODAY);
        var fish = call.Content.Catalogues.Get<HouseFish>(rules.DrawFish(call.Chance))!;
        book.Catch(fish.Name, player.Today, call.Now, rules);
        book.Save(house.Gid!, call.World);
        house.Xp += rules.FishExpPerRarity * fish.Rarity;
        Residence.Save(house, call.World);
        player.Profile.NextFish = call.Now + rules.SecondsPerFish;
        player.Save();
        player.Add(Stock.Tickets, Constants.HOUSE_MEDAL, fish.HouseMedals);
        player.Add(Belonging.Fish, fish.Name, 1);
        player.Add(Stock.CharacterAffinity, character, rules.AffinityPerFish);
        player.Did(Deed.Fish);
        if (fish.Name is "GuildfishMoonfish" or "GuildfishOldBoot")
            Notice.Tell(call, player, fish.Name["Guildfish".Length..]);
        foreach (var member in house.Members!.Keys.Where(x => x != player.Uid))
            Notice.TellOfFish(call, member, fish.Name);
        return fish.Name;
    }

    private static void SendGift(GuildIncidental house, HouseBook book, Call call)
    {
        if (!HouseOffice.RoleOf(house, call).CanGift())
            throw new Refusal(APIExceptionConstants.NOT_ENOUGH_ACCESS);
        HouseGift.SendByOfficer(house.Gid!, book, call);
        book.Save(house.Gid!, call.World);
    }
}
