using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Gems for a piece that can hold only one of each family.</summary>
[DefaultListElement(typeof(GemListElement))]
public sealed class GemContentProvider : ListModelContentProvider<Gem>
{
    [Authored] private PropertyBindingReference<IReadOnlySet<string>> m_EquippedGemFamilies = new();
    private IReadOnlySet<string>? equipped;

    public void UpdateGems(IReadOnlySet<string>? families)
    {
        equipped = families;
        ContentLayout?.MarkForRebuild();
    }

    public bool CanEquipGem(Gem gem) => equipped?.Contains(gem.FamilyName) != true;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_EquippedGemFamilies.Bind(this, UpdateGems);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_EquippedGemFamilies.Unbind();
    }

    protected override void OnSortAndFilter()
    {
        if (equipped is not null)
            DoSortFilter((a, b) => CanEquipGem(b).CompareTo(CanEquipGem(a)), null);
    }
}

public sealed class GemListElement : ListElementT<Gem>
{
    [Inject] private IPopupFactory popupFactory = null!;
    [Inject] private IInventoryProvider inventory = null!;

    /// <summary>The number of free ones.</summary>
    public long Count => Item is { } gem ? inventory.GetAmount(InventoryCategory.FreeGems, gem.Name) : 0;

    public bool CanEquipGem => Item is { } gem && (ContentProvider as GemContentProvider)?.CanEquipGem(gem) != false;

    /// <summary>A press on a gem of a family that is already used explains why it can't be chosen.</summary>
    [Wired]
    public void Choose()
    {
        if (CanEquipGem)
            SendElementSelect();
        else
            popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/EquipmentGemTwice").Forget();
    }

    public override void OnUpdated()
    {
        OnPropertyChanged(nameof(CanEquipGem));
        OnPropertyChanged(nameof(Count));
    }
}
