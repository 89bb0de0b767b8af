using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>
/// The price of one step of training of one piece of equipment, and whether the player can pay it. It spends into a transaction of its own,
/// which ends when it is disposed: whoever asks for a price must dispose it.
/// </summary>
public abstract partial class EquippableInstanceCosts : ObservableObject, IDisposable
{
    [ObservableProperty] private CurrencyCost rarePeculiarDust = null!;
    [ObservableProperty] private CurrencyCost dragonEvoOrb = null!;
    [ObservableProperty] private CurrencyCost divineEvoOrb = null!;
    [ObservableProperty] private CurrencyCost bottledHistoryLight = null!;
    [ObservableProperty] private CurrencyCost arcaneLight = null!;
    [ObservableProperty] private CurrencyCost emptyBottle = null!;
    [ObservableProperty] private CurrencyCost peculiarDust = null!;
    [ObservableProperty] private CurrencyCost gold = null!;
    [ObservableProperty] private CurrencyCost recipe = null!;
    private bool disposedValue;

    protected EquippableInstanceCosts(IBattleStatPresetProvider presets, INLInventoryProvider inventory, string? description)
    {
        (Presets, Inventory) = (presets, inventory);
        InventoryTransaction = inventory.BeginTransaction(description);
    }

    public INLInventoryTransaction InventoryTransaction { get; }
    protected IBattleStatPresetProvider Presets { get; }
    protected INLInventoryProvider Inventory { get; }
    protected PackagePayout PackagePayout { get; private set; } = new();

    /// <summary>All that has to be paid, in this order.</summary>
    protected virtual IEnumerable<CurrencyCost> Lines =>
        [RarePeculiarDust, DragonEvoOrb, DivineEvoOrb, BottledHistoryLight, ArcaneLight, EmptyBottle, PeculiarDust, Gold, Recipe];

    /// <summary>Prices the step anew, with what the player holds now.</summary>
    public virtual void UpdateCosts()
    {
        PackagePayout = BuildPackagePayout();
        RarePeculiarDust = Item(ImproveItemName.RarePeculiarDust);
        DragonEvoOrb = Item(ImproveItemName.DragonEvoOrb);
        DivineEvoOrb = Item(ImproveItemName.DivineEvoOrb);
        BottledHistoryLight = Item(ImproveItemName.BottledHistoryLight);
        ArcaneLight = CurrencyCost.Tickets(PackagePayout.Tickets, Inventory, Constants.ARCANE_LIGHT);
        EmptyBottle = CurrencyCost.Tickets(PackagePayout.Tickets, Inventory, Constants.EMPTY_BOTTLE);
        PeculiarDust = Item(ImproveItemName.PeculiarDust);
        Gold = CurrencyCost.Gold(PackagePayout.Currency, Inventory);

        CurrencyCost Item(ImproveItemName item) => CurrencyCost.ImproveItems(PackagePayout.ImproveItems, Inventory, item);
    }

    public bool CanSpend() => Lines.All(CanPay);

    public bool Spend() => CanSpend() && Lines.All(InventoryTransaction.Consume);

    public bool CanSpendArcane() => CanPay(ArcaneLight) && CanPay(EmptyBottle);

    public bool SpendArcane() => InventoryTransaction.Consume(ArcaneLight) && InventoryTransaction.Consume(EmptyBottle);

    public bool CanSpendHistory() => CanPay(BottledHistoryLight);

    public bool SpendHistory() => InventoryTransaction.Consume(BottledHistoryLight);

    public void Dispose()
    {
        if (disposedValue)
            return;
        disposedValue = true;
        InventoryTransaction.Dispose();
        GC.SuppressFinalize(this);
    }

    protected abstract PackagePayout BuildPackagePayout();

    protected virtual bool CanPay(CurrencyCost line) => Inventory.CanConsume(line);

    /// <summary>A new object for bindings to notice; it shares the transaction, and the former one is dropped.</summary>
    protected T Repriced<T>() where T : EquippableInstanceCosts
    {
        UpdateCosts();
        return (T)MemberwiseClone();
    }

    protected CurrencyCost RecipeFor(Brindle.Battle.IEquipableModel model, int step) =>
        CurrencyCost.Recipes(PackagePayout.Recipes, Inventory, Tables.CreateRecipeName(model, Presets.GetEquipablePreset(model.PresetTrack, step).Level));
}
