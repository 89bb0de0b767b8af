/*
 * Opens views in three ways: as a change that replaces the whole stack, on top of it, or pinned.
 * Each way has a semaphore of its own and goes through LoadAsync, which creates the entry and the
 * view and starts to fetch the data. The opener then reveals the view, runs its transition and
 * enters it once the data is there. The callbacks given to LoadAsync hold what differs; after an
 * error the entry is rolled back and the former top restored. parentPopup and
 * currentlyInPopupShowTransition carry the current screen and the arriving view between these
 * steps.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    /// <summary>Longest time in which the old screen stays while the new one becomes complete.</summary>
    private const double LongestWait = 0.12;

    /// <summary>Number of frames in which rows appear after the data has arrived.</summary>
    private const int SettledFrames = 3;

    private int sceneCounter;

    /// <summary>Each popup gets a camera of its own on the main camera's stack.</summary>
    public bool CameraStackingEnabled { get; set; }

    /// <summary>
    /// Result of LoadAsync once the view is initialized. Fetch may still be running; FetchDataAsync
    /// catches its errors, so awaiting it needs no guard.
    /// </summary>
    private sealed record Opening(PopupStackEntry Entry, IVisualCanvasBase View, Task Fetch);

    /// <summary>
    /// One for each way of opening. A change can hold its own while it awaits data, and that fetch
    /// may open a question on top; with one shared semaphore the two would wait for each other.
    /// </summary>
    private readonly FrameTaskSemaphoreSlim popupOnTopSemaphore = new();
    private readonly FrameTaskSemaphoreSlim popupChangeSemaphore = new();
    private readonly FrameTaskSemaphoreSlim showPinnedGenericSemaphore = new();

    /// <summary>
    /// The class serves as the key and needs exactly one usable route, or the change throws. If the
    /// opening itself fails, the result is null.
    /// </summary>
    public async Task<ImplementT?> ChangeToPopupAsync<ImplementT>(
        Action<ImplementT?>? OnTransitionCompletedOneshot = null, bool initBeforeTransition = false, params object?[]? userObjects)
            where ImplementT : class, IVisualCanvasView =>
        await ChangeToPopupByAddressAsync(
            typeof(ImplementT), OnTransitionCompletedOneshot is null ? null : x => OnTransitionCompletedOneshot(x as ImplementT),
            initBeforeTransition, userObjects) as ImplementT;

    /// <summary>Replaces the whole stack with one screen; pinned popups stay.</summary>
    /// <param name="initBeforeTransition">Keeps the new screen invisible until its data is there.</param>
    public async Task<IVisualCanvasBase?> ChangeToPopupByAddressAsync(
        object addressOrType, Action<IVisualCanvasView?>? OnTransitionCompletedOneshot = null, bool initBeforeTransition = false, params object?[]? userObjects)
    {
        if (IsClosed)
            return null;
        using var held = await popupChangeSemaphore.EnterAsync();
        // A restart may have begun during the wait.
        return IsClosed ? null : await ChangeToPopupNonGenericInternalAsync(addressOrType, OnTransitionCompletedOneshot, initBeforeTransition, userObjects);
    }

    public async Task<ImplementT?> ShowPopupOnTopAsync<ImplementT>(params object?[]? userObjects) where ImplementT : class, IVisualComponentCanvasView =>
        await ShowPopupOnTopByAddressAsync(typeof(ImplementT), userObjects) as ImplementT;

    public async Task<IVisualComponentCanvasView?> ShowPopupOnTopByAddressAsync(object addressOrType, params object?[]? userObjects) =>
        (await ShowOnTopAsync(addressOrType, userObjects)).Live() as IVisualComponentCanvasView;

    /// <summary>Returns the view even if it was closed before it was fully open.</summary>
    private async Task<IVisualCanvasBase?> ShowOnTopAsync(object addressOrType, object?[]? userObjects)
    {
        if (IsClosed)
            return null;
        // Room is made before the wait for the semaphore. A popup beside the list may hold it
        // while its data is fetched; closing that popup ends the wait for the data and so frees
        // the semaphore. An unknown key is passed over here and logged in
        // ShowPopupOnTopInternalAsync.
        if (TryGetPopupSettingByAddressOrType(addressOrType, out PopupAssetReferenceSetting? wanted))
            await MakeRoomBesideListAsync(wanted);
        using var held = await popupOnTopSemaphore.EnterAsync();
        return IsClosed || host.ExitToken.IsCancellationRequested ? null : await ShowPopupOnTopInternalAsync(addressOrType, userObjects);
    }

    public async Task<ImplementT?> ShowPinnedPopupAsync<ImplementT>(params object?[]? userObjects) where ImplementT : class, IVisualBase =>
        (await ShowPinnedPopupGenericInternalAsync(typeof(ImplementT), null, userObjects)).Live() as ImplementT;

    public async Task<ImplementT?> GetOrShowPinnedPopupAsync<ImplementT>(Func<ImplementT, bool>? predicate = null, params object?[]? userObjects)
        where ImplementT : class, IVisualBase =>
        (await GetOrShowPinnedAsync(predicate, userObjects)).Live();

    /// <summary>Returns the view even if it was closed before it was fully open.</summary>
    private async Task<ImplementT?> GetOrShowPinnedAsync<ImplementT>(Func<ImplementT, bool>? predicate, object?[]? userObjects)
        where ImplementT : class, IVisualBase =>
        await ShowPinnedPopupGenericInternalAsync(typeof(ImplementT), x => x is ImplementT view && (predicate is null || predicate(view)),
            userObjects) as ImplementT;

    /// <summary>Opens a view pinned, as a change or on top, as its route and class say.</summary>
    public async Task<ImplementT?> ShowPopupFromSettingsAsync<ImplementT>(IPopupCreationSettings settings, params object?[]? userObjects)
        where ImplementT : class, IVisualBase
    {
        ArgumentNullException.ThrowIfNull(settings);
        // The pinned option is checked first, whatever the class. The settings object itself goes
        // on as the key, so a class with several routes is no obstacle.
        if (settings.History.HistoryStackOption == HistoryStackOption.PinnedToTop)
            return (await ShowPinnedPopupGenericInternalAsync(settings, null, userObjects)).Live() as ImplementT;
        if (typeof(IVisualCanvasView).IsAssignableFrom(settings.ViewType))
            return await ChangeToPopupByAddressAsync(settings, null, stack.Entries.Count == 0, userObjects) as ImplementT;
        if (typeof(IVisualComponentCanvasView).IsAssignableFrom(settings.ViewType))
            return await ShowPopupOnTopByAddressAsync(settings, userObjects) as ImplementT;
        throw new InvalidOperationException("Somehow we're not the correct interface to go back!");
    }

    private async Task<IVisualCanvasBase?> ChangeToPopupNonGenericInternalAsync(
        object addressOrType, Action<IVisualCanvasView?>? OnTransitionCompletedOneshot, bool initBeforeTransition, object?[]? userObjects)
    {
        // Thrown before the stack is touched, so an unknown key leaves the old screens as they
        // are. The other two ways log it and return null.
        if (!TryGetPopupSettingByAddressOrType(addressOrType, out PopupAssetReferenceSetting? setting))
            throw new InvalidOperationException($"No popups for key:{addressOrType}");

        // Filled from the top down: with A at the bottom and B and C above, it holds C, B, A. C
        // and B then close by themselves, while A goes to DoLoadAndTransitionAsync as the old
        // screen. In an empty stack there is none, and the new screen appears without a change
        // transition.
        var leaving = new List<PopupStackEntry>();
        using (inputService.Block("PopupOpenTransitionChange"))
        {
            OnTransitionStarted?.Invoke();
            while (stack.Entries.TryPop(out var entry))
            {
                stack.QueueForExit(entry);
                leaving.Add(entry);
            }
        }

        // The lowest screen goes by the change itself, and stays if the new one can't be opened.
        var tasks = leaving.SkipLast(1).Select(x => Logged(DoPopupCloseTransitionAsync(x))).ToList();
        var loading = DoLoadAndTransitionAsync(setting, leaving.LastOrDefault(), initBeforeTransition, userObjects);
        tasks.Add(loading);
        await Task.WhenAll(tasks);

        OnTransitionCompleted?.Invoke();
        NotifyStackChanged();
        var view = await loading;
        OnTransitionCompletedOneshot?.Invoke(view as IVisualCanvasView);
        return view;
    }

    /// <summary>Never fails: errors are rolled back and reported.</summary>
    private async Task<IVisualCanvasBase?> DoLoadAndTransitionAsync(
        PopupAssetReferenceSetting setting, PopupStackEntry? old, bool initBeforeTransition, object?[]? userObjects)
    {
        // Undo brings back only the old lowest screen; the popups above it close in any case.
        var opening = await LoadAsync(setting, isPinned: false, "LoadPopupContent", userObjects, undo: () => BringBack(old),
            place: async entry =>
            {
                stack.Entries.Push(entry);
                await navigationBar.InitializeIfNeeded(Logged);
            },
            arrange: (_, view) =>
            {
                currentlyInPopupShowTransition = view;
                sorting.UpdateStackSortOrder();
            });
        if (opening is not var (entry, view, fetch))
            return null;

        // Waits for the data without a time limit, while the old screen stays in view; otherwise
        // LongestWait bounds the delay.
        if (initBeforeTransition)
        {
            // Only the two screens ignore taps, since fetching the data may open a question.
            SetTouchable(old?.Popup, false);
            SetTouchable(view, false);
            await fetch;
            SetTouchable(view, true);
        }
        await WaitUntilWholeAsync(view, fetch);
        ChangeViewStateAndNavBar(view);
        if (view is IVisualCanvasView screen)
            parentPopup = screen;
        // Popups that a screen opens as it is entered come before the first press.
        using var arrival = inputService.Block("PopupArrival");
        entry.Reveal();
        if (old is not null)
        {
            await Logged(DoPopupChangeTransitionAsync(view.TransitionType, old.Popup.Live(), view));
            // Ends the old screen if the transition failed or left it unmarked; one that has been
            // ended already is passed over.
            EndWithoutTransition(old);
        }
        // From now on PopupColumns slides the view to a new column; until here it was placed there
        // at once.
        entry.Stands = true;
        sorting.UpdateHiddenViews();
        if (!fetch.IsCompleted && stack.IsListed(entry))
        {
            // The data may take long, so this block on input ends now, and the player can leave
            // the screen while the indicator shows.
            arrival.Dispose();
            await ShowIndicatorUntilAsync(view, fetch);
        }

        // Asked again after the waits: a screen that was closed meanwhile must not be entered.
        if (stack.IsListed(entry))
        {
            Guarded(() => view.EnterView(userObjects));

            // The data may have come late, when another screen is above already.
            if (!ReferenceEquals(GetCurrentPopup(), view))
                Guarded(view.BackgroundView);
            ApplyStateOfTop();
        }
        // A newer opening may have put its own view here, which must stay.
        if (ReferenceEquals(currentlyInPopupShowTransition, view))
            currentlyInPopupShowTransition = null;
        return view.Live();
    }

    private async Task<IVisualCanvasBase?> ShowPopupOnTopInternalAsync(object addressOrType, object?[]? userObjects)
    {
        if (stack.Entries.Count == 0)
        {
            logger.LogError("Popup Factory", "Cannot use ShowPopupOnTop when there are no popups, must use ChangeToPopup");
            return null;
        }
        if (!TryGetPopupSettingByAddressOrType(addressOrType, out PopupAssetReferenceSetting? setting))
        {
            TellMissingRoute(addressOrType);
            return null;
        }

        // Found before the push, after which the new entry could be the top itself. This view is
        // told that it is in the background, and ReturnToTop takes that back if the loading fails.
        var below = stack.FindTopThatStays();
        var opening = await LoadAsync(setting, isPinned: false, $"PopupOpenTransitionOne{setting.Name}{host.Time.Frame}", userObjects,
            place: entry =>
            {
                if (below is not null)
                    Guarded(below.BackgroundView);
                stack.Entries.Push(entry);
                OnTransitionStarted?.Invoke();
                return Task.CompletedTask;
            },
            arrange: (_, view) =>
            {
                // Set before the rest, because ProcessPopupsLifecycleWaitingToExit skips
                // ReturnView for the view named here. Another popup that ends meanwhile would
                // otherwise make this one return before it was entered.
                currentlyInPopupShowTransition = view;
                ChangeViewStateAndNavBar(view);
                sorting.UpdateStackSortOrder();
            },
            undo: () =>
            {
                ReturnToTop();
                sorting.UpdateStackSortOrder();
                OnTransitionCompleted?.Invoke();
            });
        if (opening is not var (entry, view, fetch))
            return null;

        await WaitUntilWholeAsync(view, fetch);
        entry.Reveal();
        // The view is entered by the callback, and only after the fetch has ended; so EnterView
        // can come during the transition or well after it.
        await Logged(DoPopupOpenTransitionAsync(view.TransitionType, below.Live(), view,
            () => EnterWhenFetchedAsync(entry, view, fetch, userObjects).Forget()));
        entry.Stands = true;
        sorting.UpdateHiddenViews();
        await fetch;
        if (columns.StandsBesideList(entry))
            host.Part<EventSystem>().Focus.WalkInto(view.SceneObject);
        return view;
    }

    /// <summary>Waits until the data, rows and pictures of a new screen are there, but not for long.</summary>
    private async Task WaitUntilWholeAsync(IVisualCanvasBase view, Task fetch)
    {
        if (view.Live() is null || view.SceneObject.GetComponent<TakesWindow>() is { OnlyDims: true })
            return;
        using var block = inputService.Block("WaitUntilWhole");
        // One deadline for both waits: what settling uses up is missing for the pictures. If
        // settling takes 0.1 seconds, 0.02 remain.
        var end = host.Time.UnscaledSeconds + LongestWait;
        host.Part<MemoryTrimmer>().CompactHeap();
        await SettleAsync(end, fetch);
        // Polled and not awaited, so that slow pictures can't hold the screen past the deadline.
        for (var pictures = view.Live() is null ? Task.CompletedTask : SceneRenderer.LoadPixelsAsync(view.SceneObject); !pictures.IsCompleted && IsInTime();)
            await Wait.NextFrame();

        bool IsInTime() => view.Live() is not null && host.Time.UnscaledSeconds < end;
    }

    /// <summary>Ends when rows and pictures have followed the data.</summary>
    internal Task SettleAsync() => SettleAsync(host.Time.UnscaledSeconds + LongestWait, Task.CompletedTask);

    private async Task SettleAsync(double end, Task fetch)
    {
        var assets = host.Part<AssetLibrary>();
        // Counts frames in a row in which the data is there and the library is idle; a busy frame
        // sets it back. Idle, idle, busy, idle, idle, idle gives 1, 2, 0, 1, 2, 3 and ends after
        // six frames, or earlier at the deadline.
        for (var settled = 0; settled < SettledFrames && host.Time.UnscaledSeconds < end; settled = fetch.IsCompleted && assets.IsIdle ? settled + 1 : 0)
            await Wait.NextFrame();
    }

    /// <param name="fits">Says which pinned view can be used in place of a new one.</param>
    private async Task<IVisualBase?> ShowPinnedPopupGenericInternalAsync(object addressOrType, Func<IVisualCanvasBase, bool>? fits, object?[]? userObjects)
    {
        if (IsClosed)
            return null;
        if (!TryGetPopupSettingByAddressOrType(addressOrType, out PopupAssetReferenceSetting? setting))
        {
            TellMissingRoute(addressOrType);
            return null;
        }
        using var held = await showPinnedGenericSemaphore.EnterAsync();
        if (IsClosed)
            return null;
        // Searched after the wait, so that the second of two simultaneous calls finds the view of
        // the first. A known view is returned as it stands; userObjects don't reach it.
        if (fits is not null && stack.Pinned.Find(x => !x.IsGone && x.Popup is not null && fits(x.Popup)) is { } known)
            return known.Popup;
        return await ShowPinnedAsync(setting, userObjects);
    }

    private async Task<IVisualBase?> ShowPinnedAsync(PopupAssetReferenceSetting setting, object?[]? userObjects)
    {
        if (GetCurrentPopup().Live() is { } top)
            await Logged(top.OnShowingPinnedViewAsync());

        var below = stack.FindTopThatStays();
        var opening = await LoadAsync(setting, isPinned: true, $"PopupOpenTransitionOne{setting.Name}{host.Time.Frame}", userObjects, undo: ApplyStateOfTop,
            place: async entry =>
            {
                stack.Pinned.Add(entry);
                await navigationBar.InitializeIfNeeded(Logged);
            },
            arrange: (entry, view) =>
            {
                ChangeViewStateAndNavBar(view);
                entry.Stands = true;
                sorting.UpdateHiddenViews();
                sorting.UpdateStackSortOrder(dontNotifyStackChange: true);
            });
        if (opening is not var (entry, view, fetch))
            return null;

        entry.Reveal();
        await Logged(DoPopupOpenTransitionAsync(view.TransitionType, below, view, () => EnterWhenFetchedAsync(entry, view, fetch, userObjects).Forget()));
        NotifyStackChanged();
        await fetch;
        OnTransitionCompleted?.Invoke();
        NotifyStackChanged();
        return view;
    }

    /// <summary>
    /// The common part of all openings: creates the entry and the view, and starts to fetch the data. Errors are rolled back and reported.
    /// </summary>
    /// <param name="place">Puts the entry among the others, before there is a view.</param>
    /// <param name="arrange">Arranges the view among the others, before it is initialized.</param>
    /// <param name="undo">Restores the former top view.</param>
    private async Task<Opening?> LoadAsync(
        PopupAssetReferenceSetting setting, bool isPinned, string block, object?[]? userObjects,
        Func<PopupStackEntry, Task> place, Action<PopupStackEntry, IVisualCanvasBase> arrange, Action undo)
    {
        PopupStackEntry? entry = null;
        using (inputService.Block(block))
        {
            // The steps build on each other: the entry holds its position before there is a view,
            // and the view has its order and place before it is initialized. An error in one of
            // them leads to the catch below. Errors of the fetch don't, so a screen without data
            // stays open.
            try
            {
                entry = CreateEntry(setting, bypassExistingParent: isPinned);
                await place(entry);
                var view = await entry.InstantiatePopupAsync();
                SetupCameraStackForPopup(view);
                arrange(entry, view);
                (view as IVisualComponentCanvasView)?.InitializeComponentView(parentPopup);
                view.InitializeView(userObjects);
                return new(entry, view, FetchDataAsync(entry, view));
            }
            catch (Exception e)
            {
                // The failed entry has to be out of the lists before undo looks for the top view
                // that remains.
                RollBack(entry);
                undo();
                Report(setting, e);
                return null;
            }
        }
    }

    private void TellMissingRoute(object addressOrType)
    {
        logger.LogError(Tag, $"Show Popup On Top error with:{addressOrType}");
        if (addressOrType is Type view)
            logger.LogError(Tag, $"{view.Name} has no route. Add one to a file of its feature below content/routes.");
    }

    /// <summary>
    /// Throws if the route's class doesn't exist, which LoadAsync turns into a rollback. The
    /// template is requested here but not waited for, so the entry can take its place first.
    /// </summary>
    private PopupStackEntry CreateEntry(PopupAssetReferenceSetting setting, bool bypassExistingParent)
    {
        var type = setting.ViewType
            ?? throw new InvalidOperationException($"The route '{setting.Name}' names the view '{setting.ViewTypeName}', which doesn't exist.");
        var popupScope = CreateNewScope(type, CreateOrGetSceneBasedOnView(type, bypassExistingParent));
        return new(null, popupScope, assetCatalogService.LoadAsset<SceneObject>(setting.AssetReference), setting) { Place = TakeFormerPlace(setting) };
    }

    public PopupScope CreateNewScope(Type popupType, Scene scene)
    {
        if (!scenesUsed.Contains(scene))
            scenesUsed.Add(scene);
        return PopupScope.Create(scope, $"{popupType.Name} (PopupScope)", scene);
    }

    /// <summary>A popup gets the scene of the screen below; a screen gets a new one.</summary>
    private Scene CreateOrGetSceneBasedOnView(Type type, bool bypassExistingParent)
    {
        // Pinned popups outlive a change of screen, so they bypass the parent's scene and get one
        // of their own. Without a live parent in a loaded scene, a popup gets a new one too.
        if (!bypassExistingParent && typeof(IVisualComponentCanvasView).IsAssignableFrom(type) && parentPopup.Live()?.ViewScene is { IsLoaded: true } existing)
            return existing;
        return host.Scenes.Create($"{type.Name} by {Tag}{++sceneCounter}");
    }

    private void SetupCameraStackForPopup(IVisualCanvasBase view)
    {
        if (!CameraStackingEnabled)
            return;
        // The controller pushed here is popped again in DestroyAllObjectsInPopupEntry. A view
        // without an active one gets a temporary camera, if there is a main camera, and may
        // destroy it.
        if (view.SceneObject.GetComponent<UICameraStackController>() is { IsActiveAndEnabled: true } controller)
            controller.Push();
        else if (cameraManager.MainGameCamera.Live() is not null)
            view.RenderWithUICamera(cameraManager.CreateTemporaryUICameraStack().Camera, canDestroyCamera: true);
    }

    /// <summary>After an error the screen stays open without its data, and the player can leave it. A closed screen isn't waited for.</summary>
    private async Task FetchDataAsync(PopupStackEntry entry, IVisualCanvasBase view)
    {
        try
        {
            var data = view.FetchViewDataAsync();
            // WhenAny returns the task that finished first, and the second await takes its result
            // or throws its error. If the view exits first, the fetch counts as done, and a later
            // error of the data isn't reported.
            if (!data.IsCompleted)
                await await Task.WhenAny(data, view.WaitForExitAsync());
            else
                await data;
        }
        catch (OperationCanceledException)
        {
        }
        catch (Exception e)
        {
            Report(entry.Setting, e);
        }
    }

    private async Task EnterWhenFetchedAsync(PopupStackEntry entry, IVisualCanvasBase view, Task fetch, object?[]? userObjects)
    {
        await fetch;
        if (stack.IsListed(entry))
            view.EnterView(userObjects);
    }

    private static async Task ShowIndicatorUntilAsync(IVisualCanvasBase view, Task fetch)
    {
        view.DisplayDataLoadingIndicator();
        await fetch;
        if (view.Live() is not null)
            view.HideDataLoadingIndicator();
    }

    /// <summary>
    /// An opening can fail at several points, so the entry may be in one of the lists or in none;
    /// removing it from each covers them. It leaves the lists before its objects are destroyed, so
    /// that nothing finds a half-built view there.
    /// </summary>
    private void RollBack(PopupStackEntry? entry)
    {
        if (entry is null)
            return;
        entry.IsAbandoned = true;
        if (entry.Popup is not null && ReferenceEquals(currentlyInPopupShowTransition, entry.Popup))
            currentlyInPopupShowTransition = null;
        stack.Remove(entry);
        stack.Pinned.Remove(entry);
        stack.QueuedForExit.Remove(entry);
        DestroyAllObjectsInPopupEntry(entry);
        UnloadAllEmptyScenesAndResources();
    }

    /// <summary>Restores the old screen after a failed change, unless it is gone.</summary>
    private void BringBack(PopupStackEntry? old)
    {
        // Removing it from the queue also answers whether the old screen is still waiting there;
        // once it was ended, its objects are destroyed and it can't return.
        if (old is null || old.IsGone || !stack.QueuedForExit.Remove(old))
            return;
        stack.Entries.Push(old);
        ReturnToTop();
        sorting.UpdateStackSortOrder();
    }

    /// <summary>Logs the reason, and shows a notice to the player.</summary>
    private void Report(PopupAssetReferenceSetting setting, Exception reason)
    {
        if (reason is OperationCanceledException)
            return;
        logger.LogError(Tag, $"'{setting.Name}' could not be opened properly.");
        logger.LogException(reason);
        // A failing GenericOneButtonPopupView is only logged, so that a notice in such a view
        // can't call up the next without end.
        if (setting.ViewType != typeof(GenericOneButtonPopupView) && !IsClosed)
            ShowWarningPopupOnTopForKeyAsync("UI/ScreenFailed").Forget();
    }

    /// <summary>
    /// Lets the caller go on after a failed step, such as a transition, and treats cancellation as
    /// normal.
    /// </summary>
    private async Task Logged(Task task)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException)
        {
        }
        catch (Exception e)
        {
            logger.LogException(e);
        }
    }

    /// <summary>
    /// Does the same for a direct call, mostly into a view's own code; here a cancellation is
    /// logged like other errors.
    /// </summary>
    private void Guarded(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            logger.LogException(e);
        }
    }

    /// <summary>
    /// Does nothing for a missing or destroyed view, since one may close during the waits between
    /// two calls.
    /// </summary>
    private static void SetTouchable(IVisualCanvasBase? view, bool value)
    {
        if (view.Live()?.RootCanvasGroup is { IsDestroyed: false } group)
            group.BlocksRaycasts = value;
    }

    private static void SetAlpha(IVisualCanvasBase view, float alpha)
    {
        if (view.Live()?.RootCanvasGroup is { IsDestroyed: false } group)
            group.Alpha = alpha;
    }
}
