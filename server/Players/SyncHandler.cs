using Duskmere;

namespace Nightlore.Server;

internal sealed class SyncHandler : RequestHandler<SyncRequest, SyncResponse>
{
    public override SyncResponse Answer(SyncRequest request, Call call)
    {
        var response = new SyncResponse
        {
            PendingFriends = call.Player.Friendships.Requests.Count,
            BannerChests = BannersHandler.CountPresents(call),
            FreeVIPDeals = VIPHandler.CountFreeDeals(call),
            SpecialClaims = SpecialsHandler.ClaimsOf(call),
            GuildWarFightPhase = WarNight.IsOnFor(call.Player, call.World),
            ClusterWarFightPhase = WarNight.IsOnInClusterFor(call.Player, call),
        };
        HouseBubbles.Tell(response, call);
        if (!request.OnlyBubbles)
            SideEffects.TellTables(call.Player, response.Incidentals);
        return response;
    }
}
