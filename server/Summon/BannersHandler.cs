using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The banners with their true rates, and each one's daily present.</summary>
internal sealed class BannersHandler : RequestHandler<BannersRequest, BannersResponse>
{
    public override BannersResponse Answer(BannersRequest request, Call call)
    {
        var (banners, book) = (call.Content.Summons.Banners, call.World.Get<SummonBook>(call.Player.Uid));
        var response = new BannersResponse { Refresh = call.NextDay };
        if (request.ClaimFree is { } name)
            response.Payout = GivePresent(name, banners.GetValueOrDefault(name)?.Client.FreePackage, book, call);
        response.Banners = [.. banners.Select(x => Describe(x.Key, x.Value, book, call.Content))];
        return response;
    }

    /// <summary>Presents that wait for the player.</summary>
    internal static int CountPresents(Call call)
    {
        var book = call.World.Get<SummonBook>(call.Player.Uid);
        return call.Content.Summons.Banners.Count(x => !string.IsNullOrEmpty(x.Value.Client.FreePackage) && book.NextPresents.GetValueOrDefault(x.Key) <= call.Now);
    }

    private static PackagePayout GivePresent(string banner, string? package, SummonBook book, Call call)
    {
        if (string.IsNullOrEmpty(package))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (book.NextPresents.GetValueOrDefault(banner) > call.Now)
            throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);
        book.NextPresents[banner] = call.NextDay;
        call.World.Store(call.Player.Uid, book);
        return call.Give(package);
    }

    private static BannerClient Describe(string name, Banner banner, SummonBook book, WorldContent content)
    {
        var guests = banner.Guests(content);
        var all = guests.Sum(x => (double)x.Weight);
        var rates = guests.ToLookup(x => content.Catalogues.Get<Monster>(x.Name) is not null, x => (x.Name, Rate: (float)(x.Weight / all)));
        // A copy: the rules are everybody's.
        var client = CommonUtils.Deserialize<BannerClient>(CommonUtils.Serialize(banner.Client))!;
        client.Name = name;
        client.FreePackageNextUTX = book.NextPresents.GetValueOrDefault(name);
        client.MobDropRates = rates[true].ToDictionary(x => x.Name, x => x.Rate);
        client.PostCardDropRates = rates[false].ToDictionary(x => x.Name, x => x.Rate);
        foreach (var spin in client.Spins!.Where(x => x.VIPGoal > 0))
            spin.VIPGoalProgress = book.Progress;
        return client;
    }
}
