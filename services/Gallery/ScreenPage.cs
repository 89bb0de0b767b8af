using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A page that is a screen of the game: the game itself starts, logs in a player who has been here for a while, and opens the route.
/// Every route has such a page by itself. One needs a class only if its screen must be handed something.
/// </summary>
/// <param name="userObjects">What the screen is opened with, made from the running game's services.</param>
public class ScreenPage(string route, Func<IComponentContext, object?[]>? userObjects = null) : GalleryPage
{
    public string Route => route;

    public override void Build(SceneObject root)
    {
        var (host, opened) = (root.Host, new TaskCompletionSource());
        var pages = host.Part<GalleryPages>();
        pages.LeavesOnBack = false;
        pages.Opening = opened.Task;
        host.Part<StartDetour>().Open = async () =>
        {
            try
            {
                await OpenAsync(GameLifetimeScope.FindFast()!.Container!);
            }
            finally
            {
                opened.TrySetResult();
            }
        };
        pages.Closing += End;
        BootScene.Load(host);

        void End()
        {
            pages.Closing -= End;
            host.Part<StartDetour>().Open = null;
            GameLifetimeScope.FindFast()?.SceneObject.DestroyNow();
            BootScene.Replace(host, "Gallery");
        }
    }

    /// <summary>Popups and screens that lie above others get an empty one below them.</summary>
    public virtual async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var popups = services.Resolve<PopupFactory>();
        var setting = popups.Settings.GetRoute(route) ?? throw new ArgumentException(
            $"No file below content/routes has the route '{route}'{NearMiss.Hint(route, popups.Settings.TemplateAssetReferences.Select(x => x.Name))}");
        if (!typeof(IVisualCanvasView).IsAssignableFrom(setting.ViewType))
            await popups.ChangeToPopupAsync<EmptyScreenView>();
        return await popups.ShowPopupFromSettingsAsync<IVisualBase>(setting, await HandAsync(services));
    }

    /// <summary>Returns false when the screen was closed before it was ready.</summary>
    protected static async Task<bool> AwaitAsync(IVisualBase view, Func<bool> isReady)
    {
        await Wait.Until(() => view.IsNullEngineObj() || isReady());
        return !view.IsNullEngineObj();
    }

    /// <summary>For a screen that needs something from the server.</summary>
    protected virtual Task<object?[]> HandAsync(IComponentContext services) => Task.FromResult(userObjects?.Invoke(services) ?? []);
}

/// <summary>An empty screen below popups that are shown alone. When the last of them is closed, it opens the home screen.</summary>
public sealed class EmptyScreenView : UICanvasView<EmptyViewModel>
{
    private const double SecondsForAnother = 0.3;

    [Inject] private PopupFactory popups = null!;
    [Inject] private IHomeNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    protected override void OnViewReturn() => GoHomeAsync().Forget();

    private async Task GoHomeAsync()
    {
        await Wait.Seconds(SecondsForAnother);
        if (!IsDestroyed && popups.GetCurrentPopup() == (IVisualBase)this)
            await navigation.GoHomeAsync(waitInit: false);
    }
}

/// <summary>A page for every route.</summary>
internal sealed class RoutePages : IGallerySource
{
    private static readonly string[] aroundScreens = ["Loading", "NavBarCanvasView", "PerformanceTrackingCanvas", "EmptyScreen"];

    public IEnumerable<(string Name, string Group, Func<GalleryPage> Create)> Find()
    {
        var content = ContentFolder.Find();
        return PopupViewsConfigurationAsset.Load(Path.Combine(content, "routes"), Path.Combine(content, "gallery")).TemplateAssetReferences
            .Select(static x => x.Name).Except(aroundScreens)
            .Select(static x => (x, "Screens", (Func<GalleryPage>)(() => new ScreenPage(x))));
    }
}
