using Nightlore.Engine;

namespace Brindle;

/// <summary>The calls that the popup stack makes to a view, in the order of the view's life.</summary>
public interface IVisualBase
{
    void InitializeView(params object?[]? userObjects);
    Task FetchViewDataAsync();
    void EnterView(params object?[]? userObjects);
    void ExitView();

    /// <summary>Called when the view is on top again.</summary>
    void ReturnView();

    /// <summary>Awaited before a pinned view is shown over this one.</summary>
    Task OnShowingPinnedViewAsync();

    /// <summary>Called when another view was opened over this one.</summary>
    void BackgroundView();

    /// <summary>Called when the route of the view that is shown is opened again.</summary>
    void ReloadView(params object?[]? userObjects);
    void DisplayDataLoadingIndicator();
    void HideDataLoadingIndicator();
    SceneObject SceneObject { get; }
    IVisualViewModel? ViewModelHandle { get; }
    Scene? ViewScene { get; }
    ViewTransitionType TransitionType { get; }

    /// <summary>Calls back when the view is initialized, or at once if it already is.</summary>
    void WhenInitialized(Action callback);
    void RemoveInitializeListener(Action callback);

    /// <summary>True from the view's creation until its exit.</summary>
    bool IsEntered { get; }
    bool IsExited { get; }
    IPopupCreationSettings? PopupCreationSettings { get; set; }
    bool PreventGlobalBackInput();
}

public interface IVisualBase<out ViewModelT> : IVisualBase
{
    ViewModelT ViewModel { get; }
}

public interface IVisualCanvasBase : IVisualBase
{
    CanvasGroup? RootCanvasGroup { get; }
    Canvas? AttachedCanvas { get; }

    /// <summary>The part of the view that transitions move.</summary>
    RectTransform? ViewTransform { get; }
    Transform Transform { get; }
    void RenderWithUICamera(Camera uiCamera, bool canDestroyCamera);

    /// <summary>Called when a view above starts or stops hiding everything below it.</summary>
    void OnHideUnderViewChanged(bool isHidden);
    Task WaitForExitAsync();
}

public interface IVisualCanvasBase<out ViewModelT> : IVisualCanvasBase, IVisualBase<ViewModelT>;

public interface IVisualPopupFactoryState
{
    bool MarkedByPopupFactoryForExit { get; set; }

    /// <summary>The distance of the content from the middle of the window, positive to the right.</summary>
    float Aside { get; set; }
}

/// <summary>A full-screen view.</summary>
public interface IVisualCanvasView : IVisualCanvasBase;

/// <summary>A popup or panel over a full-screen view.</summary>
public interface IVisualComponentCanvasView : IVisualCanvasBase
{
    void InitializeComponentView(IVisualCanvasView? parentView);
    IVisualCanvasView? ParentView { get; }
}

/// <summary>A view that handles the back input itself, instead of going back in the history.</summary>
public interface IVisualCanvasBackButtonOverride
{
    void GoBack();
}

/// <summary>A view that must finish something before its closing transition.</summary>
public interface IVisualViewUnloadBeforeExitAsync
{
    Task UnloadBeforeExitAsync();
}
