/*
 * Keeps the cost, the funds and the upgrade button of one room up to date. Initialize sets the
 * room, and Show refreshes the screen then, on return and after an upgrade. A campus message
 * refreshes only the cost and funds, so whatever a subclass adds in Show is not rebuilt by it.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>What the screens of classrooms, playrooms and objects share: the cost of the next level and the button for it.</summary>
public abstract partial class CampusRoomViewModel(INetworkService network, CampusService campus) : VisualViewModelBase, IRecipient<CampusServiceMessage>
{
    /// <summary>
    /// True while an upgrade request is under way, so that a second press doesn't buy another
    /// level.
    /// </summary>
    private bool isUpgrading;

    [ObservableProperty] private bool canUpgrade;
    [ObservableProperty] private string upgradeCost = "";
    [ObservableProperty] private string capital = "";

    /// <summary>There is no next level, or it needs a higher floor of the tower.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CappedKey))] private bool isCapped;

    public string CappedKey => CampusUtils.GetBuildingLevelCap(campus.ConquestLevel) < CampusUtils.BUILDING_MAX_LEVEL ? "CampusClimb" : "CampusLastLevel";

    protected CampusService Campus => campus;
    protected string Room { get; private set; } = "";

    public void Initialize(string? name)
    {
        Room = name ?? "";
        Show();
    }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
    }

    public override void OnReturned()
    {
        base.OnReturned();
        Show();
    }

    public void Receive(CampusServiceMessage message) => ShowFunds();

    /// <summary>
    /// An override has to call this base method, or the cost, the cap and the capital stay as they
    /// were.
    /// </summary>
    protected virtual void Show() => ShowFunds();

    private void ShowFunds()
    {
        CanUpgrade = campus.CanUpgrade(Room, out var cost);
        UpgradeCost = campus.UpgradeCostFormattedString(Room);
        // A negative index in the cost marks that no further level can be bought now.
        IsCapped = cost.Index < 0;
        Capital = CampusUtils.AmountArrayToFormattedString(campus.Capital, campus.CapitalIndex, capLowest: true);
    }

    [RelayCommand]
    private async Task Upgrade()
    {
        if (isUpgrading)
            return;
        isUpgrading = true;
        // The finally block frees the button even if the request throws; Show is skipped then.
        try
        {
            await network.Do(new CampusRequest { Upgrades = new() { [Room] = 1 } }).FetchAsync<CampusResponse>();
            Show();
        }
        finally
        {
            isUpgrading = false;
        }
    }
}
