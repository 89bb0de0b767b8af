using Duskmere;

namespace Nightlore.Server;

/// <summary>Rewards that the player's rank unlocks one after the other. All of them are free.</summary>
internal static class RankTracks
{
    public static bool HasClaim(string track, Call call) => Describe(track, call).Exists(static x => !x.ClaimedFree && x.Progress >= x.Requirement);

    public static List<IAPTrackItemClient> Describe(string? track, Call call)
    {
        var tracks = call.Content.Once(static x => x.Read<Dictionary<string, List<IAPTrackItemClient>>>("Server/RankTracks.json"));
        var items = tracks.GetValueOrDefault(track ?? "") ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);
        return items.ConvertAll(x => new IAPTrackItemClient
        {
            Name = NameOf(x),
            Requirement = x.Requirement,
            FreePkgId = x.FreePkgId,
            Progress = call.Player.Rank,
            ClaimedFree = call.Player.Used($"track {track} {NameOf(x)}", Period.Ever) > 0,
            // There is nothing to pay for, so nothing of that kind ever waits.
            ClaimedPaid = true,
            ClaimedPaid2 = true,
        });
    }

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
