using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private UICanvasTooltip? tooltipTemplate;

    public UICanvasTooltip InstantiateTooltip() => tooltipTemplate is null
        ? throw new InvalidOperationException($"The tooltip template '{settings.TooltipTemplate}' is not loaded.")
        : rootInstantiator.Builder(tooltipTemplate).Instantiate()!;

    /// <summary>Loads the template once and keeps it, since tooltips are created without waiting.</summary>
    private async Task InitializeTooltipTemplate()
    {
        if (tooltipTemplate is null && settings.TooltipTemplate.IsSet
            && await assetCatalogService.LoadAsset<SceneObject>(settings.TooltipTemplate).WaitAsync() is { } template)
        {
            tooltipTemplate = template.GetComponent<UICanvasTooltip>();
        }
    }
}
