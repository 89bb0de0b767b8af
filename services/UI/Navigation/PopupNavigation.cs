using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Opens screens by the names of their routes, and keeps the history. The history follows the popup stack, also when other code changes it.
/// </summary>
[GameService]
public sealed partial class PopupNavigation : IRecipient<NavigateMessage>, IRecipient<GoHomeMessage>, IRecipient<GoBackMessage>, IHomeNavigation, IDisposable
{
    private readonly PopupFactory popupFactory;
    private readonly IMessenger messenger;
    private readonly PopupViewsConfigurationAsset settings;
    private readonly ILogger logger;
    private readonly FrameTaskSemaphoreSlim semaphoreSlim = new();

    public PopupNavigation(PopupFactory popupFactory, IMessenger messenger, PopupViewsConfigurationAsset settings, ILogger logger)
    {
        (this.popupFactory, this.messenger, this.settings, this.logger) = (popupFactory, messenger, settings, logger);
        messenger.RegisterAll(this);
        popupFactory.OnStackChanged += FixHistoryIfNeeded;
    }

    public PopupViewsConfigurationAsset Settings => settings;

    public void Dispose()
    {
        OnHistoryChanged = null;
        popupFactory.OnStackChanged -= FixHistoryIfNeeded;
        messenger.UnregisterAll(this);
    }

    public void Receive(NavigateMessage message)
    {
        if (message.Name == settings.Home?.Name)
            GoHomeAsync().Forget();
        else
            Navigate(message.Name, message.UserObjects);
    }

    public void Receive(GoHomeMessage message) => GoHomeAsync().Forget();

    public void Receive(GoBackMessage message) => GoBack();

    public void Navigate(string path, object?[]? userObjects = null) => NavigateAsync(path, userObjects).Forget();

    /// <summary>By a link: the way back leads here again, also where the way there closes this screen.</summary>
    public Task LeadAsync(string path, object?[]? userObjects = null) =>
        popupFactory.FindTopPopup<IComesBack>()?.OwnPath is { } own ? NavigateAndReturnAsync(path, own, userObjects) : NavigateAsync(path, userObjects);

    /// <summary>For screens that may close the screen from which they were opened: their way back is this path instead of the screen below.</summary>
    public async Task NavigateAndReturnAsync(string path, string returnTo, object?[]? userObjects = null)
    {
        await NavigateAsync(path, userObjects);
        if (!TryPeekHistory(out var last) || HistoryContainsName(Split(returnTo).Segments[^1]))
            return;
        // A popup may have opened above the screen already, or a guard may have led elsewhere.
        var place = Split(path).Segments[^1];
        wayBack = (HistoryContainsName(place) ? place : last.Route.Name, returnTo);
        NotifyHistoryChanged();
    }

    public bool LeadsBackFrom(string route) => wayBack?.From == route;

    /// <summary>Opens a path of screens. Calls wait for each other.</summary>
    /// <param name="path">Routes with '/' between them; what follows a '?' is handed over as texts, with '&amp;' between them.</param>
    public async Task<IVisualCanvasBase?> NavigateAsync(string path, object?[]? userObjects = null)
    {
        if (popupFactory.Restarting)
            return null;
        using var held = await semaphoreSlim.EnterAsync();
        return popupFactory.Restarting ? null : await NavigateAsync<IVisualCanvasBase>(path, userObjects);
    }

    /// <summary>Opens what of the path isn't open yet. A failure is logged and gives no view.</summary>
    public async Task<T?> NavigateAsync<T>(string path, object?[]? userObjects = null) where T : class, IVisualCanvasBase
    {
        try
        {
            var (segments, query) = Split(path);
            var given = query.Length == 0 ? userObjects ?? [] : [.. userObjects ?? [], .. query];
            var open = CountOpen(segments);
            if (open < segments.Length - 1)
            {
                await UpdateHistoryStackForRouteSettings(RouteOf(segments[open], path));
                for (var i = open; i < segments.Length - 1; i++)
                    await NavigateInternalAsync(segments[i].Trim(), given);
            }
            return (T?)await NavigateInternalAsync(segments[^1], given);
        }
        catch (Exception e)
        {
            logger.LogException(e);
            return null;
        }
    }

    /// <summary>Goes back to a screen that was closed on the way. The ring is where the player left it.</summary>
    public void ComeBackTo(string path)
    {
        popupFactory.ExpectBack(RouteOf(Split(path).Segments[^1], path));
        ComeBackToAsync(path).Forget();
    }

    /// <summary>Closes what was opened on the way, so that it doesn't remain below.</summary>
    private async Task ComeBackToAsync(string path)
    {
        using var held = await semaphoreSlim.EnterAsync();
        var segments = Split(path).Segments;
        var open = CountOpen(segments);
        using var still = CountHistory > open ? popupFactory.KeepPicture() : null;
        if (still is not null && open > 0)
            await DestroyHistoryAndPopupFactoryUntilWeReachRoute(segments[open - 1]);
        await NavigateAsync<IVisualCanvasBase>(path);
        if (still is not null)
            await popupFactory.SettleAsync();
    }

