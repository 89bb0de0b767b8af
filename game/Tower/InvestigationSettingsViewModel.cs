using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>Chooses how often to investigate a floor, and for which recipes. The day's free investigations are used first, then tickets.</summary>
public sealed partial class InvestigationSettingsViewModel(IPopupFactory popupFactory, INLInventoryProvider inventory, TowerService tower)
    : VisualViewModelBase, IRecipient<RefillableCurrencyResetMessage>, IFollowsOwned
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasRecipes), nameof(Floor))] private InvestigateFloorDetails? details;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(TotalInvestigations), nameof(CanInvestigate))] private long dailyInvestigations;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(TotalInvestigations), nameof(CanInvestigate))] private long investigationTickets;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(MaxTotalInvestigations), nameof(MaxTotalInvestigationsUncapped))] private long maxDailyInvestigations;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(MaxTotalInvestigations), nameof(MaxTotalInvestigationsUncapped))] private long maxInvestigationTickets;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(MaxTotalInvestigations))] private long maxSimultaneousInvestigations;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanInvestigate))] private int sliderQuantity;
    [ObservableProperty] private List<WantedRecipe> recipes = [];

    private SliderWithDisplay? slider;

    public int Floor => Details?.Floor ?? 0;
    public bool HasRecipes => Details?.HasRecipes ?? true;
    public long TotalInvestigations => DailyInvestigations + InvestigationTickets;
    public long MaxTotalInvestigationsUncapped => MaxDailyInvestigations + MaxInvestigationTickets;
    public int MaxTotalInvestigations => (int)Math.Min(MaxSimultaneousInvestigations, MaxTotalInvestigationsUncapped);

    public bool CanInvestigate => TotalInvestigations >= 1 && SliderQuantity >= 1;

    public void Initialize(InvestigateFloorDetails? floor, long mostAtOnce, SliderWithDisplay? amount)
    {
        (Details, MaxSimultaneousInvestigations, slider) = (floor, mostAtOnce, amount);
        Refresh();
        if (slider != null)
            slider.Value = 1;
        slider?.AddListener(OnSliderChanged);
        OnSliderChanged(slider?.Value ?? 0);
        viewMessenger.RegisterAll(this);
    }

    public override void OnReturned()
    {
        base.OnReturned();
        Refresh();
    }

    public void Receive(RefillableCurrencyResetMessage message) => Refresh();

    public void OnOwnedChanged() => Refresh();

    public void OnSliderChanged(float value)
    {
        SliderQuantity = (int)value;
        Split();
    }

    public void DoStartInvestigation()
    {
        if (!CanInvestigate || Details is not { } floor)
            return;
        var order = new ConquestInvestigate
        {
            Floor = floor.Floor, RepeatCount = (int)TotalInvestigations - 1,
            LookFor = [.. Recipes.Where(static x => x.IsWanted).Select(static x => x.Name)]
        };
        InvestigationView.Show(popupFactory, floor, order);
    }

    private void Refresh()
    {
        MaxInvestigationTickets = tower.Tickets;
        MaxDailyInvestigations = tower.FreeRuns;
        Recipes = [.. (Details?.Recipes.Recipes ?? []).Select(x =>
            new WantedRecipe(x.Key, inventory.GetAmount(InventoryCategory.Recipes, x.Key)) { IsWanted = Recipes.Exists(y => y.Name == x.Key && y.IsWanted) })];
        Split();
    }

    /// <summary>Splits the chosen number into free investigations and tickets, and lowers it if there are fewer left.</summary>
    private void Split()
    {
        var quantity = Math.Min(SliderQuantity, MaxTotalInvestigations);
        DailyInvestigations = Math.Min(MaxDailyInvestigations, quantity);
        InvestigationTickets = Math.Max(0, quantity - DailyInvestigations);
    }
}
