/*
 * Prices one training step for main and sub accessories, adding an upgrade ticket to the lines
 * that all equipment has. UpdateCosts runs from the base class down: the payout is built from the
 * instance and the request, the common lines and the ticket are taken from it, and the recipe
 * comes last. The two sealed classes follow the same path with their own tables and models. Each
 * stores its instance and request before the first pricing.
 */
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Accessories also need a hammer or another ticket for each step.</summary>
public abstract partial class AccessoryInstanceCosts(IBattleStatPresetProvider presets, INLInventoryProvider inventory, string description)
    : EquippableInstanceCosts(presets, inventory, description)
{
    [ObservableProperty] private CurrencyCost upgradeTicket = null!;

    /// <summary>
    /// CanSpend and Spend go through these lines, so appending the ticket here is what makes it
    /// required and paid.
    /// </summary>
    protected override IEnumerable<CurrencyCost> Lines => base.Lines.Append(UpgradeTicket);

    public override void UpdateCosts()
    {
        base.UpdateCosts();
        // Takes the first ticket the payout lists, whatever its name. With no tickets, a cost
        // built from zeros keeps null out of Lines.
        var ticket = PackagePayout.Tickets?.Keys.FirstOrDefault();
        UpgradeTicket = ticket is null ? new(0, 0, new(InventoryCategory.Tickets, ""), "") : CurrencyCost.Tickets(PackagePayout.Tickets, Inventory, ticket);
    }
}

public sealed class MainAccessoryInstanceCosts : AccessoryInstanceCosts
{
    private readonly ImproveAccessoryRequest request;
    private AccessoryInstance instance;

    /// <param name="request">What one step adds; it is never sent.</param>
    public MainAccessoryInstanceCosts(AccessoryInstance instance, IBattleStatPresetProvider presets, INLInventoryProvider inventory, ImproveAccessoryRequest request)
        : base(presets, inventory, nameof(MainAccessoryInstanceCosts))
    {
        (this.instance, this.request) = (instance, request);
        // Must follow the assignments, since BuildPackagePayout reads both fields.
        UpdateCosts();
    }

    public override void UpdateCosts()
    {
        base.UpdateCosts();
        // Needs the payout that the base call has just built. On track index 3, a request that
        // adds 1 looks up the recipe for 4, and one that adds 0 stays at 3.
        Recipe = RecipeFor(instance.Accessory!, instance.BattleStatTrackIndex + request.BattleStatIndexToAdd);
    }

    public void UpdateCosts(AccessoryInstance changed)
    {
        instance = changed;
        UpdateCosts();
    }

    /// <summary>
    /// The copy is taken after repricing, so both objects hold the new lines. They share one
    /// transaction, and disposing either ends it for both.
    /// </summary>
    public MainAccessoryInstanceCosts UpdateAndCopy() => Repriced<MainAccessoryInstanceCosts>();

    public MainAccessoryInstanceCosts UpdateAndCopy(AccessoryInstance changed)
    {
        // This object changes too, not just the copy that is returned.
        instance = changed;
        return UpdateAndCopy();
    }

    protected override PackagePayout BuildPackagePayout() => Tables.CostToImproveAccessory(instance, request, Presets);
}

public sealed class SubAccessoryInstanceCosts : AccessoryInstanceCosts
{
    private readonly ImproveSubAccessoryRequest request;
    private SubAccessoryInstance instance;

    /// <param name="request">What one step adds; it is never sent.</param>
    public SubAccessoryInstanceCosts(SubAccessoryInstance instance, IBattleStatPresetProvider presets, INLInventoryProvider inventory, ImproveSubAccessoryRequest request)
        : base(presets, inventory, nameof(SubAccessoryInstanceCosts))
    {
        (this.instance, this.request) = (instance, request);
        UpdateCosts();
    }

    public override void UpdateCosts()
    {
        base.UpdateCosts();
        // The sub accessory's model must be cached on the instance before this runs, as it is used
        // without a null check.
        Recipe = RecipeFor(instance.SubAccessory!, instance.BattleStatTrackIndex + request.BattleStatIndexToAdd);
    }

    public void UpdateCosts(SubAccessoryInstance changed)
    {
        // Keeps this object and its transaction, and prices the same request for another instance.
        instance = changed;
        UpdateCosts();
    }

    public SubAccessoryInstanceCosts UpdateAndCopy() => Repriced<SubAccessoryInstanceCosts>();

    public SubAccessoryInstanceCosts UpdateAndCopy(SubAccessoryInstance changed)
    {
        instance = changed;
        return UpdateAndCopy();
    }

    /// <summary>
    /// Called by the base UpdateCosts on each pricing, so it sees the instance that was set last.
    /// </summary>
    protected override PackagePayout BuildPackagePayout() => Tables.CostToImproveSubAccessory(instance, request, Presets);
}
