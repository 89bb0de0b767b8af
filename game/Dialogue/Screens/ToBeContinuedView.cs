using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ToBeContinuedViewModel : EmptyViewModel
{
    /// <summary>False while there is still something to do, such as giving out the rewards.</summary>
    [ObservableProperty] private bool canContinue;

    public async Task DoCanContinueAsync(Func<Task>? work)
    {
        CanContinue = false;
        if (work is not null)
            await work();
        CanContinue = true;
    }
}

/// <summary>Stands at the end of an episode until all that belongs to the end is done, and the player goes on.</summary>
/// <remarks>User object: the work, as a function that starts it.</remarks>
public sealed class ToBeContinuedView : UICanvasComponentView<ToBeContinuedViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.SimpleFade;

    public static Task<ToBeContinuedView?> ShowAsync(IPopupFactory popupFactory, Func<Task> canContinue) =>
        popupFactory.ShowPopupOnTopAsync<ToBeContinuedView>(canContinue);

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<ToBeContinuedView>().Forget();

    public override bool PreventGlobalBackInput() => !ViewModel.CanContinue;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.DoCanContinueAsync(userObjects is [Func<Task> work, ..] ? work : null).Forget();
}
