using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class MaestroSpecialViewModel(
    NetworkService network, IPopupFactory popups, INLInventoryProvider inventory, OwnedThings owned, SpecialsService specials)
    : TimedCumulativeBonusViewModel(network, popups, inventory, owned, specials)
{
    public void DoOpenBonusView() => MaestroBonusView.Show(PopupFactory, Details);

    public void DoOpenRewardsView() => MaestroRewardsView.Show(PopupFactory, Details);
}

/// <summary>A page of spins for stones, with bonuses that come once and a list of the odds.</summary>
public sealed class MaestroSpecialView : SpinsView<MaestroSpecialViewModel>
{
    [Authored] private int spin1TicketsDisplay = 1;
    [Authored] private int spin10TicketsDisplay = 10;

    [Wired]
    public void DoOpenBonusView() => ViewModel.DoOpenBonusView();

    [Wired]
    public void DoOpenRewardsView() => ViewModel.DoOpenRewardsView();

    protected override void OnSpecialDetailViewModelInitialized() =>
        ViewModel.Initialize(ItemName, spin1TicketsDisplay, spin10TicketsDisplay, SpecialViewModel);
}

/// <summary>A bonus that comes once, after a number of spins.</summary>
/// <param name="IsNext">The next bonus, or one reached with the last spin.</param>
/// <param name="IsFuturePreview">Other bonuses come before it.</param>
public sealed record MaestroBonusRow(PackagePayout? Payout, int Spins, bool IsClaimed, bool IsNext, bool IsFuturePreview)
{
    /// <summary>Whether the next spins lead to this bonus.</summary>
    public bool IsUpcoming => !IsClaimed && !IsFuturePreview;
}

public sealed partial class MaestroBonusViewModel(SpecialsService specialsService, PackageService packageService) : VisualViewModelBase
{
    [ObservableProperty] private TimedCumulativeBonusPackageDetails? details;
    [ObservableProperty] private List<MaestroBonusRow> rows = [];
    [ObservableProperty] private Task<List<MaestroBonusRow>>? rowsRequestAsync;

    /// <param name="package">The package itself, or its name.</param>
    public void Initialize(object? package)
    {
        Details = package as TimedCumulativeBonusPackageDetails ?? specialsService.GetTimedPackageDetails(package as string ?? "");
        RowsRequestAsync = BuildRowsAsync();
    }

    private async Task<List<MaestroBonusRow>> BuildRowsAsync()
    {
        var built = new List<MaestroBonusRow>();
        var level = Details?.Level ?? 0;
        foreach (var (spins, package) in Details?.OneTimeCumulativeBonuses ?? [])
            built.Add(new(await packageService.GetPackageAsync(package), spins, level >= spins, level <= spins,
                level < spins && built.Exists(x => level < x.Spins)));
        return Rows = built;
    }
}

/// <remarks>User objects: the package, or its name.</remarks>
public sealed class MaestroBonusView : UICanvasComponentView<MaestroBonusViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, object? package) => popupFactory.ShowPopupOnTopAsync<MaestroBonusView>(package).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(userObjects?.FirstOrDefault());
}

public sealed class MaestroBonusRowElement : ListElementT<MaestroBonusRow>;

[DefaultListElement(typeof(MaestroBonusRowElement))]
public sealed class MaestroBonusListContentProvider : ListContentProviderAsync<MaestroBonusRow>;
