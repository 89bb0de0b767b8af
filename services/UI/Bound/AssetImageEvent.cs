/*
 * Turns a bound address into a sprite on the Image of the same object. OnValue hands the address
 * to ChangeImageForAddress, which either schedules a hide for the next frame or clears the picture
 * and begins a load. OnUpdateSpriteAsync then waits for the sprite, sets it and fades it in if
 * needed. The token from the LatestTask tells a load or fade that it is outdated, and ShowOrHide
 * keeps the Image disabled while it has no sprite.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>An image whose picture is loaded from a bound address. The former one goes at once, a slow new one fades in.</summary>
public sealed class AssetImageEvent : BoundWidget<string>
{
    private const float FadeSeconds = 0.3f;

    [Authored] private PropertyBindingReference<string> m_BindAddress = new();

    /// <summary>Least time in which a picture appears.</summary>
    [Authored] private float m_Delay;
    [Authored] private bool m_Localize;

    /// <summary>Width in pixels of the edges that aren't stretched.</summary>
    [Authored] private float border;
    [Authored] public bool alwaysFade;
    [Inject] private IAssetCatalogService assetCatalogService = null!;
    [Inject] private ILocalization localization = null!;
    private readonly LatestTask load = new();
    private Image? m_Image;
    /// <summary>
    /// Belongs to the last load that was set on the image, not to one that still runs.
    /// </summary>
    private string? address;
    private IAssetScope? scope;
    private Routine? hideRoutine;

    protected override PropertyBindingReference<string> Reference => m_BindAddress;

    protected override void OnCreated()
    {
        m_Image = GetComponent<Image>();
        base.OnCreated();
    }

    protected override void OnEnabled()
    {
        ShowOrHide();
        base.OnEnabled();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        load.Cancel();
    }

    protected override void OnValue(string? value) => ChangeImageForAddress(value);

    public void ChangeImageForAddress(string? value)
    {
        hideRoutine?.Stop();
        hideRoutine = null;
        if (string.IsNullOrEmpty(value))
        {
            hideRoutine = StartRoutine(HideAfterFrame());
            return;
        }
        // The address alone doesn't decide, because Clear leaves it in place: going from A to B
        // and back to A before B has arrived finds address A but no sprite, and has to load again.
        if (m_Image is null || value == address && m_Image.Sprite is not null)
            return;
        Clear();
        OnUpdateSpriteAsync(value, load.Begin(DestroyToken)).Forget();
    }

    /// <summary>An address that is gone and back within a frame changes nothing.</summary>
    private IEnumerator HideAfterFrame()
    {
        yield return null;
        address = null;
        load.Cancel();
        Clear();
    }

    private async Task OnUpdateSpriteAsync(string wanted, CancellationToken cancel)
    {
        try
        {
            scope ??= assetCatalogService.GetScope(SceneObject) ?? throw new InvalidOperationException($"Nobody above {Name} owns assets.");
            var loading = m_Localize
                ? scope.LoadAddressAssetByLocaleAsync<Sprite>(wanted, localization.GetSelectedLocaleCode())
                : scope.LoadAssetAssetAsync<Sprite>(wanted);
            var elapsed = 0f;
            var waited = 0;
            var isSlow = false;
            // Polling lets the load and the least time run side by side. A failed load also counts
            // as completed, and its error comes out at the await below.
            while (!loading.IsCompleted || elapsed < m_Delay)
            {
                elapsed += Host.Time.Delta;
                await Wait.NextFrame(cancel);
                // Frames spent on m_Delay count too. At a target of 60 the limit is 6, so the
                // eighth pass, where the old count is 7, is the first to make the load slow.
                isSlow |= waited++ > Host.Time.TargetFrameRate / 10;
            }
            var sprite = await loading;
            if (cancel.IsCancellationRequested)
                return;
            // The border goes on a new sprite over the same texture and part, so the loaded one
            // stays as it is.
            m_Image!.Sprite = border == 0 || sprite is null ? sprite : new(sprite.Texture, sprite.Part) { Border = new(border, border, border, border) };
            address = wanted;
            // Without a fade the alpha is still set to 1, because a cancelled fade can have left
            // it lower.
            if (alwaysFade || isSlow)
                FadeIn(cancel);
            else
                m_Image.Color = m_Image.Color with { A = 1 };
            ShowOrHide();
        }
        catch (OperationCanceledException) when (cancel.IsCancellationRequested)
        {
            // Another picture is wanted by now.
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The picture of {Name}");
        }
    }

    private void FadeIn(CancellationToken cancel)
    {
        var image = m_Image!;
        image.Color = image.Color with { A = 0 };
        Tween.Value(SceneObject, 0, 1, FadeSeconds, alpha =>
        {
            // Nothing here stops the tween when another load begins, so its later steps must not
            // write their alpha.
            if (!cancel.IsCancellationRequested)
                image.Color = image.Color with { A = alpha };
        });
    }

    private void Clear()
    {
        if (m_Image is not null)
            m_Image.Sprite = null;
        ShowOrHide();
    }

    private void ShowOrHide()
    {
        if (m_Image is not null)
            m_Image.Enabled = m_Image.Sprite is not null;
    }
}
