/*
 * Turns a payout into the texts, numbers and packages that the earnings views bind to. Until
 * Initialize has run, the empty list of chibis marks the model as waiting. Initialize therefore
 * fills in the amounts, times and packages first and the chibis last, then lets one of them speak.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows what the campus has earned while the player was away.</summary>
public partial class CampusEarningsViewModel(ChibiService chibiService) : VisualViewModelBase
{
    private const int People = 3;

    [ObservableProperty] private string capital = "";
    [ObservableProperty] private string inspiration = "";
    [ObservableProperty] private long totalXp;
    [ObservableProperty] private long conquestXp;
    [ObservableProperty] private long campusXp;
    [ObservableProperty] private long gold;
    [ObservableProperty] private TimeSpan timeDelta;
    /// <summary>
    /// Things is put together from both packages, so a change of either announces it.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Things))] private PackagePayout? itemPackage;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Things))] private PackagePayout? accessoryPackage;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsWaiting), nameof(HidesTime))] private List<string> chibis = [];

    public bool IsWaiting => Chibis.Count == 0;

    /// <summary>Explains the letter behind the amount by the one before it: "1 r = 1,000 q".</summary>
    public string Letters { get; private set; } = "";

    /// <summary>The items and accessories in one package.</summary>
    public PackagePayout Things
    {
        get
        {
            // Adds both into a new package on each read, so that neither source is changed by the
            // merging.
            var things = new PackagePayout();
            foreach (var package in new[] { ItemPackage, AccessoryPackage }.OfType<PackagePayout>())
                things.AddPayout(package);
            return things;
        }
    }

    /// <summary>Whether the longest absence that counts has been reached.</summary>
    public bool IsFull => TimeDelta.TotalSeconds >= CampusUtils.LONGEST_ABSENCE_SECONDS;

    /// <summary>
    /// Counts whole days as hours too, while Minutes is only the remainder: 93,900 seconds give 26
    /// hours and 5 minutes.
    /// </summary>
    public int Hours => (int)TimeDelta.TotalHours;
    public int Minutes => TimeDelta.Minutes;

    /// <summary>Hides the time while the server is asked, and if it was less than a minute.</summary>
    public bool HidesTime => IsWaiting || TimeDelta.TotalMinutes < 1;

    public void Initialize(CampusTimePayout payout)
    {
        // A missing amount is shown as zero.
        Capital = CampusUtils.AmountArrayToFormattedString(payout.Capital ?? [0], payout.CapitalIndex, capLowest: false);
        Inspiration = CampusUtils.AmountArrayToFormattedString(payout.Inspiration ?? [0], payout.InspirationIndex, capLowest: false);
        // Needs the finished text of Capital, so it must follow it.
        Letters = CampusAmountEvent.Compare(Capital);
        OnPropertyChanged(nameof(Letters));
        (TotalXp, ConquestXp, CampusXp, TimeDelta) = (payout.Xp, payout.ConquestRankXp, payout.CampusRankXp, TimeSpan.FromSeconds(payout.TimePassed));
        // TimeDelta doesn't announce the values computed from it, so this and the next three lines
        // do so by hand.
        OnPropertyChanged(nameof(IsFull));
        OnPropertyChanged(nameof(Hours));
        OnPropertyChanged(nameof(Minutes));
        OnPropertyChanged(nameof(HidesTime));
        if (payout.Payout is { } package)
        {
            Gold = package.Currency?.GetValueOrDefault(Constants.GOLD) ?? 0;
            // Accessories get a package of their own only if there are some. Otherwise
            // AccessoryPackage keeps its value.
            if (package.Accessories is not null || package.SubAccessories is not null)
                AccessoryPackage = new() { Accessories = package.Accessories, SubAccessories = package.SubAccessories };
            // Accessories are cleared here because Things would otherwise count them twice.
            // Currency is cleared because gold is shown through its own property.
            ItemPackage = new(package) { Accessories = null, SubAccessories = null, Currency = null };
        }
        // Ends the waiting state, because IsWaiting and HidesTime are announced with this list.
        Chibis = chibiService.GetRandomChibis(People);
        // An empty list has no element to pick, and indexing it would throw.
        if (Chibis.Count > 0)
            chibiService.PlayRandomVoiceForTimingAsync(Chibis[Host.Current.Random.Next(Chibis.Count)],
                ChibiVoiceTiming.EarningGained, this, stopExistingVoices: true).Forget();
    }
}
