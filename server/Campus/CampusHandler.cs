using Duskmere;

namespace Nightlore.Server;

internal sealed class CampusHandler : RequestHandler<CampusRequest, CampusResponse>
{
    private const int AmountGroups = 3;

    public override CampusResponse Answer(CampusRequest request, Call call)
    {
        if (request is not { TicketFFs: null, StonesFFTimes: 0, FFMobs: null, Build: null, Upgrades: null, ReportUpgrades: null, ClassroomAssignments: null }
            or { ClaimBuildingLevelPayout: true } or { CatTap: true } or { CharacterConversation: not null })
        {
            throw new UnansweredException("changes of the campus");
        }
        return new() { Campus = call.World.Find<ClientCampus>(call.Player.Uid) ?? CreateEmpty(call.Now) };
    }

    private static ClientCampus CreateEmpty(long now) => new()
    {
        Capital = new float[AmountGroups],
        Inspiration = new float[AmountGroups],
        LastUpdateUTX = now,
        Campus = new() { Classrooms = [], Playrooms = [], Objects = [], Reports = [], CharacterConvoClaimed = [], CharacterConversations = [], LastFFMobs = [] },
    };
}
