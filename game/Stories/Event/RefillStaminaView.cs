/*
 * Shows the player's stamina, brought up to date in every frame, and the time at which it will be
 * full, worked out once on opening.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Tells how tired the player is. Only time helps.</summary>
public sealed partial class RefillStaminaViewModel : StaminaViewModelBase
{
    /// <summary>When all of it is back.</summary>
    [ObservableProperty] private long countdown;

    public RefillStaminaViewModel(Refills refills)
        : base(refills)
    {
        // The base constructor has set Stamina by now. With 7 of 10, 20 seconds to the next point
        // and 60 per point, it is 20 + 2 * 60 = 140 seconds from now.
        if (refills.Progress.GetValueOrDefault(RefillableCurrency.Stam) is { SecondsPerRegen: > 0 } progress && IsTired)
            Countdown = CommonUtils.UnixTimeSeconds() + progress.TimeUntilNextRegen + (MostStamina - Stamina - 1) * progress.SecondsPerRegen;
    }
}

public sealed class RefillStaminaView : UICanvasComponentView<RefillStaminaViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        ViewModel?.UpdateStamina();
    }
}
