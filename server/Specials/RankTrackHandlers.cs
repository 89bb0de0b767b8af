using Duskmere;

namespace Nightlore.Server;

/// <summary>Rewards that the player's rank unlocks one after the other. All of them are free.</summary>
internal static class RankTracks
{
    public static bool HasClaim(string track, Call call) => Read(track, call).Exists(x => call.Player.Rank >= x.Requirement && !IsClaimed(track, x, call));

    public static List<IAPTrackItemClient> Describe(string? track, Call call) => Read(track, call).ConvertAll(x => new IAPTrackItemClient
    {
        Name = NameOf(x),
        Requirement = x.Requirement,
        FreePkgId = x.FreePkgId,
        Progress = call.Player.Rank,
        ClaimedFree = IsClaimed(track, x, call),
        // There is no paid track.
        ClaimedPaid = true,
        ClaimedPaid2 = true,
    });

    private static List<IAPTrackItemClient> Read(string? track, Call call) =>
        track is not null && !SpecialsHandler.HasEnded(track, call.Now, call.Content)
            && call.Content.Once(static x => x.Read<Dictionary<string, List<IAPTrackItemClient>>>("Server/RankTracks.json")).TryGetValue(track, out var items)
            ? items
            : throw new Refusal(APIExceptionConstants.NOT_FOUND);

    private static bool IsClaimed(string? track, IAPTrackItemClient item, Call call) => call.Player.Used($"track {track} {NameOf(item)}", Period.Ever) > 0;

    private static string NameOf(IAPTrackItemClient item) => $"Rank{item.Requirement}";
}

internal sealed class IAPListHandler : RequestHandler<IAPListRequest, IAPListResponse>
{
    public override IAPListResponse Answer(IAPListRequest request, Call call) => new() { TrackItems = RankTracks.Describe(request.Track, call) };
}

internal sealed class IAPTrackClaimHandler : RequestHandler<IAPTrackClaimRequest, IAPTrackClaimResponse>
{
    public override IAPTrackClaimResponse Answer(IAPTrackClaimRequest request, Call call)
    {
        if (RankTracks.Describe(request.Track, call).Find(x => x.Name == request.Item) is not { } item)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (item.Progress < item.Requirement)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        call.Player.Use($"track {request.Track} {item.Name}", 1, Period.Ever, refusal: APIExceptionConstants.ALREADY_CLAIMED);
        return new() { FreePayout = call.Give(item.FreePkgId!) };
    }
}
