using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Explains the item that a screen is bound to; a button beside it is wired to <see cref="ShowInfo"/>.</summary>
public sealed class ShowItemInfoEvent : Component
{
    [Authored] private PropertyBindingReference<string> m_BindName = new();
    [Authored] private PropertyBindingReference<string> m_BindCategory = new();
    [Inject] private IPopupFactory popupFactory = null!;

    private string? itemName;
    private string? category;
    private PackageItemData? packageItem;

    public PackageItemData PackageItem { get => packageItem ??= ItemInfoRow.Create(itemName, category); set => packageItem = value; }

    [Wired]
    public void ShowInfo()
    {
        if (!string.IsNullOrEmpty(itemName))
            InfoPopups.ShowItem(PackageItem, popupFactory);
    }

    [Wired]
    public void ShowReward()
    {
        if (!string.IsNullOrEmpty(itemName))
            InfoPopups.ShowReward(PackageItem, popupFactory);
    }

    protected override void OnEnabled()
    {
        m_BindName.Bind(this, OnName);
        m_BindCategory.Bind(this, OnCategory);
    }

    protected override void OnDisabled()
    {
        m_BindName.Unbind(OnName);
        m_BindCategory.Unbind(OnCategory);
    }

    /// <summary>A cell that is used again must not explain what it showed before.</summary>
    private void OnName(string? value) => (itemName, packageItem) = (value, null);

    private void OnCategory(string? value) => (category, packageItem) = (value, null);
}
