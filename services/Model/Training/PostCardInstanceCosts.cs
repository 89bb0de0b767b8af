/*
 * Prices one improvement of a postcard, adding a brush line and a token line to the base costs.
 * The constructor prices at once, and a later UpdateCosts rebuilds the payout from the same
 * request and the current Instance. The base class checks and consumes through Lines, so both
 * extra costs are included there.
 */
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Postcards also need brushes, and tokens of their own to awaken.</summary>
public sealed partial class PostCardInstanceCosts : EquippableInstanceCosts
{
    [ObservableProperty] private CurrencyCost maestroBrush = null!;
    [ObservableProperty] private CurrencyCost awk = null!;
    private readonly ImprovePostCardRequest request;

    /// <param name="request">What one step adds; it is never sent.</param>
    public PostCardInstanceCosts(PostCardInstance instance, IBattleStatPresetProvider presets, INLInventoryProvider inventory, ImprovePostCardRequest request)
        : base(instance, request.BattleStatTrackIndexToAdd, presets, inventory, description: null)
    {
        this.request = request;
        // The request must be set before this, since pricing reads it in BuildPackagePayout.
        UpdateCosts();
    }

    public override IEnumerable<CurrencyCost> Lines => base.Lines.Append(MaestroBrush).Append(Awk);

    public void SetTransactionDescription(string description) => InventoryTransaction.Description = description;

    public override void UpdateCosts()
    {
        // Must run first: it renews PackagePayout, which both lines below are made from.
        base.UpdateCosts();
        MaestroBrush = CurrencyCost.MaestroBrushToken(PackagePayout.MaestroBrushTokens, Inventory, Instance.ModelType, total: true);
        // A missing or zero entry leaves the line's cost alone.
        if (PackagePayout.ImproveItems?.GetValueOrDefault(ImproveItemName.MaestroBrush) is { } general and > 0)
            MaestroBrush.AddToCost(general);
        Awk = CurrencyCost.AwkToken(PackagePayout.AwkTokens, Inventory, Instance.ModelType);
    }

    /// <summary>
    /// The cast holds because UpdateCosts(changed) refuses a piece of another type.
    /// </summary>
    protected override PackagePayout BuildPackagePayout() => Tables.CostToImprovePostCard((PostCardInstance)Instance, request, Presets);

    /// <summary>General brushes do for any postcard.</summary>
    protected override bool CanPay(CurrencyCost line) => line == MaestroBrush ? Inventory.CanConsume(line.InventoryKey, line.Cost) : base.CanPay(line);
}
