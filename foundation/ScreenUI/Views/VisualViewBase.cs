using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The life of a view, as the popup stack drives it: initialized, its data fetched, entered, covered and returned to, exited.
/// Each operation performs its fixed steps and calls the hook named after it. Overrides of the operation itself must call the base method.
/// </summary>
public abstract class VisualViewBase : Component, IVisualBase
{
    public Action? OnViewFetchedDataEvent;
    public Action? OnViewInitializedEvent;
    public Action? OnViewEnteredEvent;
    public Action? OnViewExitEvent;
    public Action? OnViewReturnEvent;
    public Action? OnViewRepaintEvent;

    /// <summary>A further step before the data counts as fetched.</summary>
    public Func<Task>? OnAfterFetchViewDataAsync;

    public IPopupCreationSettings? PopupCreationSettings { get; set; }
    public bool IsBackgrounded { get; protected set; }
    public bool IsEntered => !IsExited;
    public abstract bool IsExited { get; protected set; }
    public abstract IVisualViewModel? ViewModelHandle { get; }
    public abstract Scene? ViewScene { get; }
    public abstract ViewTransitionType TransitionType { get; }

    public async Task FetchViewDataAsync()
    {
        await OnFetchViewDataAsync();
        if (OnAfterFetchViewDataAsync is { } further)
            await further();
        OnViewFetchedDataEvent?.Invoke();
    }

    public abstract void InitializeView(params object?[]? userObjects);
    public abstract void EnterView(params object?[]? userObjects);
    public abstract void ExitView();
    public abstract void ReturnView();
    public abstract void BackgroundView();
    public abstract void ReloadView(params object?[]? userObjects);
    public abstract Task OnShowingPinnedViewAsync();
    public abstract void DisplayDataLoadingIndicator();
    public abstract void HideDataLoadingIndicator();
    public abstract void WhenInitialized(Action callback);
    public abstract void RemoveInitializeListener(Action callback);
    public abstract Task WaitForExitAsync();

    /// <summary>Returns true to keep the back input from leaving the view.</summary>
    public virtual bool PreventGlobalBackInput() => false;

    protected abstract Task OnFetchViewDataAsync();
    protected abstract void OnViewInitialize(object?[]? userObjects);
    protected abstract void OnViewEnter(object?[]? userObjects);
    protected abstract void OnViewExit();
    protected abstract void OnViewReturn();
    protected abstract void OnViewReload(object?[]? userObjects);

    protected virtual void OnBackgroundView() { }
}
