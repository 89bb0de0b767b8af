/*
 * Builds the report rows, picks the recommended one and sends level-ups to the server. A single
 * press sends one level at once. A hold works on local copies instead: each step raises a level
 * and spends inspiration there, and the release sends all steps in one request. Initialize
 * rebuilds everything shown and reads the copies while they exist, so they are set and cleared
 * together.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>Lists the reports, which are written with inspiration. The cheapest one is recommended, and its button can be held.</summary>
public sealed partial class CampusReportsListViewModel(INetworkService network, CampusService campus, PlayerProfile player)
    : VisualViewModelBase, IRecipient<CampusServiceMessage>, IRecipient<PlayerChangedMessage>
{
    /// <summary>
    /// Levels bought during the current hold, by report name; three steps on one report leave a
    /// count of 3.
    /// </summary>
    private readonly Dictionary<string, int> bulkUpgrades = [];
    private CampusData? localOffsetData;
    private float[]? localInsp;

    /// <summary>The letter with which the copy was taken: the real one may grow meanwhile.</summary>
    private int? localInspIndex;

    [ObservableProperty] private string capital = "";
    [ObservableProperty] private string inspiration = "";
    [ObservableProperty] private List<CampusReportViewModel> reports = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanLevelRecommended), nameof(HasRecommended))] private CampusReportViewModel? recommendedReport;

    public int PlayerRank => player.Rank;
    public bool HasRecommended => RecommendedReport is not null;
    public bool CanLevelRecommended => RecommendedReport is { CanLevelUp: true };

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
    }

    /// <summary>
    /// A message during a hold rebuilds from the local copy, so the steps already counted stay
    /// visible.
    /// </summary>
    public void Receive(CampusServiceMessage message) => Initialize();

    public void Receive(PlayerChangedMessage message) => OnPropertyChanged(nameof(PlayerRank));

    /// <summary>Builds the rows: while a button is held from the local copy, otherwise from the server's data.</summary>
    public void Initialize()
    {
        Reports = [.. ((localOffsetData ?? campus.State)?.Reports?.Values.AsEnumerable() ?? []).Reverse().Select(x => new CampusReportViewModel(
            campus.GetReport(x.Name!), x, campus.UpgradeReportCostFormattedString(x.Name!, localOffsetData),
            campus.CanUpgradeReport(x.Name!, localInsp, localInspIndex, localOffsetData)))];
        // Reports at the highest level have no cost and drop out; if none remain, the result is
        // null. The cheapest may still be unaffordable, in which case CanLevelRecommended is
        // false.
        RecommendedReport = Reports.Where(static x => x.UpgradeCost is not null).MinBy(static x => x.UpgradeCost, new CampusFormattedStringComparer());
        Capital = CampusUtils.AmountArrayToFormattedString(campus.Capital, campus.CapitalIndex, capLowest: true);
        Inspiration = CampusUtils.AmountArrayToFormattedString(localInsp ?? campus.Inspiration, localInspIndex ?? campus.InspirationIndex, capLowest: true);
    }

    [RelayCommand]
    public Task LevelReport(CampusReportViewModel? report) => report is null ? Task.CompletedTask : SendAsync(new() { [report.Report.Name] = 1 });

    /// <summary>
    /// ToArray gives the hold its own amounts, so spending them leaves the campus's inspiration as
    /// it was.
    /// </summary>
    public void InitializeRecommendHold()
    {
        (localOffsetData, localInsp, localInspIndex) = (campus.GetCloneData(), campus.Inspiration.ToArray(), campus.InspirationIndex);
        // The rows still show the server's data, so the next step would be counted but not seen.
        Initialize();
    }

    public void AddRecommendedToBulk()
    {
        // Steps outside a hold do nothing, nor do steps once the recommended report can't be
        // levelled up.
        if (localOffsetData is null || RecommendedReport is not { CanLevelUp: true } report)
            return;
        var name = report.Report.Name;
        bulkUpgrades[name] = bulkUpgrades.GetValueOrDefault(name) + 1;
        // The cost must be read before the level goes up, or the step would pay the price of the
        // following level.
        var (amount, index) = campus.UpgradeReportCost(name, localOffsetData);
        ClientCampus.SpendCapitalInspiration(localInsp!, amount, index, localInspIndex!.Value);
        // This row was built from the local copy and shares its data object, so the next
        // Initialize sees the new level and may recommend another report.
        report.Data.Level++;
        Initialize();
    }

    public async Task SendBulkUpgrade()
    {
        if (localOffsetData is null)
            return;
        // The request gets its own dictionary, which clearing the counts can't empty. A hold
        // without a counted step only drops the copies.
        if (bulkUpgrades.Count > 0)
            await SendAsync(new(bulkUpgrades));
        else
            EndHold();
    }

    private async Task SendAsync(Dictionary<string, int> levels)
    {
        await network.Do(new CampusRequest { ReportUpgrades = levels }).FetchAsync<CampusResponse>();
        EndHold();
    }

    private void EndHold()
    {
        bulkUpgrades.Clear();
        (localOffsetData, localInsp, localInspIndex) = (null, null, null);
        // Runs after the copies are gone, so the rows return to the server's data.
        Initialize();
    }
}
