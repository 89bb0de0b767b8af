using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the spirit that grows, and the callback for changes.</remarks>
public sealed class SpiritTrainingView : UICanvasComponentView<SpiritTrainingViewModel>
{
    [Authored] private int spiritSlots = 6;
    [Authored] private string confirmationMessageTitle = "UI/GenericConfirmation_Title";
    [Authored] private string confirmationMessageKey = "UI/GuardianSpiritMergeLevel8AndAbove";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoLevelUp() => ViewModel.LevelUpAsync(confirmationMessageTitle, confirmationMessageKey).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<SpiritInstanceDetails>(userObjects, 0) is { } spirit)
            ViewModel.InitializeFromPlayerData(spiritSlots, spirit, userObjects!.ElementAtOrDefault(1) as Action<SpiritInstanceDetails>);
    }
}
