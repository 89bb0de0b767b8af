using Duskmere;

namespace Nightlore.Server;

/// <summary>The seasons of the story. Each episode opens the next one, and pays for its first reading.</summary>
internal sealed class EventsHandler : RequestHandler<EventsRequest, EventsResponse>
{
    public override EventsResponse Answer(EventsRequest request, Call call)
    {
        var payout = request is { WatchedEventFamily: { } family, WatchedEvent: { } name } ? Watch(family, name, request.ClaimWatchedEventRewards, call) : null;
        if (!request.ListEventFamilies && request.WatchedEvent is null)
            throw new UnansweredException("running events, the archive and the tower");

        var read = call.World.Get<StoriesRead>(call.Player.Uid);
        var response = new EventsResponse
        {
            StoriesWatched = read.Watched,
            StoriesUnlocked = call.Content.Seasons.ToDictionary(static x => x.Name, x => Unlocked(x, call.Content.Seasons, read)),
            Payout = payout,
        };
        if (request.ListEventFamilies)
        {
            response.MainStoryEventFamilies = [.. call.Content.Seasons];
            response.ArchivedEventFamilies = [];
            response.PointsRewardsClaimed = [];
            response.ChallengesAvailable = [];
            response.CompletedRhythmStages = [];
            response.CompletedManualBattleStages = [];
            response.Refresh = call.NextDay;
        }
        return response;
    }

    /// <summary>A claim that comes again, because its answer was lost, is no mistake, but pays nothing.</summary>
    private static PackagePayout? Watch(string family, string name, bool claims, Call call)
    {
        var read = call.World.Get<StoriesRead>(call.Player.Uid);
        if (call.Content.Seasons.FirstOrDefault(x => x.Name == family) is not { } season || !Unlocked(season, call.Content.Seasons, read).Contains(name))
            throw new Refusal(APIExceptionConstants.MISSION_NOT_FINISHED);

        if (!read.Watched.TryGetValue(family, out var watched))
            read.Watched[family] = watched = [];
        var isNew = watched.Add(name);
        var pays = claims && read.Paid.Add($"{family}/{name}");
        if (isNew || pays)
            call.World.Store(call.Player.Uid, read);
        if (!pays || season.Events!.Find(x => x.Name == name)!.Package is not { } package)
            return null;
        var payout = call.Content.Payout(package);
        call.Player.Receive(payout);
        return payout;
    }

    /// <summary>The first episode of all, and each that follows one that was read, across seasons.</summary>
    private static HashSet<string> Unlocked(EventFamilyClient season, IReadOnlyList<EventFamilyClient> seasons, StoriesRead read)
    {
        var unlocked = new HashSet<string>();
        var isOpen = true;
        foreach (var each in seasons)
        {
            foreach (var episode in each.Events ?? [])
            {
                if (isOpen && each == season)
                    unlocked.Add(episode.Name);
                isOpen = read.Watched.GetValueOrDefault(each.Name)?.Contains(episode.Name) == true;
            }
        }
        return unlocked;
    }
}
