using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Before a change, the campus is computed until now, because the game spends what it has forecast. A request without changes only reads,
/// so that a player who comes back gets all earnings in one sum.
/// </summary>
internal sealed class CampusHandler : RequestHandler<CampusRequest, CampusResponse>
{
    public override CampusResponse Answer(CampusRequest request, Call call)
    {
        var book = new CampusBook(call.Player, call);
        var response = new CampusResponse();
        if (Changes(request))
        {
            response.Payout = book.Advance();
            Change(request, book, response, call);
        }
        if (request.FFMobs is { } campers)
            book.ChooseCampers(campers);
        if (request.TicketFFs is { } tickets)
            response.Payout = book.CampWithTickets(tickets);
        else if (request.StonesFFTimes != 0)
            response.Payout = book.CampWithStones(request.StonesFFTimes);
        if (Changes(request) || request.FFMobs is not null)
            book.Save();

        response.Campus = book.Campus;
        (response.FFTicketsToday, response.FFStonesToday) = (book.TicketSkipsToday, book.StoneSkipsToday);
        response.LastLevelMilestonePayout = book.Record.LastMilestone;
        response.CatSecondsAccumulated = Math.Max(0, call.Now - book.Record.CatSince);
        return response;
    }

    private static bool Changes(CampusRequest request) =>
        request is { AdvanceTime: true } or { TicketFFs: not null } or { StonesFFTimes: not 0 } or { Build: not null }
            or { Upgrades: not null } or { ReportUpgrades: not null } or { ClassroomAssignments: not null } or { ClaimBuildingLevelPayout: true }
        or { CatTap: true } or { CharacterConversation: not null };

    private static void Change(CampusRequest request, CampusBook book, CampusResponse response, Call call)
    {
        if (request.AdvanceTime)
        {
            call.Player.Did(Deed.VisitCampus);
            response.CatWasSpawned = book.SendCat();
        }
        if (request.Build is { } building)
            book.Build(building);
        if (request.Upgrades is { } levels)
            book.Upgrade(levels);
        if (request.ReportUpgrades is { } reports)
            book.WriteReports(reports);
        if (request.ClassroomAssignments is { } seats)
            book.Seat(seats);
        if (request.CatTap)
            response.Payout = book.TapCat();
        if (request.CharacterConversation is { } character)
            response.ConversationPayout = book.Listen(character);
        if (request.ClaimBuildingLevelPayout)
            response.ClaimedBuildingLevelPayout = book.ClaimMilestones();
    }
}
