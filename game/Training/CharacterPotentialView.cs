using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How much a class of training still gives.</summary>
public enum Ease
{
    PotentialVeryEasy,
    PotentialEasy,
    PotentialNormal,
    PotentialHard,
    PotentialVeryHard,
    PotentialImpossible,
}

/// <summary>One class of training: what one step takes and brings.</summary>
/// <param name="Ease">The name of an <see cref="Nightlore.Ease"/>, which is the key of its text.</param>
public sealed record PotentialClass(PotentialTrainingClass Class, CurrencyCost Cost, long Gain, string Ease, bool CanTrain);

public sealed class CharacterPotentialView : CharacterTrainingView<CharacterPotentialViewModel>
{
    [Inject] private IPopupFactory popupFactory = null!;
    private bool isHolding;

    [Wired]
    public void Train(int trainingClass)
    {
        if (trainingClass == (int)PotentialTrainingClass.S)
            TrainWithStonesAsync(isHeld: false).Forget();
        else if (ViewModel.AddPotential((PotentialTrainingClass)trainingClass))
            CompletePotentialClass();
    }

    /// <summary>Red dots wait until the button is let go.</summary>
    [Wired]
    public void TrainOn(int trainingClass)
    {
        isHolding = true;
        ViewModel.BlockNotificationBubbles(true);
        if (trainingClass == (int)PotentialTrainingClass.S)
            TrainWithStonesAsync(isHeld: true).Forget();
        else
            ViewModel.AddPotential((PotentialTrainingClass)trainingClass);
    }

    /// <summary>The button was let go. When the screen goes away under the finger, nothing of the hold counts.</summary>
    [Wired]
    public void CompletePotentialClass()
    {
        isHolding = false;
        ViewModel.BlockNotificationBubbles(false);
        if (popupFactory.GetStackDepthForPopup(this) >= 0)
            ViewModel.SubmitPotential();
    }

    protected override void OnViewExit()
    {
        ViewModel.BlockNotificationBubbles(false);
        ViewModel.Close();
    }

    /// <summary>The player may answer after releasing the button, which would have sent the step.</summary>
    private async Task TrainWithStonesAsync(bool isHeld)
    {
        if (await ViewModel.PotentialClassSAsync() && !(isHeld && isHolding))
            CompletePotentialClass();
    }
}
