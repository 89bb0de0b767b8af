/*
 * Sells summons from a banner and lists past ones. Answer finds an open banner and one of its
 * spins, lets Pay charge for it, draws names by weight and turns them into a payout with Invite.
 * The player's SummonBook holds both the progress toward a guaranteed summon and the history. Pay
 * may lower the progress, and Answer then adds to the book and stores it after the draw. The
 * history handler reads the same book.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Draws guests by the rates that the banner publishes.</summary>
internal sealed class SummonHandler : RequestHandler<SummonRequest, SummonResponse>
{
    public override SummonResponse Answer(SummonRequest request, Call call)
    {
        var player = call.Player;
        if (request.Banner is null || !call.Content.Summons.OpenAt(call.Now).TryGetValue(request.Banner, out var banner)
            || banner.Client.Spins!.ElementAtOrDefault(request.SpinIndex) is not { } spin)
        {
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        }

        var book = call.World.Get<SummonBook>(player.Uid);
        Pay(spin, request.UseTickets, book, player, call.World);
        var guests = banner.Guests(call.Content);
        // The list of guests stays the same between draws, so one spin may win the same name more
        // than once.
        List<string> won = [.. Enumerable.Range(0, spin.Count).Select(_ => call.Chance.Draw(guests, x => x.Weight).Name)];
        // A spin without a goal builds up progress, while one with a goal has already used it up
        // in Pay.
        if (spin.VIPGoal == 0)
            book.Progress += spin.Count;
        book.Write(won, call.Now);
        call.World.Store(player.Uid, book);
        player.Did(Deed.Summon, spin.Count);
        Notice.TellOfGuests(call, player, won);
        var payout = Invite(won, call.Content);
        player.Receive(payout);
        return new() { WonTypes = won, Payout = payout };
    }

    internal static PackagePayout Invite(IEnumerable<string> guests, WorldContent content)
    {
        var payout = new PackagePayout();
        foreach (var name in guests)
        {
            // A name that isn't in the monster catalogue is treated as a postcard.
            if (content.Catalogues.Get<Monster>(name) is null)
                payout.AddPostCards(name);
            else
                payout.AddMob(name);
        }
        return payout;
    }

    private static void Pay(ClientSpin spin, bool withTickets, SummonBook book, Player player, World world)
    {
        if (spin.VIPGoal > 0)
        {
            if (book.Progress < spin.VIPGoal)
                throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
            // Progress above the goal is kept: 130 with a goal of 100 leaves 30.
            book.Progress -= spin.VIPGoal;
            FirstRoll.End(player.Uid, world);
        }
        else if (withTickets)
        {
            if (string.IsNullOrEmpty(spin.TicketSubstitute) || spin.TicketSubstituteCount < 1)
                throw new Refusal(APIExceptionConstants.NOT_ENOUGH_TICKETS);
            player.Pay(new() { Tickets = new() { [spin.TicketSubstitute] = spin.TicketSubstituteCount } });
        }
        else
        {
            // The order decides: another currency than FSTONES is charged as it is, even with
            // PaidStonesOnly set.
            var purse = spin switch
            {
                { Currency: not Constants.FSTONES } => spin.Currency,
                { PaidStonesOnly: true } => Constants.PSTONES,
                _ => Constants.TOTAL_STONES,
            };
            player.Pay(new() { Currency = new() { [purse] = spin.Cost } });
        }
    }
}

internal sealed class SummonHistoryHandler : RequestHandler<SummonHistoryRequest, SummonHistoryResponse>
{
    public override SummonHistoryResponse Answer(SummonHistoryRequest request, Call call) =>
        new() { SpinResults = call.World.Get<SummonBook>(call.Player.Uid).History };
}
