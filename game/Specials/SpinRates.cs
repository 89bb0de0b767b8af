using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How likely everything is that a turn may bring.</summary>
public sealed partial class SpinRatesViewModel(SpecialsService specialsService, INetworkService network) : VisualViewModelBase
{
    [ObservableProperty] private TimedCumulativeBonusPackageDetails? details;
    [ObservableProperty] private List<PackageOddsItem> packageOdds = [];

    /// <param name="package">The package itself, its name, or just its odds.</param>
    public async Task InitializeAsync(object? package)
    {
        if (package is List<PackageOddsItem> table)
        {
            PackageOdds = table;
            return;
        }
        Details = package as TimedCumulativeBonusPackageDetails ?? specialsService.GetTimedPackageDetails(package as string ?? "");
        // Whoever is quick comes before the answer that the special itself waits for.
        if (Details is { PackageOdds: null })
            await Details.DoStatusRequest(network);
        PackageOdds = Details?.PackageOddsItems ?? [];
    }
}

/// <remarks>User objects: the package, or its name.</remarks>
public abstract class SpinRatesView : UICanvasComponentView<SpinRatesViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitializeAsync(userObjects?.FirstOrDefault()).Forget();
}

/// <summary>For turns that bring anything.</summary>
public sealed class MaestroRewardsView : SpinRatesView
{
    public static void Show(IPopupFactory popupFactory, object? package) => popupFactory.ShowPopupOnTopAsync<MaestroRewardsView>(package).Forget();
}

/// <summary>For turns that bring accessories.</summary>
public sealed class AccessorySpecialRatesView : SpinRatesView
{
    public static void Show(IPopupFactory popupFactory, object? package) => popupFactory.ShowPopupOnTopAsync<AccessorySpecialRatesView>(package).Forget();
}
