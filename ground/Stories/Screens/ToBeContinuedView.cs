using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ToBeContinuedViewModel(IPopupFactory popups) : EmptyViewModel
{
    /// <summary>False while there is still something to do, such as giving out the rewards.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(MessageKey))] private bool canContinue;

    /// <summary>The episode that can be read now, or whose floor is still to be climbed.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasNext), nameof(CanReadOn), nameof(ContinueKey), nameof(CanSkipRest))] private EventDetails? next;

    public bool HasNext => Next is not null;
    public bool CanReadOn => Next is { IsOpen: true };
    public string ContinueKey => CanReadOn ? "StoryToBeContinuedNext" : "StoryToBeContinuedContinue";

    /// <summary>Whose last episode this was; none while there are more.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(TitleKey), nameof(MessageKey))] private string? endedSeason;

    public string TitleKey => EndedSeason is null ? "StoryToBeContinued" : EndedSeason + "End";

    /// <summary>Behind the first night, nobody has seen yet where it goes on.</summary>
    public string MessageKey => EndedSeason is null && CanContinue && !HasNext && IsFirstNight ? "StoryToBeContinuedNightMessage" : TitleKey + "Message";

    /// <summary>In the first night there is nowhere else to go yet.</summary>
    public string LaterKey => IsFirstNight ? "StoryToBeContinuedList" : "StoryToBeContinuedLater";

    /// <summary>On the first night there is no other way home.</summary>
    public bool CanSkipRest => CanReadOn && IsFirstNight;

    private bool IsFirstNight => popups.FindTopPopup<IOnlyWay>() is not null;

    /// <param name="findNext">Asked behind the work, which may open it.</param>
    public async Task DoCanContinueAsync(Func<Task>? work, Func<EventDetails?>? findNext)
    {
        CanContinue = false;
        if (work is not null)
            await work();
        Next = findNext?.Invoke() is { } found && (found.IsOpen || found.NeedsFloor) ? found : null;
        CanContinue = true;
    }
}

/// <summary>Stands at the end of an episode until all that belongs to the end is done, and leads on to the next one.</summary>
/// <remarks>User objects: the work, as a function that starts it, what finds the next episode, the season that ends here, if one does, and what asks whether the rest of the night is to be skipped.</remarks>
public sealed class ToBeContinuedView : UICanvasComponentView<ToBeContinuedViewModel>
{
    [Inject] private IPopupFactory popups = null!;
    private Func<Task<bool>>? meansToSkipRest;
    private EventDetails? chosen;

    /// <summary>The player wants none of the other episodes tonight.</summary>
    public bool SkipsRest { get; private set; }

    public override ViewTransitionType TransitionType => ViewTransitionType.SimpleFade;

    public static Task<ToBeContinuedView?> ShowAsync(IPopupFactory popupFactory, Func<Task> canContinue, Func<EventDetails?> findNext, string? endedSeason = null, Func<Task<bool>>? meansToSkipRest = null) =>
        popupFactory.ShowPopupOnTopAsync<ToBeContinuedView>(canContinue, findNext, endedSeason, meansToSkipRest);

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<ToBeContinuedView>().Forget();

    public override bool PreventGlobalBackInput() => !ViewModel.CanContinue;

    [Wired]
    public void GoOn()
    {
        chosen = ViewModel.CanReadOn ? ViewModel.Next : null;
        popups.CloseThisPopup(this);
    }

    /// <summary>Reads the next episode, or tells what opens it.</summary>
    [Wired]
    public void ChooseNext()
    {
        if (ViewModel.Next is { NeedsFloor: true } waiting)
            popups.ShowWarningPopupOnTopAsync("UI/LockedTitle", "UI/StoryNeedsFloor", args: [waiting.RequiredConquestFloorPlusOne]).Forget();
        else
            GoOn();
    }

    [Wired]
    public void SkipRest() => SkipRestAsync().Forget();

    private async Task SkipRestAsync()
    {
        if (meansToSkipRest is null || !await meansToSkipRest())
            return;
        SkipsRest = true;
        popups.CloseThisPopup(this);
    }

    /// <returns>The next episode; none if the player has read enough.</returns>
    public async Task<EventDetails?> WaitForChoiceAsync()
    {
        await WaitForExitAsync();
        return chosen;
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.EndedSeason = GetUserObjectOrDefault<string>(userObjects, 2);
        meansToSkipRest = GetUserObjectOrDefault<Func<Task<bool>>>(userObjects, 3);
        ViewModel.DoCanContinueAsync(GetUserObjectOrDefault<Func<Task>>(userObjects, 0), GetUserObjectOrDefault<Func<EventDetails?>>(userObjects, 1)).Forget();
    }
}
