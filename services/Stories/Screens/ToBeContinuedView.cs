using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ToBeContinuedViewModel : EmptyViewModel
{
    /// <summary>False while there is still something to do, such as giving out the rewards.</summary>
    [ObservableProperty] private bool canContinue;

    /// <summary>The season that has ended with this episode; none while there are more.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(TitleKey), nameof(MessageKey))] private string? endedSeason;

    public string TitleKey => EndedSeason is null ? "StoryToBeContinued" : EndedSeason + "End";
    public string MessageKey => TitleKey + "Message";

    public async Task DoCanContinueAsync(Func<Task>? work)
    {
        CanContinue = false;
        try
        {
            if (work is not null)
                await work();
        }
        finally
        {
            CanContinue = true;
        }
    }
}

/// <summary>Stands at the end of an episode until all that belongs to the end is done.</summary>
/// <remarks>User objects: the work, as a function that starts it, and the season that ends here, if one does.</remarks>
public sealed class ToBeContinuedView : UICanvasComponentView<ToBeContinuedViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.SimpleFade;

    public static Task<ToBeContinuedView?> ShowAsync(IPopupFactory popupFactory, Func<Task> canContinue, string? endedSeason = null) =>
        popupFactory.ShowPopupOnTopAsync<ToBeContinuedView>(canContinue, endedSeason);

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<ToBeContinuedView>().Forget();

    public override bool PreventGlobalBackInput() => !ViewModel.CanContinue;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.EndedSeason = GetUserObjectOrDefault<string>(userObjects, 1);
        ViewModel.DoCanContinueAsync(GetUserObjectOrDefault<Func<Task>>(userObjects, 0)).Forget();
    }
}
