using Duskmere;

namespace Nightlore.Server;

internal sealed class MissionsHandler : RequestHandler<MissionsRequest, MissionsResponse>
{
    public override MissionsResponse Answer(MissionsRequest request, Call call)
    {
        if (request is not { DailyMissionsToClaim: null, DailyIAPMissionsToClaim: null, LifetimeMissionsToClaim: null, LimitedMissionsToClaim: null, ClaimNextHighActivity: false })
            throw new UnansweredException("claims of missions");
        var response = new MissionsResponse { Refresh = call.NextDay };
        if (request.ListMissions)
            (response.DailyMissions, response.DailyIAPMissions, response.LifetimeMissions, response.LimitedMissionPages, response.HighActivityRewards) = ([], [], [], [], []);
        if (request.MissionsProgress)
        {
            response.MissionsProgress = new()
            {
                DailiesClaimed = [],
                LifetimesClaimed = [],
                LimitedClaimed = [],
                DailiesProgress = [],
                LifetimeProgress = [],
                LimitedProgress = [],
                NextDaily = call.NextDay,
                NextIAPReset = call.NextDay,
            };
        }
        return response;
    }
}
