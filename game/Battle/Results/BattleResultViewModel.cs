using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What both result screens have: somebody who took part and has something to say, and the player's choice of what comes next.</summary>
public abstract partial class BattleResultViewModel(IPopupFactory popupFactory, ChibiService chibiService) : VisualViewModelBase
{
    private const string TrainingRoute = "Training";
    private const string TeamRoute = "TeamManagement";

    private readonly TaskCompletionSource<BattleNavigationOption> navigationInput = new();
    private BattleNavigationOption? choice;

    [ObservableProperty] private Monster? displayCharacter;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasFigures), nameof(HasLadder), nameof(HasNext), nameof(CanRetry), nameof(CanWatchAgain), nameof(RemarkKey), nameof(VictoryKey), nameof(CanClimb), nameof(CloseKey))]
    private BattleSummary? summary;

    public abstract string ChibiAnimation { get; }
    public bool HasLadder => Summary?.Ladder is not null;
    public bool HasNext => Summary?.Step is { IsNextOpen: true };

    /// <summary>The next floor waits. Whoever is being shown round goes where that leads.</summary>
    public bool CanClimb => IsWon && HasNext && PopupFactory.FindTopPopup<TutorialEventView>() is null;
    public string CloseKey => CanClimb ? "UI/BattleToTower" : "UI/BattleOnward";

    /// <summary>Fights by hand and those of the tower can be fought anew at once; others have been decided.</summary>
    public bool CanRetry => Summary?.Guest is not null || !IsWon && HasNext;

    /// <summary>A fight by hand goes another way each time.</summary>
    public bool CanWatchAgain => Summary?.Guest is null;
    public string RemarkKey => BattleRemark.KeyFor(IsWon, Summary);

    /// <summary>Full marks are for those who all stand.</summary>
    public string VictoryKey => Summary is { Ending.OwnFallen: > 0 } ? "UI/BattlePassed" : "UI/BattleVictory";
    public bool HasFigures => Summary is { Turns: > 0 };

    /// <summary>The picture of the place where they fought, which goes on to both sides in a wide window.</summary>
    public string PlaceAddress
    {
        get
        {
            var upright = popupFactory.FindTopPopup<BattleView>()?.ViewModel.BackgroundAddress ?? "uibg_battlestreet";
            return Host.Current.Part<GameScreen>().Room > 0 ? WidePlace.Find(Host.Current.Part<AssetLibrary>(), upright) ?? upright : upright;
        }
    }

    public bool CanOpenTraining => HasRoute(TrainingRoute);
    public bool CanOpenTeamManagement => HasRoute(TeamRoute);

    protected abstract bool IsWon { get; }
    protected abstract ChibiVoiceTiming VoiceTiming { get; }
    protected IPopupFactory PopupFactory => popupFactory;

    /// <param name="inFront">Stands there alone when nothing is known of the battle.</param>
    public void Show(Monster? inFront, BattleSummary? known)
    {
        DisplayCharacter = inFront;
        Summary = known ?? (inFront is null ? null : new(0, 0, [new(inFront, 0, 0, 0)]));
    }

    /// <summary>Ends with the first choice, or with a screen that was taken away without one.</summary>
    public Task<BattleNavigationOption> WaitForNavigationInputAsync() => navigationInput.Task;

    public Task DoVoiceAsync() => DisplayCharacter is { SystemVoiceName: { Length: > 0 } voice }
        ? chibiService.PlayRandomVoiceForTimingAsync(voice, VoiceTiming, this, stopExistingVoices: true)
        : Task.CompletedTask;

    public void CloseView(IVisualBase view) => Choose(view, BattleNavigationOption.Continue);

    public void ShowReplay(IVisualBase view) => Choose(view, BattleNavigationOption.Replay);

    /// <summary>Whoever needs the training most.</summary>
    protected string? Pupil { get => field ?? Summary?.Weakest; set; }

    /// <summary>Those who fought, as they stood.</summary>
    protected string[] Team { get; set; } = [];

    public void OpenTraining(IVisualBase view) => Leave(view, TrainingRoute, Pupil is { } pupil ? [null!, pupil, string.Join(',', Team)] : []);

    public void OpenTeamManagement(IVisualBase view) => Leave(view, TeamRoute, []);

    public override void OnExited()
    {
        base.OnExited();
        navigationInput.TrySetResult(choice ?? BattleNavigationOption.None);
    }

    /// <summary>The first choice counts. It is told when this screen goes.</summary>
    protected void Choose(IVisualBase view, BattleNavigationOption option)
    {
        if (choice is not null)
            return;
        choice = option;
        popupFactory.CloseThisPopup(view);
    }

    /// <summary>The way back leads to where the fight began, and not into a fight that is over.</summary>
    private void Leave(IVisualBase view, string route, object[] userObjects)
    {
        Choose(view, BattleNavigationOption.Continue);
        viewMessenger.Send(new NavigateMessage(route, userObjects));
    }

    private bool HasRoute(string route) => popupFactory.TryGetPopupSettingByRoute(route, out _);
}

public abstract class BattleResultView<T> : UICanvasComponentView<T>, IVisualCanvasBackButtonOverride where T : BattleResultViewModel
{
    [Authored] private ClusterArenaProgressView? clusterArenaProgress;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    [Wired]
    public void DoClose() => ViewModel.CloseView(this);

    public void GoBack() => DoClose();

    [Wired]
    public void DoReplay() => ViewModel.ShowReplay(this);

    [Wired]
    public void DoOpenTraining() => ViewModel.OpenTraining(this);

    [Wired]
    public void DoOpenTeamManagement() => ViewModel.OpenTeamManagement(this);

    protected void Show(Monster? inFront, BattleSummary? summary, ClusterArenaProgressViewModel? progress)
    {
        ViewModel.Show(inFront, summary);
        if (clusterArenaProgress != null)
            clusterArenaProgress.Show(progress);
        ViewModel.DoVoiceAsync().Forget();
    }
}
