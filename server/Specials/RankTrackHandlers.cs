using Duskmere;

namespace Nightlore.Server;

/// <summary>Rewards that the player's rank unlocks one after the other. All of them are free.</summary>
internal static class RankTracks
{
    public static bool HasClaim(string track, Call call) => Describe(track, call).Exists(static x => !x.ClaimedFree && x.Progress >= x.Requirement);

    public static List<IAPTrackItemClient> Describe(string? track, Call call)
    {
        var items = call.Content.Read<Dictionary<string, List<IAPTrackItemClient>>>("Server/RankTracks.json").GetValueOrDefault(track ?? "") ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);
        foreach (var item in items)
        {
            item.Name = $"Rank{item.Requirement}";
            item.Progress = call.Player.Rank;
            item.ClaimedFree = call.Player.Used(NameOf(track!, item), Period.Ever) > 0;
            // There is nothing to pay for, so nothing of that kind ever waits.
            item.ClaimedPaid = item.ClaimedPaid2 = true;
        }
        return items;
    }

    public static string NameOf(string track, IAPTrackItemClient item) => $"track {track} {item.Name}";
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
        call.Player.Use(RankTracks.NameOf(request.Track!, item), 1, Period.Ever, refusal: APIExceptionConstants.ALREADY_CLAIMED);
        var payout = call.Content.Payout(item.FreePkgId!);
        call.Player.Receive(payout);
        return new() { FreePayout = payout };
    }
}
