using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class EventHomeView : UICanvasComponentView<EventHomeViewModel>
{
    private const string ListIsOpen = "DisplayList";

    [Authored] private Animator? animator;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<EventHomeView>().Forget();

    [Wired]
    public void OpenRewards() => ViewModel.OpenRewards();

    [Wired]
    public void OpenStageSelection() => ViewModel.OpenStageSelection();

    [Wired]
    public void OpenRankings() => ViewModel.OpenRankings();

    [Wired]
    public void OpenBonus() => ViewModel.OpenBonus();

    [Wired]
    public void OpenStorySelection()
    {
        animator.Live()?.SetBool(ListIsOpen, true);
        ViewModel.OpenStorySelection(ReturnToDefault);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        ViewModel?.UpdateStamina();
    }

    private void ReturnToDefault() => animator.Live()?.SetBool(ListIsOpen, false);
}
