namespace Brindle;

public interface IVisualViewModel
{
    /// <summary>The view is destroyed.</summary>
    void OnViewModelDestroyed();

    /// <summary>The view model is complete and bound to its view.</summary>
    void OnViewModelConstructorFinished();
}

public interface IVisualViewModelHasUserObjects
{
    /// <summary>What the navigation handed to the view when it was opened.</summary>
    object?[]? UserObjects { get; set; }
}

public interface IHasViewActivationState
{
    /// <summary>Stays true while another view covers this one.</summary>
    bool IsViewActive { get; set; }
    bool IsViewBackgrounded { get; set; }
    void OnBackgrounded();
    void OnEntered();
    void OnExited();
    void OnReturned();
}
