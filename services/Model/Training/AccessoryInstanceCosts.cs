/*
 * Works out what improving an accessory costs and adds a ticket line to the lines of the base
 * class. The two sealed classes differ in the request they keep and in the table method that turns
 * it into a payout. Each of their constructors stores its request and then calls UpdateCosts,
 * which updates the base class and picks the ticket from PackagePayout.
 */
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Accessories also need a hammer or another ticket for each step.</summary>
public abstract partial class AccessoryInstanceCosts(
    CommonEquipable instance, int trackSteps, IBattleStatPresetProvider presets, INLInventoryProvider inventory, string description)
    : EquippableInstanceCosts(instance, trackSteps, presets, inventory, description)
{
    /// <summary>
    /// Null until UpdateCosts has run, which the sealed classes' constructors see to.
    /// </summary>
    [ObservableProperty] private CurrencyCost upgradeTicket = null!;

    /// <summary>
    /// The ticket is taken when Lines is read, so ask for Lines again after an update.
    /// </summary>
    public override IEnumerable<CurrencyCost> Lines => base.Lines.Append(UpgradeTicket);

    public override void UpdateCosts()
    {
        base.UpdateCosts();
        // Only the first ticket of the payout gets a line. A missing or empty table gives null.
        var ticket = PackagePayout.Tickets?.Keys.FirstOrDefault();
        // Without a ticket the line costs 0, so its Show is false, yet views still have an object
        // to bind to.
        UpgradeTicket = ticket is null ? new(0, 0, new(InventoryCategory.Tickets, ""), "") : CurrencyCost.Tickets(PackagePayout.Tickets, Inventory, ticket);
    }
}

public sealed class MainAccessoryInstanceCosts : AccessoryInstanceCosts
{
    private readonly ImproveAccessoryRequest request;

    /// <param name="request">What one step adds; it is never sent.</param>
    public MainAccessoryInstanceCosts(
        AccessoryInstance instance, IBattleStatPresetProvider presets, INLInventoryProvider inventory, ImproveAccessoryRequest request)
        : base(instance, request.BattleStatIndexToAdd, presets, inventory, nameof(MainAccessoryInstanceCosts))
    {
        // Set before UpdateCosts, because BuildPackagePayout reads it.
        this.request = request;
        UpdateCosts();
    }

    protected override PackagePayout BuildPackagePayout() => Tables.CostToImproveAccessory((AccessoryInstance)Instance, request, Presets);
}

public sealed class SubAccessoryInstanceCosts : AccessoryInstanceCosts
{
    private readonly ImproveSubAccessoryRequest request;

    /// <param name="request">What one step adds; it is never sent.</param>
    public SubAccessoryInstanceCosts(
        SubAccessoryInstance instance, IBattleStatPresetProvider presets, INLInventoryProvider inventory, ImproveSubAccessoryRequest request)
        : base(instance, request.BattleStatIndexToAdd, presets, inventory, nameof(SubAccessoryInstanceCosts))
    {
        this.request = request;
        // Called here and not in AccessoryInstanceCosts, whose constructor runs while request is
        // still null.
        UpdateCosts();
    }

    protected override PackagePayout BuildPackagePayout() => Tables.CostToImproveSubAccessory((SubAccessoryInstance)Instance, request, Presets);
}
