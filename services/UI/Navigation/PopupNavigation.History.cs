using System.Diagnostics.CodeAnalysis;
using Brindle;

namespace Nightlore;

public sealed partial class PopupNavigation
{
    private readonly List<HistoryEntry> history = [];

    /// <summary>The way back from one screen, in place of the screen below it. It ends with that screen.</summary>
    private (string From, string Path)? wayBack;

    /// <summary>May come several times for one navigation.</summary>
    public event Action? OnHistoryChanged;

    /// <summary>Oldest first; the last one is where the player is.</summary>
    public IReadOnlyList<HistoryEntry> History => history;
    public int CountHistory => history.Count;
    public int LastIndexHistory => history.Count - 1;

    public bool TryPeekHistory([NotNullWhen(true)] out HistoryEntry? entry) => (entry = history.Count > 0 ? history[^1] : null) is not null;

    public HistoryEntry PeekHistory() => history[^1];

    public bool TryPopHistory([NotNullWhen(true)] out HistoryEntry? entry) => (entry = history.Count > 0 ? PopHistory() : null) is not null;

    public HistoryEntry PopHistory(bool dontNotify = false)
    {
        var last = history[^1];
        history.RemoveAt(history.Count - 1);
        if (!dontNotify)
            NotifyHistoryChanged();
        return last;
    }

    public void PushHistory(HistoryEntry entry)
    {
        history.Add(entry);
        NotifyHistoryChanged();
    }

    public void ReplaceHistory(HistoryEntry entry)
    {
        if (history.Count > 0)
            history.RemoveAt(history.Count - 1);
        PushHistory(entry);
    }

    public void ReplaceRoute(PopupAssetReferenceSetting? route)
    {
        if (route is not null)
            ReplaceHistory(new(route));
    }

    /// <summary>A full-screen view replaces the whole stack, so its route becomes the whole history.</summary>
    public void PushOrReplaceRoute(PopupAssetReferenceSetting? route)
    {
        if (route is null)
            return;
        if (PopupViewsConfigurationAsset.IsRouteReplacingHistoryStack(route) || typeof(IVisualCanvasView).IsAssignableFrom(route.ViewType))
        {
            history.Clear();
            wayBack = null;
        }
        PushHistory(new(route));
    }

    public bool PopEntireHistoryStackUntil(Func<HistoryEntry, bool>? until = null, bool dontNotify = false)
    {
        var count = history.Count;
        while (history.Count > 0 && !(until?.Invoke(history[^1]) ?? false))
            PopHistory(dontNotify);
        return history.Count != count;
    }

    public bool HistoryContainsName(string name) => history.Exists(x => x.Route.Name == name);

    public int FindHistoryIndexInReverse(Predicate<HistoryEntry> predicate, int startIndex = -1)
    {
        var start = startIndex < 0 ? LastIndexHistory : Math.Min(startIndex, LastIndexHistory);
        return start < 0 ? -1 : history.FindLastIndex(start, predicate);
    }

    public void BuildPathPartsFromHistory(List<string> parts) => parts.AddRange(history.Select(x => x.Route.Name));

    public async Task<bool> CloseAllUntilWeReachRouteContainedInStack(string name)
    {
        var changed = PopEntireHistoryStackUntil(x => x.Route.Name == name, dontNotify: true);
        if (popupFactory.FindTopPopup<IVisualBase>(x => x.PopupCreationSettings?.Name == name) is { } view)
            await popupFactory.CloseAllUntilThisPopup(view);
        NotifyHistoryChanged();
        return changed;
    }

    private void NotifyHistoryChanged()
    {
        if (wayBack is { } way && !HistoryContainsName(way.From))
            wayBack = null;
        OnHistoryChanged?.Invoke();
    }

    /// <summary>Cuts history and popups back to a route, or to the lowest screen when it isn't there.</summary>
    private async Task<bool> DestroyHistoryAndPopupFactoryUntilWeReachRoute(string name)
    {
        var changed = PopEntireHistoryStackUntil(x => x.Route.Name == name, dontNotify: true);
        while (changed && popupFactory.CanClosePopupOnTop && popupFactory.GetCurrentPopupCreationSetting()!.Name != name)
            await popupFactory.ClosePopupOnTopAsync();
        NotifyHistoryChanged();
        return changed;
    }

    /// <summary>Whether other screens open or close on the way, which would be seen for a moment.</summary>
    private bool LeadsOverOthers(PopupAssetReferenceSetting route) =>
        route.History.HistoryStackOption != HistoryStackOption.PinnedToTop && !HistoryContainsName(route.Name)
        && (route.History.HistoryStackOption == HistoryStackOption.Replace
            ? history.Count > 1
            : route.History.RequiredParents.Length > 0 && (!TryPeekHistory(out var last) || !route.History.RequiredParents.Contains(last.Route.Name)));

