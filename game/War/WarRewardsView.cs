using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The packages that a castle pays to each member of its house every morning.</summary>
public sealed partial class WarRewardsViewModel(WarService wars) : VisualViewModelBase
{
    [ObservableProperty] private PackagePayout? guaranteedPackage;

    /// <summary>Chests, whose contents are drawn when they are opened.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasBonus))] private PackagePayout? bonusPackage;

    public bool HasBonus => BonusPackage is { Chests.Count: > 0 };

    /// <summary>Shows nothing when the war screen or the castle no longer exists.</summary>
    public async Task InitializeAsync(int trackingId, string castle)
    {
        if (wars.TrackedWarViewModel(trackingId) is { } war && await war.GuaranteedRewardPackageAsync(castle) is var (guaranteed, bonus))
            (GuaranteedPackage, BonusPackage) = (guaranteed, bonus);
    }
}

/// <remarks>User objects: the war screen's number, and the castle's name.</remarks>
public sealed class WarRewardsView : UICanvasComponentView<WarRewardsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.InitializeAsync(GetUserObjectOrDefault<int>(userObjects, 0), GetUserStringOrDefault(userObjects, 1) ?? "").Forget();
}
