using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Lists the banners with their rates, and gives their daily presents.</summary>
internal sealed class BannersHandler : RequestHandler<BannersRequest, BannersResponse>
{
    public override BannersResponse Answer(BannersRequest request, Call call)
    {
        var banners = call.Content.Summons.OpenAt(call.Now);
        var response = new BannersResponse { Refresh = banners.Values.Select(static x => x.Client.Stop).Where(static x => x > 0).Append(call.NextDay).Min() };
        if (request.ClaimFree is { } name)
            response.Payout = GivePresent(name, banners.GetValueOrDefault(name)?.Client.FreePackage, call);
        response.Banners = [.. banners.Select(x => Describe(x.Key, x.Value, call))];
        return response;
    }

    /// <summary>Presents that wait for the player.</summary>
    internal static int CountPresents(Call call) =>
        call.Content.Summons.OpenAt(call.Now).Count(x => !string.IsNullOrEmpty(x.Value.Client.FreePackage) && !IsPresentTaken(x.Key, call));

    private static PackagePayout GivePresent(string banner, string? package, Call call)
    {
        if (string.IsNullOrEmpty(package))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        call.Player.Use(PresentOf(banner), 1, Period.Day, refusal: APIExceptionConstants.ALREADY_CLAIMED);
        return call.Give(package);
    }

    private static bool IsPresentTaken(string banner, Call call) => call.Player.Used(PresentOf(banner), Period.Day) > 0;

    private static string PresentOf(string banner) => $"present of {banner}";

    private static BannerClient Describe(string name, Banner banner, Call call)
    {
        var content = call.Content;
        var guests = banner.Guests(content);
        var all = guests.Sum(x => (double)x.Weight);
        var rates = guests.ToLookup(x => content.Catalogues.Get<Monster>(x.Name) is not null, x => (x.Name, Rate: (float)(x.Weight / all)));
        // A copy: all players share the rules.
        var client = CommonUtils.Copy(banner.Client);
        client.Name = name;
        client.FreePackageNextUTX = IsPresentTaken(name, call) ? call.NextDay : 0;
        client.MobDropRates = rates[true].ToDictionary(x => x.Name, x => x.Rate);
        client.PostCardDropRates = rates[false].ToDictionary(x => x.Name, x => x.Rate);
        foreach (var spin in client.Spins!.Where(x => x.VIPGoal > 0))
            spin.VIPGoalProgress = call.World.Get<SummonBook>(call.Player.Uid).Progress;
        return client;
    }
}
