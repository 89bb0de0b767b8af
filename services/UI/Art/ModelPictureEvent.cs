/*
 * Loads a sprite for a bound value and shows it on the Image of the same object. OnValue leads to
 * Change, which cancels the running load, clears the old sprite where needed and starts ShowAsync;
 * that awaits the subclass's LoadAsync and sets the sprite. Each load has its own token, which
 * tells a late result from the current one.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A picture that belongs to something bound. Only the picture that was requested last is shown.</summary>
public abstract class ModelPictureEvent<T> : BoundWidget<T> where T : class
{
    [Authored] private bool m_HideWhenMissing = true;
    private readonly LatestTask load = new();
    private IAssetCatalogService assetCatalogService = null!;
    private IAssetScope? scope;

    protected Image? Picture { get; private set; }
    protected IModelImageProvider<Model> Pictures { get; private set; } = null!;
    protected ILogger Logger { get; private set; } = null!;

    /// <summary>The former picture stays until the new one is there.</summary>
    protected virtual bool KeepsFormer => false;

    [Inject]
    public void Constructor(IModelImageProvider<Model> provider, ILogger log, IAssetCatalogService assets) =>
        (Pictures, Logger, assetCatalogService) = (provider, log, assets);

    public virtual void UpdateVisibility()
    {
        if (Picture is not null)
            Picture.Enabled = !m_HideWhenMissing || Picture.Sprite is not null;
    }

    protected abstract Task<Sprite?> LoadAsync(T value, IAssetScope assets);

    protected void Change(T? value)
    {
        load.Cancel();
        if (Picture is null)
            return;
        // Null clears the picture even with KeepsFormer, since no load follows that would replace
        // it.
        if (value is null || !KeepsFormer)
            Picture.Sprite = null;
        UpdateVisibility();
        if (value is not null)
            ShowAsync(value, load.Begin(DestroyToken)).Forget();
    }

    protected override void OnCreated()
    {
        // Comes before the base call because Change drops values while Picture is null.
        Picture = GetComponent<Image>();
        base.OnCreated();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        load.Cancel();
    }

    protected override void OnValue(T? value) => Change(value);

    private async Task ShowAsync(T value, CancellationToken cancel)
    {
        try
        {
            // Looked up at the first load and kept for later ones. The exception ends in the catch
            // below and is logged.
            scope ??= assetCatalogService.GetScope(SceneObject) ?? throw new InvalidOperationException($"Nobody above {Name} owns assets.");
            var sprite = await LoadAsync(value, scope);
            // LoadAsync gets no token, so an outdated load is dropped here, after it has ended.
            if (cancel.IsCancellationRequested)
                return;
            Picture!.Sprite = sprite;
            UpdateVisibility();
        }
        catch (Exception e)
        {
            if (!cancel.IsCancellationRequested)
                Logger.LogException(e);
        }
    }
}
