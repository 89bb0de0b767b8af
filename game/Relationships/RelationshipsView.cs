using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class RelationshipsViewModel(
    RelationshipService relationshipService, PlayerDataService playerData, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory, IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(Totals), nameof(HasTotals), nameof(Relationships), nameof(CompletedRelationships), nameof(CompletedCount), nameof(TotalRelationships), nameof(HasCompletedRelationships), nameof(HasSeveralClaimable))]
    private List<RelationshipDetails> allRelationships = [];

    /// <summary>The stats that gain most visibly; the popup tells the others.</summary>
    public List<RelationshipsBonusLine> Totals =>
        [.. new RelationshipsBonus(relationshipService.Buffs, playerData.Rank).Lines.OrderByDescending(static x => x.Percent).ThenByDescending(static x => x.Flat).Take(3)];
    public bool HasTotals => Totals.Count > 0;

    public List<RelationshipDetails> Relationships => AllRelationships.FindAll(static x => !x.Completed);
    public List<RelationshipDetails> CompletedRelationships => AllRelationships.FindAll(static x => x.Completed);
    public bool HasSeveralClaimable => AllRelationships.Count(static x => x.Claimable) > 1;
    public int CompletedCount => AllRelationships.Count(static x => x.Completed);
    public int TotalRelationships => AllRelationships.Count;
    public bool HasCompletedRelationships => CompletedCount > 0;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        relationshipService.AddListener(UpdateRelationships);
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        relationshipService.RemoveListener(UpdateRelationships);
    }

    /// <summary>The popup changes the list's own options, so the list only has to look at them again.</summary>
    public void ShowFilter(RelationshipContentProvider provider) => RelationshipsFilterView.Show(provider.Options, provider.SetOptions, popupFactory);

    [RelayCommand]
    public async Task ShowBonus() => await popupFactory.ShowPopupOnTopAsync<RelationshipsBonusView>();

    [RelayCommand]
    public async Task ShowRewards() => await popupFactory.ShowPopupOnTopAsync<RelationshipRewardsListView>();

    private void UpdateRelationships(RelationshipServiceResponse state)
    {
        if (state.Relationships is { } all)
            AllRelationships = RelationshipDetails.GetDetailsList(all, state.UnlockedRelationships, catalogue, inventory);
    }
}

/// <summary>Everybody who belongs together, those who are nearly complete first.</summary>
public sealed class RelationshipsView : UICanvasComponentView<RelationshipsViewModel>
{
    [Authored] private RelationshipContentProvider contentProvider = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    private bool isClaiming;

    [Wired]
    public void ClaimAll() => ClaimAllAsync().Forget();

    [Wired]
    public void ShowFilter() => ViewModel.ShowFilter(contentProvider);

    protected override void OnViewInitialize(object?[]? userObjects) => contentProvider.SetOptions(new() { Order = RelationshipFilterOrder.IncompleteDescendingOrder });

    private async Task ClaimAllAsync()
    {
        if (isClaiming)
            return;
        isClaiming = true;
        try
        {
            await contentProvider.DoClaimAll();
        }
        finally
        {
            isClaiming = false;
        }
    }
}
