using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How likely each reward of a spin is.</summary>
public sealed partial class SpinRatesViewModel(SpecialsService specialsService, INetworkService network) : VisualViewModelBase
{
    [ObservableProperty] private TimedCumulativeBonusPackageDetails? details;
    [ObservableProperty] private List<PackageOddsItem> packageOdds = [];

    /// <param name="package">The package, its name, or only its odds.</param>
    public async Task InitializeAsync(object? package)
    {
        if (package is List<PackageOddsItem> table)
        {
            PackageOdds = table;
            return;
        }
        Details = package as TimedCumulativeBonusPackageDetails ?? specialsService.GetTimedPackageDetails(package as string ?? "");
        // The player may open the odds before the special's own request has been answered.
        if (Details is { PackageOdds: null })
            await Details.DoStatusRequest(network);
        PackageOdds = Details?.PackageOddsItems ?? [];
    }
}

/// <remarks>User object: the package, or its name.</remarks>
public abstract class SpinRatesView : UICanvasComponentView<SpinRatesViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitializeAsync(userObjects?.FirstOrDefault()).Forget();
}

/// <summary>Odds of spins that can give anything.</summary>
public sealed class MaestroRewardsView : SpinRatesView
{
    public static void Show(IPopupFactory popupFactory, object? package) => popupFactory.ShowPopupOnTopAsync<MaestroRewardsView>(package).Forget();
}

/// <summary>Odds of spins that give accessories.</summary>
public sealed class AccessorySpecialRatesView : SpinRatesView
{
    public static void Show(IPopupFactory popupFactory, object? package) => popupFactory.ShowPopupOnTopAsync<AccessorySpecialRatesView>(package).Forget();
}
