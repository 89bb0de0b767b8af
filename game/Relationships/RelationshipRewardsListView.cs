/*
 * Fetches the authored reward packages by name while the view loads its data, and turns them into
 * mailbox rows for display.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class RelationshipRewardsListViewModel(PackageService packageService) : VisualViewModelBase
{
    /// <summary>The packages with their names, in the order in which they were requested.</summary>
    [ObservableProperty] private ListModel<MailboxRow> rows = [];

    public async Task CreatePackagesAsync(List<string> names)
    {
        // Goes through the names and not the dictionary, to keep their order; names without a
        // package are left out, so A, B, C without B gives A, C. A null result leaves Rows
        // unchanged.
        if (await packageService.GetPackagesDictAsync(names) is { } packages)
            Rows = new([.. names.Where(packages.ContainsKey).Select(x => new MailboxRow { Payout = packages[x], Description = x })]);
    }
}

/// <summary>Lists the rewards for completed relationships.</summary>
public sealed class RelationshipRewardsListView : UICanvasComponentView<RelationshipRewardsListViewModel>
{
    [Authored] private List<string> rewardsPackages = [];

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override Task OnFetchViewDataAsync() => ViewModel.CreatePackagesAsync(rewardsPackages);
}
