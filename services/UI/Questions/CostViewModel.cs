using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>For popups that may cost stones.</summary>
public abstract class CostViewModel(IInventoryProvider inventory) : EmptyViewModel
{
    private long cost;

    public long Cost
    {
        get => cost;
        private set
        {
            if (!SetProperty(ref cost, value))
                return;
            OnPropertyChanged(nameof(HasCost));
            OnPropertyChanged(nameof(IsFree));
            OnPropertyChanged(nameof(CanAfford));
            OnPropertyChanged(nameof(CurrencyQuantity));
        }
    }

    public bool HasCost => cost > 0;
    public bool IsFree => !HasCost;
    public bool CanAfford => cost == 0 || CurrencyQuantity >= cost;
    public long CurrencyQuantity => inventory.GetAmount(InventoryKeys.TotalStones);

    public void Initialize(long price) => Cost = price;
}

public sealed class GenericTextInputViewModel(IInventoryProvider inventory) : CostViewModel(inventory);

public sealed class GenericDateInputViewModel(IInventoryProvider inventory) : CostViewModel(inventory);