    public void GoBack() => GoBackAsync().Forget();

    public async Task GoBackAsync()
    {
        if (wayBack is { } way && TryPeekHistory(out var last) && last.Route.Name == way.From)
        {
            // A box above the screen is closed first.
            if (popupFactory.GetCurrentPopupCreationSetting()?.Name != way.From && popupFactory.CanClosePopupOnTop)
                await popupFactory.ClosePopupOnTopAsync();
            else
                ComeBackTo(way.Path);
            return;
        }
        if (history.Count == 0 || !popupFactory.CanClosePopupOnTop)
        {
            if (popupFactory.GetCurrentPopupCreationSetting() is { } only && only.Name != settings.Home?.Name)
                GoHomeAsync().Forget();
            return;
        }
        PopHistory();
        await popupFactory.ClosePopupOnTopAsync();
    }

    /// <param name="waitInit">Shows the home screen only when its data is there. Until then the window keeps its picture.</param>
    public async Task GoHomeAsync(bool waitInit = false)
    {
        if (popupFactory.Restarting)
            return;
        var home = settings.Home ?? throw new InvalidOperationException("The route table has no home.");
        using var still = waitInit ? popupFactory.KeepPicture() : null;
        await DestroyHistoryAndPopupFactoryUntilWeReachRoute(home.Name);
        if (TryPeekHistory(out var last) && last.Route.Name == home.Name)
            return;
        PushOrReplaceRoute(home);
        await popupFactory.ChangeToPopupByAddressAsync(home.Address, null, waitInit);
    }

    private static (string[] Segments, string[] Query) Split(string path)
    {
        var parts = path.Split('?', StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length == 0)
            throw new FormatException("Not a valid route path: " + path);
        return (parts[0].Split('/'), parts.Length > 1 ? parts[1].Split('&', StringSplitOptions.RemoveEmptyEntries) : []);
    }

    /// <summary>How many routes of the path are on the stack already, one above the other.</summary>
    private int CountOpen(string[] segments)
    {
        var stack = popupFactory.AllEntriesOnStack.Reverse().Select(x => x.Setting.Name).ToArray();
        var start = Array.IndexOf(stack, segments[0]);
        var open = 0;
        while (start >= 0 && start + open < stack.Length && open < segments.Length && stack[start + open] == segments[open])
            open++;
        return open;
    }

    private PopupAssetReferenceSetting RouteOf(string name, string text) =>
        settings.GetRoute(name) ?? throw new FormatException("Not a valid route path: " + text);

    private async Task<IVisualCanvasBase?> NavigateInternalAsync(string name, object?[] userObjects)
    {
        var route = RouteOf(name, name);
        // The route's own: others may share its template.
        if (route.ViewType is not { } type)
            throw new FormatException($"Not a valid route path: {name} with addres:{route.Address}");

        if (!route.AllowMultiple && popupFactory.IsCurrentPopupAddress(route.Address))
            return Reload(userObjects);
        // The route's guard is asked before anything closes, and again after missing parents have opened.
        if (!CanAutoNavigateRequest(route))
            return null;

        using var still = LeadsOverOthers(route) ? popupFactory.KeepPicture() : null;
        var changed = await UpdateHistoryStackForRouteSettings(route);
        if (changed && popupFactory.IsCurrentPopupAddress(route.Address))
            return userObjects.Length > 0 ? Reload(userObjects) : popupFactory.GetCurrentPopup();
        if (!popupFactory.CanPopup(type) || !CanAutoNavigateRequest(route))
            return null;

        if (userObjects.Length == 0)
            userObjects = RequestForUserObjects(route) ?? [];
        if (!route.AllowMultiple && history.Exists(x => ReferenceEquals(x.Route, route)))
        {
            await DestroyHistoryAndPopupFactoryUntilWeReachRoute(route.Name);
            return Reload(userObjects);
        }

        if (!TryPeekHistory(out var last) || last.Route.Name != route.Name)
            PushOrReplaceRoute(route);
        else if (changed)
            NotifyHistoryChanged();
        var shown = await popupFactory.ShowPopupFromSettingsAsync<IVisualCanvasBase>(route, userObjects);
        if (still is not null)
            await popupFactory.SettleAsync();
        return shown;
    }

    private IVisualCanvasBase? Reload(object?[] userObjects)
    {
        var view = popupFactory.GetCurrentPopup();
        view?.ReloadView(userObjects);
        return view;
    }

    private bool CanAutoNavigateRequest(PopupAssetReferenceSetting route)
    {
        var request = messenger.Send(new CanIGoHere_NavigateRequestMessage { DesiredNavigateTo = route.Name, FromUserInput = false });
        return !request.HasReceivedResponse || request.Response;
    }

    private object?[]? RequestForUserObjects(PopupAssetReferenceSetting route)
    {
        var request = messenger.Send(new PleaseProvideDefaultUserObjects_NavigateRequestMessage { DesiredNavigateTo = route.Name, FromUserInput = false });
        return request.HasReceivedResponse ? request.Response : null;
    }
}
