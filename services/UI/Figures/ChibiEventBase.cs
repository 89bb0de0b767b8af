using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The small figure of a bound character. Its template is called `{prefix}{name}{suffix}/{prefix}{name}{suffix}`, so that "Wes" may stand for CharWesAcademy.
/// What it was last asked to play it also plays when it comes later, or when another one takes its place.
/// </summary>
public abstract class ChibiEventBase : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_NameBinding = new();

    /// <summary>Where the figure stands; on this object when there is none.</summary>
    [Authored] private Transform? chibiSlotForRenderTransform;
    [Authored] private string m_Prefix = "";
    [Authored] private string m_NamePrefix = "";
    [Authored] private string m_NameSuffix = "";
    [Authored] private string? m_Suffix;

    [Inject] private IAssetCatalogService assetCatalogService = null!;
    [Inject] private ILogger logger = null!;

    private readonly LatestTask load = new();
    private string previousName = "";

    protected override PropertyBindingReference<string> Reference => m_NameBinding;

    /// <summary>Null while no character is bound.</summary>
    protected SkeletonAnimation? Figure { get; private set; }

    /// <summary>Which kind of figure, unless the template says so.</summary>
    protected virtual string DefaultSuffix => "";

    /// <summary>Whether an empty name removes the figure, or leaves the former one.</summary>
    protected virtual bool EmptiesPlace => true;

    public void OnChangedChibi(string? name)
    {
        name ??= "";
        if (name == previousName || name.Length == 0 && !EmptiesPlace)
            return;
        previousName = name;
        load.Cancel();
        Remove();
        if (name.Length > 0)
            OnUpdateSpriteAsync(AddressOf(name), load.Begin(DestroyToken)).Forget();
    }

    protected override void OnValue(string? value) => OnChangedChibi(value);

    protected override void OnDestroyed()
    {
        load.Cancel();
        base.OnDestroyed();
    }

    /// <summary>A new figure has been created.</summary>
    protected abstract void OnArrived(SkeletonAnimation figure);

    private string AddressOf(string name)
    {
        var full = m_NamePrefix + name + m_NameSuffix;
        return $"{m_Prefix}{full}/{full}{m_Suffix ?? DefaultSuffix}";
    }

    private async Task OnUpdateSpriteAsync(string address, CancellationToken cancel)
    {
        try
        {
            var scope = assetCatalogService.GetScope(SceneObject) ?? throw new InvalidOperationException($"Nobody above {SceneObject.Path} owns assets.");
            var template = await scope.LoadAssetAssetAsync<SceneObject>(address);
            if (cancel.IsCancellationRequested || template is null)
                return;
            var person = scope.InstantiatorBuild(template).SetParent(chibiSlotForRenderTransform ?? Transform).Instantiate()!;
            Figure = person.GetComponentInChildren<SkeletonAnimation>();
            if (Figure is not null)
                OnArrived(Figure);
        }
        catch (Exception e)
        {
            if (!cancel.IsCancellationRequested)
                logger.LogException(e);
        }
    }

    private void Remove()
    {
        Figure = null;
        var place = chibiSlotForRenderTransform ?? Transform;
        for (var i = place.ChildCount - 1; i >= 0; i--)
            place.GetChild(i).SceneObject.Destroy();
    }
}
