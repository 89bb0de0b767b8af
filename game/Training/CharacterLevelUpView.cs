using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class CharacterLevelUpView : CharacterTrainingView<CharacterLevelUpViewModel>
{
    [Authored] private ProgressBarEvent? progressBarEvent;
    [Inject] private IPopupFactory popupFactory = null!;
    private float initialProgressBarAnimTime;

    /// <summary>The first level of a hold is spoken about, not each.</summary>
    private bool levelUpVoiceToPlay = true;

    /// <summary>One step for a tap.</summary>
    [Wired]
    public void LevelUp() => Raise(speaks: true);

    /// <summary>One step for each interval in which the button is held.</summary>
    [Wired]
    public void GoOn() => levelUpVoiceToPlay &= !Raise(levelUpVoiceToPlay);

    [Wired]
    public void LimitBreak()
    {
        if (!ViewModel.DoLimitBreak() || ViewModel.AtLimitBreak)
            return;
        ViewModel.Commit(onExit: false);
        // By keys, the next levels come next.
        Host.Part<EventSystem>().Focus.WalkInto(SceneObject);
    }

    [Wired]
    public void FindMissing() => ViewModel.FindMissing(popupFactory);

    /// <summary>The button was let go.</summary>
    [Wired]
    public void PlayLevelUpVoice() => levelUpVoiceToPlay = true;

    /// <summary>The bar keeps up with a held button.</summary>
    [Wired]
    public void UpdateProgresBarTime(float seconds)
    {
        if (progressBarEvent is not null)
            progressBarEvent.AnimTime = Math.Min(initialProgressBarAnimTime, seconds);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        initialProgressBarAnimTime = progressBarEvent?.AnimTime ?? 0;
    }

    protected override void OnViewExit() => ViewModel.Commit(onExit: true);

    private bool Raise(bool speaks)
    {
        if (!ViewModel.LevelUp())
            return false;
        // The last level has lines of its own.
        if (speaks || ViewModel.IsFinished)
            ViewModel.PlayLevelUpVoice();
        if (ViewModel.AtLimitBreak)
            ViewModel.Commit(onExit: false);
        return true;
    }
}
