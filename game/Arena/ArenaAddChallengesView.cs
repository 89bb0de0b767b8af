using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the <see cref="RefillableCurrencyProgress"/> to refill.</remarks>
public abstract class ArenaAddChallengesView<T> : UICanvasComponentView<T> where T : ArenaAddChallengesViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserObjectOrDefault<RefillableCurrencyProgress>(userObjects, 0));

    [Wired]
    public void DoAddChallenges() => ViewModel.AddChallengesAsync().Forget();

    [Wired]
    public void DoIncreaseChallenges(int amount) => ViewModel.AdjustCurrentCount(amount);

    [Wired]
    public void DoDecreaseChallenges(int amount) => ViewModel.AdjustCurrentCount(-amount);

    [Wired]
    public void DoIncreaseChallenges10() => ViewModel.AdjustCurrentCount(10);

    [Wired]
    public void DoDecreaseChallenges10() => ViewModel.AdjustCurrentCount(-10);
}

public sealed class ArenaAddChallengesView : ArenaAddChallengesView<ArenaAddChallengesViewModel>;
