using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>What a trade always gives, what else it may bring, and when the next bonus is due.</summary>
public sealed partial class LuckyOfferViewViewModel(
    ExchangeShopService exchangeShopService, IModelMultiContainerProvider catalogue, ILogger logger) : VisualViewModelBase
{
    [ObservableProperty] private ShopTradeDetails? trade;
    [ObservableProperty] private long bonusThreshold;
    [ObservableProperty] private long bonusCountdown;
    [ObservableProperty] private PackagePayout? guaranteedPayout;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasBonus))] private PackagePayout? bonusPayout;
    [ObservableProperty] private List<PackageItemOddsData>? randomBonusRewards;

    public bool HasBonus => BonusPayout is not null;

    public async Task InitializeTradeDetailsAsync(ShopTradeDetails of)
    {
        try
        {
            var client = of.Client;
            (Trade, BonusThreshold) = (of, client.BonusThreshold);
            BonusCountdown = BonusThreshold - exchangeShopService.GetBonusCount(client.Shop, client.Name);
            GuaranteedPayout = await exchangeShopService.GetPackageAsync(client.Item);
            BonusPayout = await exchangeShopService.GetPackageAsync(client.BonusPackage);
            var choices = client.PackRandomChoices ?? [];
            var total = Math.Max(choices.Values.Sum(), 1);
            var rows = new List<PackageItemOddsData>();
            foreach (var (name, weight) in choices.OrderByDescending(static x => x.Value))
            {
                var things =
                    PackageItemDataContentProvider.ProcessPackagePayout(await exchangeShopService.GetPackageAsync(name), catalogue, dupeMobsToAwkToken: true);
                rows.Add(new() { PackageItem = things.FirstOrDefault(), Percent = 100f * weight / total });
            }
            if (rows.Count > 0)
                rows[^1].IsRare = true;
            RandomBonusRewards = rows;
        }
        catch (Exception e)
        {
            logger.LogException(e);
        }
    }
}
