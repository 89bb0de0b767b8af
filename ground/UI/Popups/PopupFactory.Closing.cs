using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private const string LastScreenStays = "Cannot close top popup, must use ChangeToPopup";

    public async Task ClosePopupOnTopAsync()
    {
        if (!TryPopTop(out var entry))
            return;
        UpdateStackSortOrder();
        await DoPopupCloseTransitionAsync(entry);
        OnTransitionCompleted?.Invoke();
        NotifyStackChanged();
    }

    public void ClosePopupOnTopImmediate()
    {
        if (!TryPopTop(out var entry))
            return;
        UpdateStackSortOrder();
        if (entry.Popup.Live() is IVisualViewUnloadBeforeExitAsync unloading)
            unloading.UnloadBeforeExitAsync().Forget();
        EndWithoutTransition(entry);
        OnTransitionCompleted?.Invoke();
    }

    public void CloseThisPopup(IVisualBase view) => CloseThisPopupAsync(view).Forget();

    public Task CloseThisPopupAsync(SceneObject inView) =>
        inView != null && inView.Transform.TryGetInSelfOrAncestor<IVisualBase>(out var view) ? CloseThisPopupAsync(view) : Task.CompletedTask;

    /// <summary>Closes a popup wherever it is; ends when it is gone from the screen.</summary>
    public async Task CloseThisPopupAsync(IVisualBase view)
    {
        if (view.IsNullEngineObj())
            return;
        if (IndexOfPinnedPopup(view) is >= 0 and var index)
            await Logged(ClosePinnedPopupAsync(index));
        else if (ReferenceEquals(GetCurrentPopup(), view))
            await Logged(ClosePopupOnTopAsync());
        else if (GetStackDepthForPopup(view) == 0)
            logger.LogError("Popup Factory", LastScreenStays);
        else if (popupStack.FirstOrDefault(x => ReferenceEquals(x.Popup, view)) is { } entry && !queuedForExit.Contains(entry))
            await Logged(CloseInsideStackAsync(entry));
    }

    /// <summary>Everything above the view goes, pinned popups too.</summary>
    public async Task CloseAllUntilThisPopup(IVisualBase view)
    {
        var index = IndexOfPinnedPopup(view);
        if (index < 0 && (ReferenceEquals(GetCurrentPopup(), view) || GetStackDepthForPopup(view) < 0))
            return;

        var closings = new List<Task>();
        for (var i = pinnedPopups.Count - 1; i > index; i--)
            closings.Add(Logged(ClosePinnedPopupAsync(i)));
        if (index < 0)
            closings.Add(CloseEveryPopupUntil(x => ReferenceEquals(x.Popup, view)));
        await Task.WhenAll(closings);
    }

    public async Task CloseEveryPopupUntil(Func<PopupStackEntry, bool>? predicate)
    {
        if (popupStack.Count == 0)
            return;
        OnTransitionStarted?.Invoke();
        var leaving = new List<PopupStackEntry>();
        while (predicate is not null && popupStack.TryPeek(out var top) && !predicate(top))
        {
            QueuePopupEntryForExit(popupStack.Pop());
            leaving.Add(top);
        }
        await Task.WhenAll(leaving.Select(x => Logged(DoPopupCloseTransitionAsync(x))).ToArray());
        UpdateStackSortOrder();
        OnTransitionCompleted?.Invoke();
    }

    private bool TryPopTop([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out PopupStackEntry? entry)
    {
        entry = null;
        if (popupStack.Count < 2)
        {
            logger.LogError("Popup Factory", LastScreenStays);
            return false;
        }
        OnTransitionStarted?.Invoke();
        entry = popupStack.Pop();
        QueuePopupEntryForExit(entry);
        return true;
    }

    /// <summary>The entry keeps its place until it has faded out, so that the others don't jump.</summary>
    private async Task CloseInsideStackAsync(PopupStackEntry entry)
    {
        OnTransitionStarted?.Invoke();
        QueuePopupEntryForExit(entry);
        await Logged(DoPopupCloseTransitionAsync(entry));
        RemoveFromStack(entry);
        UpdateStackSortOrder();
        // What the top one inherits may have come from this one.
        ApplyStateOfTop();
        OnTransitionCompleted?.Invoke();
    }

    private async Task ClosePinnedPopupAsync(int index)
    {
        if (host.ExitToken.IsCancellationRequested)
            return;
        var entry = pinnedPopups[index];
        pinnedPopups.RemoveAt(index);
        OnTransitionStarted?.Invoke();
        await Logged(DoPopupCloseTransitionAsync(entry));
        if (host.ExitToken.IsCancellationRequested)
            return;
        DestroyAllObjectsInPopupEntry(entry);
        ApplyStateOfTop();
        UnloadAllEmptyScenesAndResources();
        OnTransitionCompleted?.Invoke();
        NotifyStackChanged();
    }

    private void RemoveFromStack(PopupStackEntry entry)
    {
        if (!popupStack.Contains(entry))
            return;
        var above = host.Lists.Take<PopupStackEntry>();
        while (popupStack.Pop() is var top && !ReferenceEquals(top, entry))
            above.Add(top);
        for (var i = above.Count - 1; i >= 0; i--)
            popupStack.Push(above[i]);
        host.Lists.Give(above);
    }

    private void QueuePopupEntryForExit(PopupStackEntry? popupData)
    {
        if (popupData is not null && !queuedForExit.Contains(popupData))
            queuedForExit.Add(popupData);
    }

    /// <summary>Whatever a transition left undone.</summary>
    private void EndWithoutTransition(PopupStackEntry entry)
    {
        if (entry.Popup.Live() is IVisualPopupFactoryState { MarkedByPopupFactoryForExit: false })
            MarkPopupForExitAndUpdateLifeCycle(entry.Popup);
        else if (queuedForExit.Contains(entry))
            ProcessPopupsLifecycleWaitingToExit();
    }

    private void MarkPopupForExitAndUpdateLifeCycle(IVisualCanvasBase? popup)
    {
        if (popup.IsNullEngineObj())
            return;
        if (popup is IVisualPopupFactoryState state)
            state.MarkedByPopupFactoryForExit = true;
        ProcessPopupsLifecycleWaitingToExit();
        UpdateStackSortOrder();
    }

    /// <summary>Ends every queued view that has faded out, and gives the screen back to the top one.</summary>
    private void ProcessPopupsLifecycleWaitingToExit()
    {
        var hadQueue = queuedForExit.Count > 0;
        for (var i = queuedForExit.Count - 1; i >= 0; i--)
        {
            // An exit may itself close others.
            if (i >= queuedForExit.Count || queuedForExit[i] is not { } entry || !(entry.IsGone || IsMarked(entry)))
                continue;
            queuedForExit.RemoveAt(i);
            DestroyAllObjectsInPopupEntry(entry);
        }
        UpdateHiddenViews();
        if (hadQueue && !ReferenceEquals(FindTopThatStays(), currentlyInPopupShowTransition))
            ReturnToTop();
        UnloadAllEmptyScenesAndResources();
        NotifyStackChanged();
    }

    private void ReturnToTop()
    {
        if (FindTopThatStays() is not { } top)
            return;
        // Whoever returns begins to move and to speak, and can be seen by then.
        UpdateHiddenViews();
        Guarded(top.ReturnView);
        ApplyStateOfTop();
    }

    private void ApplyStateOfTop()
    {
        if (FindTopThatStays() is { } top)
            ChangeViewStateAndNavBar(top);
        UpdateHiddenViews();
    }

    /// <summary>One that leaves from inside the stack keeps its place until it is gone, and may come out on top.</summary>
    private IVisualCanvasBase? FindTopThatStays()
    {
        foreach (var entry in popupStack)
        {
            if (!IsLeaving(entry))
                return entry.Popup.Live();
        }
        return null;
    }

    private void DestroyAllObjectsInPopupEntry(PopupStackEntry popupData)
    {
        if (popupData.Popup.Live() is { } view)
        {
            Guarded(view.ExitView);
            if (view.SceneObject.GetComponent<UICameraStackController>() is { IsActiveAndEnabled: true } camera)
                Guarded(camera.Pop);
            view.SceneObject.Destroy();
        }
        if (popupData.PopupScope != null)
            popupData.PopupScope.SceneObject.Destroy();
        var operation = popupData.TakeOperation();
        if (operation.IsValid)
            assetCatalogService.Release(operation);
    }

    private void NotifyStackChanged() => OnStackChanged?.Invoke();

    private bool IsLeaving(PopupStackEntry entry) => IsMarked(entry) || queuedForExit.Contains(entry);

    private static bool IsMarked(PopupStackEntry entry) => entry.Popup is IVisualPopupFactoryState { MarkedByPopupFactoryForExit: true };
}
