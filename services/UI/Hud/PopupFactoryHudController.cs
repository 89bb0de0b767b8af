using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the player header and the toasts above the stack and below the pinned popups, as each screen's settings say.</summary>
[GameService]
public sealed class PopupFactoryHudController(
    PopupFactory popupFactory, IAssetCatalogService assetCatalogService, ILogger logger) : IGameEntryStartAsync, IDisposable
{
    private const double SecondsBeforeHeader = 0.2;

    private readonly Host host = Host.Current;
    private NotificationOverlayCanvas? hud;
    private PlayerHeaderReceiver? playerHeader;
    private AssetHandle<SceneObject> template;
    private readonly LatestTask pendingShow = new();
    private bool isStarted;

    public IVisualHud? Hud => hud.Live();
    public IPlayerHeader? PlayerHeader => playerHeader.Live();

    public Task OnGameStartAsync()
    {
        if (isStarted)
            return Task.CompletedTask;
        isStarted = true;
        popupFactory.OnStackChanged += ChangeViewState;
        popupFactory.OnStackOrderUpdatedBeforePinnedPopups += PopupFactory_ApplySortBeforePinnedPopups;
        popupFactory.OnCleanupForRestart += CleanupForRestart;
        ChangeViewState();
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        popupFactory.OnStackChanged -= ChangeViewState;
        popupFactory.OnStackOrderUpdatedBeforePinnedPopups -= PopupFactory_ApplySortBeforePinnedPopups;
        popupFactory.OnCleanupForRestart -= CleanupForRestart;
        pendingShow.Cancel();
        CleanupForRestart();
    }

    /// <summary>The highest screen that has a setting decides. Without one the header is hidden.</summary>
    public bool CalculateHudVisibleFromPopupFactoryStack()
    {
        foreach (var entry in popupFactory.AllEntriesOnStack)
        {
            if (entry.Popup.Live() is not { } view)
                continue;
            if (SettingsOf(view) is not { } settings)
                return false;
            if (settings.ShowPlayerHeader != BooleanStack.Inherit)
                return settings.ShowPlayerHeader == BooleanStack.On;
        }
        return false;
    }

    private int PopupFactory_ApplySortBeforePinnedPopups(int currentSortOrder)
    {
        if (hud == null)
            return currentSortOrder;
        var above = FindSortOrderOfPopupAboveHUD();
        var order = currentSortOrder + PopupFactory.SortOrderScalor;
        return hud.AttachedCanvas.SortingOrder = above < 1 ? order : Math.Min(order, above - 1);
    }

    /// <summary>Order of the lowest box above the header. Between two boxes the header would be the only bright thing.</summary>
    private int FindSortOrderOfPopupAboveHUD()
    {
        var order = 0;
        foreach (var entry in popupFactory.AllEntriesOnStack)
        {
            if (entry.Popup.Live() is not { } view || SettingsOf(view) is not { OverlayAboveHUD: not BooleanStack.Inherit } settings)
                continue;
            if (settings.OverlayAboveHUD == BooleanStack.Off)
                break;
            order = view.AttachedCanvas?.SortingOrder ?? 0;
        }
        return order;
    }

    /// <summary>Shows the header after a moment, so that it doesn't flicker when screens change quickly.</summary>
    private void ChangeViewState()
    {
        if (popupFactory.GetCurrentPopup().Live() is null || host.ExitToken.IsCancellationRequested)
            return;
        if (hud == null)
            Create();
        pendingShow.Cancel();
        if (playerHeader == null)
            return;
        if (!CalculateHudVisibleFromPopupFactoryStack())
        {
            playerHeader.Enabled = false;
        }
        else if (playerHeader.Enabled)
        {
            // Popups give and take stones while the header stays visible behind them.
            playerHeader.UpdateStones();
        }
        else
        {
            WaitAndFadeInHeader(pendingShow.Begin(default)).Forget();
        }
    }

    private async Task WaitAndFadeInHeader(CancellationToken cancel)
    {
        await Wait.Seconds(SecondsBeforeHeader, cancel);
        if (playerHeader != null)
            playerHeader.Enabled = CalculateHudVisibleFromPopupFactoryStack();
    }

    private void Create()
    {
        if (!popupFactory.Settings.NavigationSettings.HudTemplate.IsSet || template.IsValid)
            return;
        template = assetCatalogService.LoadAsset<SceneObject>(popupFactory.Settings.NavigationSettings.HudTemplate);
        template.WhenDone(x =>
        {
            if (x.Result is not { } original || popupFactory.Restarting)
                return;
            hud = popupFactory.InjectableInstantiator.Builder(original).UseTemplateName().InstantiateAs<NotificationOverlayCanvas>();
            if (hud == null)
            {
                logger.LogError(nameof(PopupFactoryHudController),
                    $"The template '{popupFactory.Settings.NavigationSettings.HudTemplate}' gives no {nameof(NotificationOverlayCanvas)}.");
                return;
            }
            host.Scenes.Persistent.Add(hud.SceneObject);
            hud.AttachedCanvas.SortingOrder = popupFactory.HighestSortingOrder + PopupFactory.SortOrderScalor;
            playerHeader = hud.GetComponentInChildren<PlayerHeaderReceiver>();
            if (playerHeader != null)
                playerHeader.Enabled = false;
        });
    }

    private void CleanupForRestart()
    {
        if (hud != null)
            hud.SceneObject.DestroyNow();
        (hud, playerHeader) = (null, null);
        assetCatalogService.Release(template);
        template = default;
    }

    private static HudAttachmentOverrideSettings? SettingsOf(IVisualCanvasBase view) => view.SceneObject.GetComponent<HudAttachmentOverrideSettings>();
}
