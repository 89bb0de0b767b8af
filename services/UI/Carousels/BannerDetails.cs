/*
 * Wraps one BannerClient record and derives from it the names, image addresses, costs, rates and
 * free package state that screens read. Amounts are asked of the inventory provider when they are
 * read and are 0 without one. Featured characters, postcards and AllSSR are built on first read
 * and kept, even when Banner is replaced; Refresh gives a new object in which nothing is built
 * yet. The static ShowcaseBanner and FeaturedBanners choose from a list of banners by
 * IsWorthShowing.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A summon banner as screens show it: the data of the server, and what follows from it.</summary>
public sealed class BannerDetails : CarouselDetails
{
    private const long ForEver = -1;

    private readonly IModelMultiContainerProvider cacheProvider;
    private readonly int rank = Tables.MAX_RANK;
    private readonly Kept<MonsterInstanceDetails> featuredSSRMob = new();
    private readonly Kept<MonsterInstanceDetails> featuredSRMob = new();
    private readonly Kept<PostCardInstanceDetails> featuredSSRPostCard = new();
    private readonly Kept<PostCardInstanceDetails> featuredSRPostCard = new();
    /// <summary>
    /// Filled on the first read of AllSSR and kept from then on, even if it came out empty.
    /// </summary>
    private List<MonsterInstanceDetails>? allSSR;
    private BannerClient banner;
    private INLInventoryProvider? inventoryProvider;

    public BannerDetails(BannerClient banner, IModelMultiContainerProvider cacheProvider, INLInventoryProvider? inventoryProvider) =>
        (this.banner, this.cacheProvider, this.inventoryProvider) = (banner, cacheProvider, inventoryProvider);

    public BannerClient Banner
    {
        get => banner;
        set
        {
            // Compares the instance, not the content: a new record with equal values still raises
            // the change.
            if (ReferenceEquals(banner, value))
                return;
            banner = value;
            // Without a name: every property follows from the record.
            OnPropertyChanged(string.Empty);
        }
    }

    public INLInventoryProvider? InventoryProvider
    {
        get => inventoryProvider;
        set
        {
            // SetProperty announces only the provider itself, so the amounts that are read through
            // it need events of their own.
            if (SetProperty(ref inventoryProvider, value))
                UpdateAmounts();
        }
    }

    public override string? Name => banner.Name;
    public override string? Template => banner.Template;

    /// <summary>Template of the large popup that advertises the banner.</summary>
    public string? ShowcaseTemplate => banner.ShowcaseTemplate;

    public string BannerImage => banner.BannerImage;
    public List<ClientSpin>? Spins => banner.Spins;

    public long StonesAmount => inventoryProvider?.GetAmount(InventoryKeys.TotalStones) ?? 0;
    public long PaidStonesAmount => inventoryProvider?.GetAmount("Currencies", "PStones") ?? 0;
    public bool CanUseTickets => TicketsName is not null;
    /// <summary>
    /// The first spin that names a ticket decides for the whole banner, while the number of tickets
    /// needed is read from each spin.
    /// </summary>
    public string? TicketsName => banner.Spins?.Find(static x => !string.IsNullOrEmpty(x.TicketSubstitute))?.TicketSubstitute;
    public long TicketsAmount => TicketsName is { } ticket ? inventoryProvider?.GetAmount("Tickets", ticket) ?? 0 : 0;
    public string? TicketsAddress => TicketsName;
    public string TicketsMicroAddress => "Micro" + TicketsName;

    /// <summary>
    /// Spin 0 is the base offer and spin 1 the secondary one. If the list is missing or too short,
    /// the count falls back to 1, and cost and tickets to 0.
    /// </summary>
    public long BaseSpinCount => Spin(0)?.Count ?? 1;
    public long SecondarySpinCount => Spin(1)?.Count ?? 1;
    public long BaseSpinCost => Spin(0)?.Cost ?? 0;
    public long SecondarySpinCost => Spin(1)?.Cost ?? 0;
    public long BaseSpinTickets => Spin(0)?.TicketSubstituteCount ?? 0;
    public long SecondarySpinTickets => Spin(1)?.TicketSubstituteCount ?? 0;
    /// <summary>
    /// Also true when no tickets are asked for, since 0 &gt;= 0; CanUseTickets tells whether the
    /// banner takes tickets at all.
    /// </summary>
    public bool HasTicketsForSecondarySpin => TicketsAmount >= SecondarySpinTickets;

    /// <summary>A spin that is paid with progress and brings a certain guest.</summary>
    public bool HasVIPGoal => BaseSpinVIPGoal > 0;
    public float BaseSpinVIPGoal => Spin(0)?.VIPGoal ?? 0;
    public float BaseSpinGoalVIPProgress => Spin(0)?.VIPGoalProgress ?? 0;

    /// <summary>1 once the goal is reached, and above it beyond.</summary>
    public float BaseSpinVIPGoalProgressPercent => BaseSpinVIPGoal == 0 ? 0 : BaseSpinGoalVIPProgress / BaseSpinVIPGoal;
    /// <summary>
    /// Progress of 30 towards 40 gives 0.75 above and false here. Without a goal or progress this
    /// is true, because 0 &lt;= 0, so HasVIPGoal is needed to tell a reached goal from none.
    /// </summary>
    public bool BaseSpinGoalReached => BaseSpinVIPGoal <= BaseSpinGoalVIPProgress;

    public string? FreePackage => banner.FreePackage;
    public long FreePackageNextUTX => banner.FreePackageNextUTX;
    public bool HasFreePackage => !string.IsNullOrEmpty(FreePackage);
    /// <summary>
    /// A next time of 0 means at once. Otherwise the time must have passed: with a next time of
    /// 1000 the package is available from second 1001 on.
    /// </summary>
    public bool IsFreePackageAvailable => HasFreePackage && (FreePackageNextUTX == 0 || FreePackageNextUTX < CommonUtils.UnixTimeSeconds());
    public bool FreeChestNotificationBubble => IsFreePackageAvailable;

    public bool Limited => banner.Limited;
    public bool New => banner.New;
    public bool ShowTip => banner.ShowTip;
    public string Title => banner.Title;
    public string Subtitle => Title + "Subtitle";
    public long Stop => banner.Stop;
    public bool ShowCountdown => Stop > 0;
    /// <summary>
    /// Gives the stop time itself, not the seconds that are left.
    /// </summary>
    public long Countdown => Stop;
    public string? BannerSpin => banner.SpinsName;
    public string BannerSpinFeaturedTitle => BannerSpin + "Featured";
    public string BannerSpinFeaturedSubTitle => BannerSpin + "FeaturedSubtitle";

    /// <summary>Until then the banner is also featured elsewhere; -1 for ever.</summary>
    public long SecondaryFeatureStopTime => banner.SecondaryFeatureStopTime;
    /// <summary>
    /// True for -1 as well; 0 alone means that there is no such time.
    /// </summary>
    public bool OverrideHSFeatured => SecondaryFeatureStopTime != 0;

    /// <summary>
    /// Addresses are a prefix and a name: a BannerImage of "Moon" gives "BTNMoon" here and "FSMoon"
    /// next. The two after that build on BannerSpin instead, so a new image name doesn't change
    /// them.
    /// </summary>
    public string ButtonImageAddress => "BTN" + BannerImage;
    public string BannerImageAddress => "FS" + BannerImage;
    public string BannerSpinsImageAddress => "FS" + BannerSpin;
    public string BannerTipImageAddress => "BTN_TIP" + BannerSpin;

    /// <summary>By character.</summary>
    public Dictionary<string, float>? MobDropRates => banner.MobDropRates;
    public Dictionary<string, float>? PostCardDropRates => banner.PostCardDropRates;

    public string? FeaturedSSRMobName => banner.FeaturedSSRMob;
    public string? FeaturedSRMobName => banner.FeaturedSRMob;
    public string? FeaturedSSRPostCardName => banner.FeaturedSSRPostCard;
    public string? FeaturedSRPostCardName => banner.FeaturedSRPostCard;
    public MonsterInstanceDetails? FeaturedSSRMob => featuredSSRMob.Get(FeaturedSSRMobName, Raised);
    public MonsterInstanceDetails? FeaturedSRMob => featuredSRMob.Get(FeaturedSRMobName, Raised);
    public PostCardInstanceDetails? FeaturedSSRPostCard => featuredSSRPostCard.Get(FeaturedSSRPostCardName, PostCard);
    public PostCardInstanceDetails? FeaturedSRPostCard => featuredSRPostCard.Get(FeaturedSRPostCardName, PostCard);

    /// <summary>The chance of the featured character or postcard.</summary>
    public float FeaturedPercent => 100 * RateOf(FeaturedSSRMobName ?? FeaturedSSRPostCardName ?? "");

    /// <summary>All characters of the highest rarity on this banner.</summary>
    public List<MonsterInstanceDetails> AllSSR => allSSR ??= MobDropRates is null
        ? []
        : [.. MobDropRates.Keys.Where(x => cacheProvider.Get<Monster>(x)?.Rarity == MonsterRarity.SSR).Select(Raised)];

    /// <summary>The banner to advertise in a popup of its own: one with a certain guest, or with a character that the player can still use.</summary>
    public static BannerDetails? ShowcaseBanner(IReadOnlyList<BannerDetails>? banners, INLInventoryProvider inventory) =>
        banners?.FirstOrDefault(x => x.IsWorthShowing(inventory));

    /// <summary>The banners that take turns at home; none without any.</summary>
    /// <param name="banners">All that there are.</param>
    /// <param name="inventory">What the player owns.</param>
    /// <param name="now">In Unix seconds.</param>
    public static List<BannerDetails>? FeaturedBanners(IReadOnlyList<BannerDetails>? banners, INLInventoryProvider inventory, long now)
    {
        if (banners is null or [])
            return null;
        // Starts with the showcase banner or, if none is worth showing, with the first of all, so
        // the result has at least one entry. The stop time isn't checked for this entry.
        List<BannerDetails> featured = [ShowcaseBanner(banners, inventory) ?? banners[0]];
        foreach (var banner in banners)
        {
            // The end counts as over: a stop of 1000 is over when now is 1000. A stop of 0 is over
            // too, which leaves out banners without a secondary feature, while -1 has to be
            // exempted because it is also below now.
            var isOver = banner.SecondaryFeatureStopTime != ForEver && banner.SecondaryFeatureStopTime <= now;
            // Contains keeps the entry that the list began with from being added twice.
            if (!isOver && !featured.Contains(banner) && banner.IsWorthShowing(inventory))
                featured.Add(banner);
        }
        return featured;
    }

    /// <summary>How often a letter brings this character or postcard, of 1.</summary>
    public float RateOf(string name) => MobDropRates?.GetValueOrDefault(name) is > 0 and var rate ? rate : PostCardDropRates?.GetValueOrDefault(name) ?? 0;

    public override BannerDetails Refresh() => new(banner, cacheProvider, inventoryProvider);

    /// <summary>
    /// Nothing here listens to the inventory, so a changed stock has to be announced through this
    /// call. HasTicketsForSecondarySpin is included because it is computed from the ticket amount.
    /// </summary>
    public void UpdateAmounts()
    {
        OnPropertyChanged(nameof(StonesAmount));
        OnPropertyChanged(nameof(TicketsAmount));
        OnPropertyChanged(nameof(HasTicketsForSecondarySpin));
        OnPropertyChanged(nameof(PaidStonesAmount));
    }

    /// <summary>Featured characters and cards stay those that were built.</summary>
    public void Update(BannerClient record) => Banner = record;

    private ClientSpin? Spin(int index) => banner.Spins?.ElementAtOrDefault(index);

    /// <summary>
    /// A VIP goal is enough by itself. Otherwise there must be a featured SSR character of which
    /// the player has at most MAX_AWAKENING: if that were 5, an amount of 5 would still qualify and
    /// 6 would not. A featured postcard alone doesn't count.
    /// </summary>
    private bool IsWorthShowing(INLInventoryProvider inventory) =>
        HasVIPGoal
        || (!string.IsNullOrEmpty(FeaturedSSRMobName)
            && inventory.GetAmount(InventoryOwnershipKey.CreateMob(FeaturedSSRMobName, awakenings: true, awkTokens: true)) < Tables.MAX_AWAKENING + 1);

    /// <summary>
    /// Built from the name and the cache provider as a maxed instance, so what the player owns has
    /// no influence on it.
    /// </summary>
    private MonsterInstanceDetails Raised(string name) =>
        MonsterInstanceDetails.Get(MonsterInstance.GetMaxedMonsterInstance(name, cacheProvider), cacheProvider, 0);

    /// <summary>
    /// The rank field holds MAX_RANK, so the card comes at that rank and not at the player's own.
    /// </summary>
    private PostCardInstanceDetails? PostCard(string name) => PostCardInstanceDetails.Get(name, cacheProvider, rank);

    /// <summary>Values that are built when they are first read.</summary>
    private sealed class Kept<T> where T : class
    {
        private T? value;

        /// <summary>
        /// Null isn't kept: without a name, or when build gives null, the next read tries again.
        /// Once there is a value it is returned whatever name is passed, so a changed name has no
        /// effect.
        /// </summary>
        public T? Get(string? name, Func<string, T?> build) => value ??= string.IsNullOrEmpty(name) ? null : build(name);
    }
}
