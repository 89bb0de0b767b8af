using Duskmere;

namespace Nightlore.Server;

internal sealed class SyncHandler : RequestHandler<SyncRequest, SyncResponse>
{
    private const long SecondsUnseen = 600;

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
        // Games ask for the red dots when their player comes home. All tables are also asked for by a game that nobody sits at.
        if (request.OnlyBubbles)
            NotePresence(call.Player, call);
        else
            SideEffects.TellTables(call.Player, response.Incidentals);
        return response;
    }

    /// <summary>A game may stay open for days after one login.</summary>
    private static void NotePresence(Player player, Call call)
    {
        if (CommonUtils.IsWaiting(player.ProfileSeen.LastLogin + SecondsUnseen, call.Now, SecondsUnseen))
            return;
        player.Profile.LastLogin = call.Now;
        player.Save();
        NeighbourLuck.Begin(player.ProfileSeen.Shard, call);
    }
}
