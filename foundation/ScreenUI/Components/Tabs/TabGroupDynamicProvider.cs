/*
 * Builds tabs from a template and gives each a page instantiated from a loaded asset. OnCreated
 * must run first: it finds the group, opens the asset scope and hides the template.
 * CreateTabAndContent then adds the tab to the group at once and attaches the page when the load
 * has finished, so until then the tab has no content to show.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Creates tabs while the game runs, each with a page loaded by its address.</summary>
[Requires(typeof(TabsGroup))]
public sealed class TabGroupDynamicProvider : Component
{
    [Authored] private Tab TabTemplate = null!;
    [Authored] private RectTransform ContentContainer = null!;
    private TabsGroup tabGroup = null!;
    private IAssetCatalogService assetCatalogService = null!;
    private InjectableInstantiator instantiator = null!;
    private IAssetScope? assetScope;

    public TabsGroup TabGroup => tabGroup;

    [Inject]
    public void Constructor(IAssetCatalogService assets, InjectableInstantiator creator) => (assetCatalogService, instantiator) = (assets, creator);

    public async Task<(Tab Tab, SceneObject Content)> CreateTabAndContent(string name, string localizedTableEntry, string contentAddress)
    {
        var tab = instantiator.Builder(TabTemplate).SetParent(tabGroup.Transform).Instantiate()!;
        tab.SceneObject.SetActive(true);
        // SetTabsGroup reports a selected tab to its new group, so the copy is switched off before
        // it joins.
        tab.SetIsOnWithoutNotify(false);
        tab.group = tabGroup;
        tab.SceneObject.Name = $"Tab {name}";
        if (tab.GetComponentInChildren<Label>() is { } label)
            instantiator.GetOrAddComponent<LocalizeTextEvent>(label.SceneObject).SetTableAndEntryFromPath(localizedTableEntry);

        var content = await CreateContentAsync(contentAddress);
        tab.content = content;
        content.SetActive(false);
        return (tab, content);
    }

    public async Task<SceneObject> CreateContentAsync(string address)
    {
        // Without an asset scope nothing is loaded, and the call ends in the same exception as a
        // load that returns null.
        var template = assetScope is null ? null : await assetScope.LoadAssetAssetAsync<SceneObject>(address);
        if (template is null)
            throw new InvalidOperationException($"The page '{address}' can't be loaded.");
        return instantiator.Builder(template).SetParent(ContentContainer).UseTemplateName().Instantiate()!;
    }

    protected override void OnCreated()
    {
        tabGroup = GetComponent<TabsGroup>()!;
        // The services must be injected before this runs, or assetScope stays null and every page
        // request throws.
        assetScope = assetCatalogService?.GetScope(SceneObject);
        TabTemplate.SceneObject.SetActive(false);
    }
}
