/*
 * Keeps one child that is instantiated from the template at the bound address.
 * ChangeObjectForAddress destroys the former child at once, and OnUpdateObjectAsync makes the new
 * one when its template has loaded, so CurrentObject is null in between, and also after an empty
 * address or a failed load. The token from the LatestTask decides whether a finished load may
 * still make its child.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A child made from the template at a bound address.</summary>
public sealed class AssetTemplateEvent : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_BindAddress = new();
    [Inject] private IAssetCatalogService assetCatalogService = null!;
    private readonly LatestTask load = new();
    private SceneObject? currentObject;
    private string? address;
    private IAssetScope? scope;

    public SceneObject? CurrentObject => currentObject;

    protected override PropertyBindingReference<string> Reference => m_BindAddress;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        load.Cancel();
    }

    protected override void OnValue(string? value) => ChangeObjectForAddress(value);

    public void ChangeObjectForAddress(string? value)
    {
        // During a load there is no child yet, so the same address given again cancels that load
        // and starts another.
        if (!string.IsNullOrEmpty(value) && value == address && currentObject != null)
            return;
        load.Cancel();
        if (currentObject != null)
            currentObject.Destroy();
        (currentObject, address) = (null, null);
        if (string.IsNullOrEmpty(value))
            return;
        OnUpdateObjectAsync(value, load.Begin(DestroyToken)).Forget();
    }

    private async Task OnUpdateObjectAsync(string wanted, CancellationToken cancel)
    {
        try
        {
            scope ??= assetCatalogService.GetScope(SceneObject) ?? throw new InvalidOperationException($"Nobody above {Name} owns assets.");
            address = wanted;
            var template = await scope.LoadAssetAssetAsync<SceneObject>(wanted);
            // The load takes no token, so an outdated one also arrives here and must not add a
            // second child.
            if (template is not null && !cancel.IsCancellationRequested)
                currentObject = scope.InstantiatorBuild(template).SetParent(Transform, false).Instantiate();
        }
        catch (Exception e) when (!cancel.IsCancellationRequested)
        {
            Log.Exception(e, $"What {Name} shows");
        }
    }
}
