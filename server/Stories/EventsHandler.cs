using Duskmere;

namespace Nightlore.Server;

internal sealed class EventsHandler : RequestHandler<EventsRequest, EventsResponse>
{
    public override EventsResponse Answer(EventsRequest request, Call call)
    {
        if (!request.ListEventFamilies)
            throw new UnansweredException("anything about events but their list");
        return new()
        {
            MainStoryEventFamilies = [],
            ArchivedEventFamilies = [],
            PointsRewardsClaimed = [],
            ChallengesAvailable = [],
            StoriesUnlocked = [],
            StoriesWatched = [],
            CompletedRhythmStages = [],
            CompletedManualBattleStages = [],
            Refresh = call.NextDay,
        };
    }
}
