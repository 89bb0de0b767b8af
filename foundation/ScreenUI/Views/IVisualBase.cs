using Nightlore.Engine;

namespace Brindle;

/// <summary>What the popup stack does with a view, in the order of its life.</summary>
public interface IVisualBase
{
    void InitializeView(params object?[]? userObjects);
    Task FetchViewDataAsync();
    void EnterView(params object?[]? userObjects);
    void ExitView();

    /// <summary>The view is the top one again.</summary>
    void ReturnView();

    /// <summary>Awaited before a pinned view is shown over this one.</summary>
    Task OnShowingPinnedViewAsync();

    /// <summary>Another view was opened over this one.</summary>
    void BackgroundView();

    /// <summary>The route of the view that is shown was asked for again.</summary>
    void ReloadView(params object?[]? userObjects);
    void DisplayDataLoadingIndicator();
    void HideDataLoadingIndicator();
    SceneObject SceneObject { get; }
    IVisualViewModel? ViewModelHandle { get; }
    Scene? ViewScene { get; }
    ViewTransitionType TransitionType { get; }

    /// <summary>Calls at once when the view is initialized already.</summary>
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

    /// <summary>What transitions move.</summary>
    RectTransform? ViewTransform { get; }
    Transform Transform { get; }
    void RenderWithUICamera(Camera uiCamera, bool canDestroyCamera);

    /// <summary>A view above hides everything below it, or stops to.</summary>
    void OnHideUnderViewChanged(bool isHidden);
    Task WaitForExitAsync();
}

public interface IVisualCanvasBase<out ViewModelT> : IVisualCanvasBase, IVisualBase<ViewModelT>;

public interface IVisualPopupFactoryState
{
    bool MarkedByPopupFactoryForExit { get; set; }

    /// <summary>How far to the right of the window's middle the content stands.</summary>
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

/// <summary>Takes the back input in place of the history.</summary>
public interface IVisualCanvasBackButtonOverride
{
    void GoBack();
}

/// <summary>Has something to end before its close transition.</summary>
public interface IVisualViewUnloadBeforeExitAsync
{
    Task UnloadBeforeExitAsync();
}
