using Duskmere;

namespace Nightlore.Server;

/// <summary>Gives a daily chest, and deals that each level of loyalty opens once. Levels grow with the stones that a player spends.</summary>
internal sealed class VIPHandler : RequestHandler<VIPRequest, VIPResponse>
{
    private const string Chest = "loyalty chest";

    public override VIPResponse Answer(VIPRequest request, Call call) => request switch
    {
        { Chest: true, LevelToClaim: null, DealToClaim: null } => new() { ChestPayout = OpenChest(call) },
        { Chest: false, LevelToClaim: { } level, DealToClaim: { } deal } => new() { DealPayout = Take(level, deal, call) },
        { Chest: false, LevelToClaim: null, DealToClaim: null } => new() { VIPData = Describe(call) },
        _ => throw new Refusal(APIExceptionConstants.NOT_ALLOWED),
    };

    /// <summary>For the red dot.</summary>
    internal static int CountFreeDeals(Call call) =>
        ReadDeals(call).Take(call.Player.VipLevel + 1).Sum(x => x.Count(deal => deal.Cost == 0 && call.Player.Used(NameOf(deal), Period.Ever) == 0));

    private static PackagePayout OpenChest(Call call)
    {
        call.Player.Use(Chest, 1, Period.Day, refusal: APIExceptionConstants.ALREADY_CLAIMED);
        return call.Give(VIPData.ChestOf(call.Player.VipLevel));
    }

    private static PackagePayout Take(int level, int index, Call call)
    {
        var player = call.Player;
        if (level < 0 || index < 0 || ReadDeals(call).ElementAtOrDefault(level)?.ElementAtOrDefault(index) is not { } deal)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (level > player.VipLevel)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        player.Use(NameOf(deal), 1, Period.Ever, refusal: APIExceptionConstants.ALREADY_CLAIMED);
        if (deal.Cost > 0)
            player.Pay(new() { Currency = new() { [Constants.TOTAL_STONES] = deal.Cost } });
        return call.Give(deal.Pkg);
    }

    private static VIPData Describe(Call call) => new()
    {
        VipDeals = ReadDeals(call).Index().ToDictionary(
            static x => x.Index,
            x => x.Item.ConvertAll(deal => new VIPDealServer { Pkg = deal.Pkg, Cost = deal.Cost, Claimed = call.Player.Used(NameOf(deal), Period.Ever) > 0 })),
        VipPoints = call.Player.Record.VipPoints,
        VipChestClaimable = call.Player.Used(Chest, Period.Day) == 0,
    };

    /// <summary>By level, from 0.</summary>
    private static List<List<VIPDealServer>> ReadDeals(Call call) => call.Content.Once(static x => x.Read<List<List<VIPDealServer>>>("Server/VIPDeals.json"));

    private static string NameOf(VIPDealServer deal) => $"loyalty deal {deal.Pkg}";
}
