/*
 * Ties a canvas view to its view model and carries out the steps that VisualViewBase declares.
 * Injection calls Constructor first, which stores the services and makes the view model the
 * binding source; the popup stack then drives the view from initialization to exit. On entering,
 * backgrounding, returning and exiting, the view model's state and hook come before the view's own
 * hook, and public events follow later. Exit and destruction collect exceptions in CleanUpSteps,
 * so a failing hook doesn't stop the release of assets and messages. Both complete the task from
 * WaitForExitAsync.
 */
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// A view on a canvas with its view model, which is the source of all bindings inside the view. The container of the popup's scope
/// creates both. Game views derive from <see cref="UICanvasView{ViewModelT}"/> or <see cref="UICanvasComponentView{ViewModelT}"/>.
/// </summary>
public abstract partial class UICanvasBase<ViewModelT> : VisualViewBase, IVisualPopupFactoryState, IVisualCanvasBase<ViewModelT>, IBindingSourceProvider
    where ViewModelT : class, IVisualViewModel
{
    /// <summary>
    /// Contains the content. It is on a child of the view, which is kept within the supported shapes of a screen. If unset, the view's frame provides it.
    /// </summary>
    [Authored] private CanvasGroup? rootCanvasGroup;
    [Authored] private RectTransform? viewTransform;

    private readonly SourceBindingMetadata sourceBinding = new();
    private Canvas? attachedCanvas;
    private Scene? viewScene;
    private bool initialized;
    /// <summary>
    /// Stays null until someone waits for an exit that hasn't happened yet, so exit and destruction
    /// complete it through a null check.
    /// </summary>
    private FrameTaskSource<bool>? exited;
    private Camera? tempUICamera;
    /// <summary>
    /// True if the view owns the camera and must destroy it together with itself.
    /// </summary>
    private bool canDestroyScreenSpaceCamera;

    public ViewModelT ViewModel { get; private set; } = null!;
    public override IVisualViewModel? ViewModelHandle => ViewModel;
    public SourceBindingMetadata SourceBinding => sourceBinding;
    public Component BindingSourceComponent => this;
    /// <summary>
    /// Without an authored group or a frame this stays null: the search for the canvas then starts
    /// at the view itself, and ResizeView does nothing.
    /// </summary>
    public CanvasGroup? RootCanvasGroup => rootCanvasGroup ??= GetComponent<ViewFrame>()?.Content;
    public RectTransform? ViewTransform => viewTransform ??= GetComponent<ViewFrame>()?.Moved;
    public RectTransform RectTransform => SceneObject.Rect;
    public override Scene? ViewScene => viewScene;
    /// <summary>
    /// Starts as false, so IsEntered is already true before EnterView has run.
    /// </summary>
    public override bool IsExited { get; protected set; }
    public bool MarkedByPopupFactoryForExit { get; set; }

    protected InjectableInstantiator InstantiateDI { get; private set; } = null!;
    protected ILogger Logger { get; private set; } = null!;
    protected IMessenger? Messenger { get; private set; }
    protected IAssetCatalogService AssetCatalogService { get; private set; } = null!;

    /// <summary>The nearest canvas from the content up to the view itself.</summary>
    public Canvas? AttachedCanvas
    {
        get
        {
            // A failed search isn't remembered, so a canvas that is added later is found by a
            // later read.
            if (attachedCanvas == null)
                TryGetComponentAncestorOrSelfWithinView(out attachedCanvas);
            return attachedCanvas;
        }
    }

    [Inject]
    public void Constructor(
        ViewModelT viewModel, InjectableInstantiator instantiator, ILogger logger, IMessenger messenger, IAssetCatalogService assetCatalogService)
    {
        (ViewModel, InstantiateDI, Logger, Messenger, AssetCatalogService) = (viewModel, instantiator, logger, messenger, assetCatalogService);
        // Must come before the steps below: a VisualViewModelBase gets its messenger, instantiator
        // and asset scope lookup through this call.
        instantiator.Inject(viewModel);
        if (viewModel is IAssetScope scope)
            assetCatalogService.AddScope(scope, SceneObject);
        sourceBinding.Container = this;
        sourceBinding.SetValue(viewModel);
        // Comes last because the hook may use the injected services, the asset scope and the
        // bindings.
        viewModel.OnViewModelConstructorFinished();
    }

    public override void InitializeView(params object?[]? userObjects)
    {
        // Subscribes the view to the messages for which it implements IRecipient. ExitView and
        // OnDestroyed undo this.
        Messenger?.RegisterAll(this);
        if (ViewModel is IVisualViewModelHasUserObjects user)
            user.UserObjects = userObjects;
        viewScene = SceneObject.Scene;
        Host.Part<ScrollKeys>();
        _ = AttachedCanvas;
        // Throws if the hook read an object only as types that it doesn't have, unless the object
        // is a string or bool, which is just logged. For example, an int at index 0 that is read
        // as a string ends the initialization here, so the view never counts as initialized and
        // its listeners aren't called.
        UserObjectReads.During(OnViewInitialize, userObjects, GetType().Name);
        // Set before the event, so a callback that a listener passes to WhenInitialized runs at
        // once instead of joining a list that is already being called.
        initialized = true;
        OnViewInitializedEvent?.Invoke();
    }

    public override void EnterView(params object?[]? userObjects)
    {
        if (ViewModel is IHasViewActivationState state)
        {
            state.IsViewActive = true;
            state.OnEntered();
        }
        IsExited = false;
        OnViewEnter(userObjects);
        GetComponent<NavigationBarOverrideContent>()?.OnEnter_HideNavigation();
        OnViewEnteredEvent?.Invoke();
    }

    /// <summary>
    /// Leaves IsViewActive and IsExited alone: a covered view still counts as active and entered.
    /// </summary>
    public override void BackgroundView()
    {
        IsBackgrounded = true;
        if (ViewModel is IHasViewActivationState state)
        {
            state.IsViewBackgrounded = true;
            state.OnBackgrounded();
        }
        OnBackgroundView();
    }

    public override void ReturnView()
    {
        IsBackgrounded = false;
        IsExited = false;
        if (ViewModel is IHasViewActivationState state)
        {
            state.IsViewBackgrounded = false;
            state.IsViewActive = true;
            state.OnReturned();
        }
        OnViewReturn();
        OnViewReturnEvent?.Invoke();
    }

    public override void ReloadView(params object?[]? userObjects)
    {
        // The new objects go to this hook alone. The view model's UserObjects keep the values from
        // InitializeView, so an override must pass on what the view model needs.
        OnViewReload(userObjects);
        OnViewRepaintEvent?.Invoke();
    }

    /// <summary>Exceptions from hooks are thrown after everything has been released.</summary>
    public override void ExitView()
    {
        // A mutable struct that gathers failures in this local, so call it directly and don't hand
        // out copies. One failure is rethrown as it was; if both OnViewExit and an exit listener
        // throw, the caller gets an AggregateException with the two.
        var end = new CleanUpSteps();
        // Set before the hooks, so code that they call already sees the view as exited.
        IsExited = true;
        if (ViewModel is IHasViewActivationState state)
        {
            state.IsViewActive = false;
            end.Run(state.OnExited);
        }
        end.Run(OnViewExit);
        // Assets are released after both exit hooks, which can therefore still use them.
        if (ViewModel is IAssetScope scope)
            end.Run(scope.ReleaseAssetScope);
        Messenger?.UnregisterAll(this);
        exited?.TrySetResult(true);
        if (GetComponent<NavigationBarOverrideContent>() is { } navigation)
            end.Run(navigation.OnExit_RevertHiddenNavigation);
        if (OnViewExitEvent is { } listeners)
            end.Run(listeners);
        end.Report();
    }

    public override Task OnShowingPinnedViewAsync() => Task.CompletedTask;

    public override void DisplayDataLoadingIndicator() { }

    public override void HideDataLoadingIndicator() { }

    public virtual void OnHideUnderViewChanged(bool isHidden) { }

    public override void WhenInitialized(Action callback)
    {
        if (initialized)
            callback();
        else
            OnViewInitializedEvent += callback;
    }

    public override void RemoveInitializeListener(Action callback) => OnViewInitializedEvent -= callback;

    /// <summary>Ends with the view's exit, or with its destruction.</summary>
    public override Task WaitForExitAsync()
    {
        // Nothing would complete a source that is created after the exit or destruction, so a late
        // caller gets a finished task. Earlier callers share one source.
        if (exited is null && (IsExited || IsDestroyed))
            return Task.CompletedTask;
        return (exited ??= new()).Task;
    }

    /// <summary>Shows the view through a camera of its own instead of over all cameras.</summary>
    public void RenderWithUICamera(Camera uiCamera, bool canDestroyCamera)
    {
        (tempUICamera, canDestroyScreenSpaceCamera) = (uiCamera, canDestroyCamera);
        // The camera is stored before this check, so a camera that the view owns is destroyed with
        // it even if there is no canvas.
        if (AttachedCanvas is not { } canvas)
            return;
        canvas.Mode = CanvasMode.Camera;
        canvas.WorldCamera = uiCamera;
        canvas.SceneObject.SetLayerDescending(Layers.UI);
        canvas.PlaneDistance = 1;
    }

    protected override Task OnFetchViewDataAsync() => Task.CompletedTask;

    /// <summary>
    /// Overrides should read the objects through GetUserStringOrDefault, GetUserObjectOrDefault or
    /// TryGetUserObject, since these record the expected types for the check in InitializeView.
    /// GetUserEnumOrDefault records nothing.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) { }

    protected override void OnViewEnter(object?[]? userObjects) { }

    protected override void OnViewExit() { }

    protected override void OnViewReturn() { }

    protected override void OnViewReload(object?[]? userObjects) { }

    protected override void OnDestroyed()
    {
        var end = new CleanUpSteps();
        // Null if the view is destroyed before its injection; the scope check below then fails
        // too, so the missing catalog service isn't used.
        if (ViewModel is not null)
            end.Run(ViewModel.OnViewModelDestroyed);
        // Counterpart of AddScope in Constructor. It comes after the view model's own hook, which
        // may still need the scope.
        if (ViewModel is IAssetScope scope)
            end.Run(() => AssetCatalogService.DestroyScope(scope));
        if (canDestroyScreenSpaceCamera && tempUICamera != null)
            end.Run(tempUICamera!.SceneObject.Destroy);
        sourceBinding.Dispose();
        Messenger?.UnregisterAll(this);
        // Releases those who wait for a view that is destroyed without an exit. After an exit this
        // has no effect.
        exited?.TrySetResult(true);
        end.Report();
    }
}

/// <summary>The base of full-screen views.</summary>
public abstract class UICanvasView<ViewModelT> : UICanvasBase<ViewModelT>, IVisualCanvasView where ViewModelT : class, IVisualViewModel;

/// <summary>The base of popups and panels over a full-screen view.</summary>
public abstract class UICanvasComponentView<ViewModelT> : UICanvasBase<ViewModelT>, IVisualComponentCanvasView where ViewModelT : class, IVisualViewModel
{
    public IVisualCanvasView? ParentView { get; private set; }

    public void InitializeComponentView(IVisualCanvasView? parentView)
    {
        // Set before the hook, so that an override can read it. It may be null.
        ParentView = parentView;
        OnComponentInitialize();
    }

    protected virtual void OnComponentInitialize() { }
}
