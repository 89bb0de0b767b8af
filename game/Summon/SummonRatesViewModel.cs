/*
 * Turns a banner's drop rates into sorted rows and into percentages for each rarity. Initialize
 * reads characters and postcards separately through Read, which looks the names up in the
 * catalogue and ranks the rows. Sum then adds up the finished rows, so the lists must be filled
 * before the percentages are set.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

public sealed partial class SummonRatesViewModel(ILogger logger, IModelMultiContainerProvider catalogue) : VisualViewModelBase
{
    /// <summary>
    /// Added to the rarity's number to rank a row. As long as those numbers stay below 10, a
    /// featured SSR gets a higher rank than a featured SR, and both get more than the rest.
    /// </summary>
    private const int FeaturedSSR = 20;
    private const int FeaturedSR = 10;

    [ObservableProperty] private BannerDetails? banner;
    /// <summary>
    /// Bindings hear of a change only when the list is replaced; adding to it in place would leave
    /// Rates and HasMonsters stale on the screen.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Rates), nameof(HasMonsters))] private List<MonsterBannerRate> monsters = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Rates), nameof(HasPostCards))] private List<PostCardBannerRate> postCards = [];
    [ObservableProperty] private float sSRMobRatePercent;
    [ObservableProperty] private float sRMobRatePercent;
    [ObservableProperty] private float rMobRatePercent;
    [ObservableProperty] private float sSRPostCardRatePercent;
    [ObservableProperty] private float sRPostCardRatePercent;
    [ObservableProperty] private float rPostCardRatePercent;
    [ObservableProperty] private string summonRateContentTitle = "";
    [ObservableProperty] private string summonRateContentMessage = "";

    /// <summary>The odds of all characters, then of all postcards.</summary>
    public List<BannerRate> Rates => [.. Monsters, .. PostCards];
    public bool HasMonsters => Monsters.Count > 0;
    public bool HasPostCards => PostCards.Count > 0;

    public void Initialize(BannerDetails of, string title, string message)
    {
        // Set before the rates are read, because the error in Read names the banner.
        Banner = of;
        Monsters = Read<Monster, MonsterBannerRate>(of.MobDropRates, x => x.Rarity, of.FeaturedSSRMobName,
            of.FeaturedSRMobName, (x, rate, arrange) => new(x, rate, arrange));
        PostCards = Read<PostCard, PostCardBannerRate>(
            of.PostCardDropRates, x => x.Rarity, of.FeaturedSSRPostCardName, of.FeaturedSRPostCardName, (x, rate, arrange) => new(x, rate, arrange));
        (RMobRatePercent, SRMobRatePercent, SSRMobRatePercent) = (Sum(Monsters, MonsterRarity.R),
            Sum(Monsters, MonsterRarity.SR), Sum(Monsters, MonsterRarity.SSR));
        (RPostCardRatePercent, SRPostCardRatePercent, SSRPostCardRatePercent) = (Sum(PostCards, MonsterRarity.R),
            Sum(PostCards, MonsterRarity.SR), Sum(PostCards, MonsterRarity.SSR));
        (SummonRateContentTitle, SummonRateContentMessage) = (title, message);
    }

    private List<TRate> Read<TModel, TRate>(
        Dictionary<string, float>? rates, Func<TModel, MonsterRarity> rarityOf, string? featuredSSR, string? featuredSR, Func<TModel, float, int, TRate> make)
        where TModel : Model where TRate : BannerRate
    {
        var rows = new List<TRate>();
        foreach (var (name, rate) in rates ?? [])
        {
            // An unknown name is logged and left out. Its rate is then missing from the sums too,
            // so the percentages can add up to less than the banner's total.
            if (catalogue.Get<TModel>(name) is not { } model)
            {
                logger.LogError(nameof(SummonRatesViewModel), $"{Banner?.Name} offers {name}, which this game doesn't know.");
                continue;
            }
            var featured = (name == featuredSSR ? FeaturedSSR : 0) + (name == featuredSR ? FeaturedSR : 0);
            rows.Add(make(model, rate, featured + (int)rarityOf(model)));
        }
        // No comparer is passed, so the order comes from the rows' own comparison.
        rows.Sort();
        return rows;
    }

    /// <summary>
    /// Turns fractions into percent: two SSR rows of 0.01 and 0.02 give 3. A rarity without rows
    /// gives 0.
    /// </summary>
    private static float Sum(IEnumerable<BannerRate> rates, MonsterRarity rarity) => rates.Where(x => x.Rarity == rarity).Sum(static x => x.Rate) * 100;
}
