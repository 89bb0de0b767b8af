/*
 * Takes popups off the screen: the top one, one inside the stack, a pinned one, or a run down to a
 * given view. An entry of the stack is first queued for exit, then fades out, and is destroyed
 * when ProcessPopupsLifecycleWaitingToExit finds it marked or gone. That method also tells the
 * uncovered top view that it is back. Pinned popups skip the queue and are destroyed by their own
 * closing method. The code that opens screens shares the queue, and ends a replaced screen through
 * EndWithoutTransition.
 */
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
        sorting.UpdateStackSortOrder();
        await DoPopupCloseTransitionAsync(entry);
        OnTransitionCompleted?.Invoke();
        NotifyStackChanged();
    }

    public void ClosePopupOnTopImmediate()
    {
        if (!TryPopTop(out var entry))
            return;
        sorting.UpdateStackSortOrder();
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
        // The order of the cases matters: a pinned view is found first, the top one can be popped,
        // and depth 0 is refused with a log entry. A view inside the stack is closed only if it
        // isn't queued yet, so a second call during its fade does nothing.
        if (IndexOfPinnedPopup(view) is >= 0 and var index)
            await Logged(ClosePinnedPopupAsync(index));
        else if (ReferenceEquals(GetCurrentPopup(), view))
            await Logged(ClosePopupOnTopAsync());
        else if (GetStackDepthForPopup(view) == 0)
            logger.LogError("Popup Factory", LastScreenStays);
        else if (stack.Entries.FirstOrDefault(x => ReferenceEquals(x.Popup, view)) is { } entry && !stack.QueuedForExit.Contains(entry))
            await Logged(CloseInsideStackAsync(entry));
    }

    /// <summary>Closes everything above the view, also pinned popups.</summary>
    public async Task CloseAllUntilThisPopup(IVisualBase view)
    {
        var index = IndexOfPinnedPopup(view);
        if (index < 0 && (ReferenceEquals(GetCurrentPopup(), view) || GetStackDepthForPopup(view) < 0))
            return;

        var closings = new List<Task>();
        // Runs downwards because ClosePinnedPopupAsync removes its entry before its first wait.
        // With A, B and C pinned and A at index 0 as the view, C (2) goes, then B (1), and the
        // lower indexes stay right. For a view in the stack the index is -1, so A goes too.
        for (var i = stack.Pinned.Count - 1; i > index; i--)
            closings.Add(Logged(ClosePinnedPopupAsync(i)));
        if (index < 0)
            closings.Add(CloseEveryPopupUntil(x => ReferenceEquals(x.Popup, view)));
        await Task.WhenAll(closings);
    }

    /// <summary>
    /// Pops until the predicate accepts the top entry, which stays. Without a match the stack ends
    /// up empty, since no last screen is held back here; a null predicate pops nothing, yet both
    /// transition events are raised.
    /// </summary>
    public async Task CloseEveryPopupUntil(Func<PopupStackEntry, bool>? predicate)
    {
        if (stack.Entries.Count == 0)
            return;
        OnTransitionStarted?.Invoke();
        var leaving = new List<PopupStackEntry>();
        while (predicate is not null && stack.Entries.TryPeek(out var top) && !predicate(top))
        {
            stack.QueueForExit(stack.Entries.Pop());
            leaving.Add(top);
        }
        await Task.WhenAll(leaving.Select(x => Logged(DoPopupCloseTransitionAsync(x))).ToArray());
        sorting.UpdateStackSortOrder();
        OnTransitionCompleted?.Invoke();
    }

    private bool TryPopTop([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out PopupStackEntry? entry)
    {
        entry = null;
        // One entry has to remain, so a single screen is refused before an event is raised or the
        // stack changes.
        if (stack.Entries.Count < 2)
        {
            logger.LogError("Popup Factory", LastScreenStays);
            return false;
        }
        OnTransitionStarted?.Invoke();
        entry = stack.Entries.Pop();
        stack.QueueForExit(entry);
        return true;
    }

    /// <summary>The entry stays in the stack until it has faded out, so that the other views keep their order.</summary>
    private async Task CloseInsideStackAsync(PopupStackEntry entry)
    {
        OnTransitionStarted?.Invoke();
        stack.QueueForExit(entry);
        await Logged(DoPopupCloseTransitionAsync(entry));
        stack.Remove(entry);
        sorting.UpdateStackSortOrder();
        // The top view may have inherited settings from this one.
        ApplyStateOfTop();
        OnTransitionCompleted?.Invoke();
    }

    private async Task ClosePinnedPopupAsync(int index)
    {
        if (host.ExitToken.IsCancellationRequested)
            return;
        var entry = stack.Pinned[index];
        // Removed before the fade, so a second request during it no longer finds this popup among
        // the pinned ones.
        stack.Pinned.RemoveAt(index);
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

    /// <summary>Ends a view that its transition didn't end.</summary>
    private void EndWithoutTransition(PopupStackEntry entry)
    {
        // A live view without a mark gets it here. Otherwise, as with a view that is already gone,
        // an entry still in the queue is processed. One that its transition has finished matches
        // neither case and is left alone.
        if (entry.Popup.Live() is IVisualPopupFactoryState { MarkedByPopupFactoryForExit: false })
            MarkPopupForExitAndUpdateLifeCycle(entry.Popup);
        else if (stack.QueuedForExit.Contains(entry))
            ProcessPopupsLifecycleWaitingToExit();
    }

    private void MarkPopupForExitAndUpdateLifeCycle(IVisualCanvasBase? popup)
    {
        if (popup.IsNullEngineObj())
            return;
        if (popup is IVisualPopupFactoryState state)
            state.MarkedByPopupFactoryForExit = true;
        ProcessPopupsLifecycleWaitingToExit();
        sorting.UpdateStackSortOrder();
    }

    /// <summary>Ends every queued view that has faded out, and tells the top view that it is back.</summary>
    private void ProcessPopupsLifecycleWaitingToExit()
    {
        // Remembered before the loop empties the queue: if nothing was leaving, the top view isn't
        // told that it is back.
        var hadQueue = stack.QueuedForExit.Count > 0;
        for (var i = stack.QueuedForExit.Count - 1; i >= 0; i--)
        {
            // A view's exit may close other views.
            if (i >= stack.QueuedForExit.Count || stack.QueuedForExit[i] is not { } entry || !(entry.IsGone || PopupStack.IsMarked(entry)))
                continue;
            // Off the queue first, so that a nested call from the view's exit can't destroy the
            // same entry twice.
            stack.QueuedForExit.RemoveAt(i);
            DestroyAllObjectsInPopupEntry(entry);
        }
        sorting.UpdateHiddenViews();
        // A view still in its show transition is only just arriving, so it gets no ReturnView.
        if (hadQueue && !ReferenceEquals(stack.FindTopThatStays(), currentlyInPopupShowTransition))
            ReturnToTop();
        UnloadAllEmptyScenesAndResources();
        NotifyStackChanged();
    }

    private void ReturnToTop()
    {
        if (stack.FindTopThatStays() is not { } top)
            return;
        // Shown first, since a returning view may start to move and speak.
        sorting.UpdateHiddenViews();
        Guarded(top.ReturnView);
        ApplyStateOfTop();
    }

    private void ApplyStateOfTop()
    {
        if (stack.FindTopThatStays() is { } top)
            ChangeViewStateAndNavBar(top);
        sorting.UpdateHiddenViews();
    }

    /// <summary>
    /// ExitView runs while the view still exists, then its camera leaves the stack, and only then
    /// are the view and its scope destroyed. The asset operation is released last, because the view
    /// was made from it.
    /// </summary>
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
}
