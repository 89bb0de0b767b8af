using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>
/// What the next training step of a piece costs, compared with what the player has. Dispose it after use: that ends the transaction in which it
/// reserves the costs.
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
    private readonly int trackSteps;
    private bool disposedValue;

    /// <param name="trackSteps">How far up the piece goes; none where only research or its rank is priced.</param>
    protected EquippableInstanceCosts(
        CommonEquipable instance, int trackSteps, IBattleStatPresetProvider presets, INLInventoryProvider inventory, string? description)
    {
        (Instance, this.trackSteps, Presets, Inventory) = (instance, trackSteps, presets, inventory);
        InventoryTransaction = inventory.BeginTransaction(description);
    }

    public CommonEquipable Instance { get; private set; }
    public INLInventoryTransaction InventoryTransaction { get; }
    protected IBattleStatPresetProvider Presets { get; }
    protected INLInventoryProvider Inventory { get; }
    protected PackagePayout PackagePayout { get; private set; } = new();

    /// <summary>All that has to be paid, in this order.</summary>
    public virtual IEnumerable<CurrencyCost> Lines =>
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
        var reached = Presets.GetEquipablePreset(Instance.EquipableModel!.PresetTrack, Instance.BattleStatTrackIndex + trackSteps);
        Recipe = CurrencyCost.Recipes(PackagePayout.Recipes, Inventory, Tables.CreateRecipeName(Instance.EquipableModel, reached.Level));

        CurrencyCost Item(ImproveItemName item) => CurrencyCost.ImproveItems(PackagePayout.ImproveItems, Inventory, item);
    }

    /// <exception cref="ArgumentException">A piece of another kind.</exception>
    public void UpdateCosts(CommonEquipable changed)
    {
        if (changed.GetType() != Instance.GetType())
            throw new ArgumentException($"Wrong instance passed, this class only supports {Instance.GetType().Name}");
        Instance = changed;
        UpdateCosts();
    }

    /// <summary>The same price as another object, for bindings to notice. It shares the transaction, and the former one is dropped.</summary>
    public EquippableInstanceCosts Copy() => (EquippableInstanceCosts)MemberwiseClone();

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
}

public static class EquippableInstanceCostsExtensions
{
    /// <summary>Prices the step anew, and gives the result as another object.</summary>
    public static T UpdateAndCopy<T>(this T costs) where T : EquippableInstanceCosts
    {
        costs.UpdateCosts();
        return (T)costs.Copy();
    }
}
