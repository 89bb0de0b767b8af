using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Gives each kind of item its own cell template; other kinds get the list's.</summary>
public abstract class PackageListContentProvider<T> : AutoScrollListContentProvider<T>
{
    [Authored] private RectTransform? m_MobsItemTemplate;
    [Authored] private RectTransform? m_SpiritItemTemplate;
    [Authored] private RectTransform? m_GemTemplate;
    [Authored] private RectTransform? m_AccessoryItemTemplate;
    [Authored] private RectTransform? m_PostCardItemTemplate;
    [Authored] private RectTransform? m_AwkTokenItemTemplate;
    [Authored] private RectTransform? m_CapitalTemplate;
    [Authored] private RectTransform? m_RecipeTemplate;
    [Authored] private RectTransform? m_ChestTemplate;
    [Authored] private RectTransform? m_MaestroBrushTokenTemplate;

    protected abstract string? CategoryOf(T? row);

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var template in new[]
        {
            m_MobsItemTemplate, m_SpiritItemTemplate, m_GemTemplate, m_AccessoryItemTemplate, m_PostCardItemTemplate,
            m_AwkTokenItemTemplate, m_CapitalTemplate, m_RecipeTemplate, m_ChestTemplate, m_MaestroBrushTokenTemplate,
        })
        {
            ContentLayoutUtility.ApplyTemplateProperties(template, ContentLayoutTransform);
        }
    }

    protected override RectTransform? GetItemTemplate(int index, RectTransform? existingElement) =>
        existingElement?.GetComponent<IListElement>()?.Template ?? GetTemplateForRow(index);

    protected override SceneObject GetTemplateAt(int rowAt) => GetTemplateForRow(rowAt).SceneObject;

    private RectTransform GetTemplateForRow(int row)
    {
        var own = List is null ? null : TemplateOf(CategoryOf(List.ElementAtOrDefault(row)));
        return own != null ? own : ItemTemplate;
    }

    private RectTransform? TemplateOf(string? category) => category switch
    {
        InventoryCategory.Mobs => m_MobsItemTemplate,
        InventoryCategory.PostCards => m_PostCardItemTemplate,
        InventoryCategory.Accessories or InventoryCategory.SubAccessories => m_AccessoryItemTemplate,
        InventoryCategory.Spirits => m_SpiritItemTemplate,
        InventoryCategory.Gems => m_GemTemplate,
        InventoryCategory.AwkTokens => m_AwkTokenItemTemplate,
        nameof(PackagePayout.Capital) => m_CapitalTemplate,
        InventoryCategory.Recipes => m_RecipeTemplate,
        InventoryCategory.Chests => m_ChestTemplate,
        InventoryCategory.MaestroBrushTokens => m_MaestroBrushTokenTemplate,
        _ => null,
    };
}
