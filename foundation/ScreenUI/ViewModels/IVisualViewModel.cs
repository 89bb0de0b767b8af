namespace Brindle;

public interface IVisualViewModel
{
    /// <summary>Called when the view is destroyed.</summary>
    void OnViewModelDestroyed();

    /// <summary>Called when the view model is complete and bound to its view.</summary>
    void OnViewModelConstructorFinished();
}

public interface IVisualViewModelHasUserObjects
{
    /// <summary>The objects that navigation passed to the view when it was opened.</summary>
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