    /// <summary>Prepares the history for a route: closes screens above its parents, or opens missing parents.</summary>
    private async Task<bool> UpdateHistoryStackForRouteSettings(PopupAssetReferenceSetting route)
    {
        var option = route.History.HistoryStackOption;
        if (option == HistoryStackOption.PinnedToTop)
            return false;
        if (option == HistoryStackOption.Replace || HistoryContainsName(route.Name))
            return await DestroyHistoryAndPopupFactoryUntilWeReachRoute(route.Name);
        if (FindParentEntryForPush(route.History, out var parent))
            return parent is not null && await DestroyHistoryAndPopupFactoryUntilWeReachRoute(parent.Route.Name);

        if (GatherParentRoutesRequiredToCreateNewEntry(route.History) is not { Count: > 0 } chain)
            return false;
        var below = chain[0].History.RequiredParents.Length > 0 && FindParentEntryForPush(chain[0].History, out var entry) ? entry?.Route.Name : null;
        await DestroyHistoryAndPopupFactoryUntilWeReachRoute(below ?? chain[0].Name);
        return await AutoNavigateWithRoutesUnsafeAsync(chain);
    }

    /// <summary>True when the route may be pushed as things are; the entry is the one that it goes above.</summary>
    private bool FindParentEntryForPush(NavigationHistorySettings route, out HistoryEntry? entry)
    {
        entry = null;
        if (route.HistoryStackOption == HistoryStackOption.Replace)
            return true;
        if (route.RequiredParents.Length == 0)
        {
            TryPeekHistory(out entry);
            return true;
        }
        entry = history.Find(x => route.RequiredParents.Contains(x.Route.Name));
        return entry is not null;
    }

    /// <summary>The shortest way from a route that may be pushed now down to a parent of the wanted one.</summary>
    private List<PopupAssetReferenceSetting>? GatherParentRoutesRequiredToCreateNewEntry(NavigationHistorySettings target)
    {
        List<PopupAssetReferenceSetting>? best = null;
        foreach (var parent in target.RequiredParents)
        {
            if (settings.GetRoute(parent) is { } route && FindChainTo(route) is { } chain && (best is null || chain.Count < best.Count))
                best = chain;
        }
        return best;
    }

    private List<PopupAssetReferenceSetting>? FindChainTo(PopupAssetReferenceSetting parent)
    {
        var childOf = new Dictionary<PopupAssetReferenceSetting, PopupAssetReferenceSetting?> { [parent] = null };
        var queued = new Queue<PopupAssetReferenceSetting>([parent]);
        while (queued.TryDequeue(out var route))
        {
            if (FindParentEntryForPush(route.History, out _))
            {
                var chain = new List<PopupAssetReferenceSetting>();
                for (var at = route; at is not null; at = childOf[at])
                    chain.Add(at);
                return chain;
            }
            foreach (var name in route.History.RequiredParents)
            {
                if (settings.GetRoute(name) is { } next && childOf.TryAdd(next, route))
                    queued.Enqueue(next);
            }
        }
        return null;
    }

    /// <summary>Opens one after another; false when one can't be opened, and those before it stay.</summary>
    private async Task<bool> AutoNavigateWithRoutesUnsafeAsync(List<PopupAssetReferenceSetting> chain)
    {
        foreach (var route in chain)
        {
            if (route.ViewType is not { } type || !popupFactory.CanPopup(type) || !CanAutoNavigateRequest(route))
                return false;
            var userObjects = RequestForUserObjects(route) ?? [];
            if (!TryPeekHistory(out var last) || last.Route.Name != route.Name)
                PushOrReplaceRoute(route);
            if (await popupFactory.ShowPopupFromSettingsAsync<IVisualCanvasBase>(route, userObjects) is null)
                return false;
        }
        return true;
    }

    /// <summary>Popups are opened and closed past the navigation, too. Runs in every change of the stack, also within a navigation.</summary>
    private void FixHistoryIfNeeded()
    {
        if (popupFactory.Depth == 0 || IsHistoryInStep())
            return;
        history.Clear();
        history.AddRange(popupFactory.AllEntriesOnStack.Reverse().Select(x => new HistoryEntry(x.Setting)));
        NotifyHistoryChanged();
    }

    private bool IsHistoryInStep()
    {
        var i = history.Count;
        foreach (var entry in popupFactory.AllEntriesOnStack)
        {
            if (--i < 0 || history[i].Route.Address != entry.Setting.Address)
                return false;
        }
        return i == 0;
    }
}
