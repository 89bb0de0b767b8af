using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

public sealed partial class RelationshipsViewModel(
    RelationshipService relationshipService, PlayerProfile player, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory,
    IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(
        nameof(Totals), nameof(HasTotals), nameof(Relationships), nameof(CompletedRelationships),
        nameof(CompletedCount), nameof(TotalRelationships), nameof(HasCompletedRelationships))]
    private List<RelationshipDetails> allRelationships = [];

    /// <summary>The relationship that is completed or nearly so. It is shown large above the others.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasNearest))] private List<RelationshipDetails> nearest = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsEmpty))] private List<RelationshipDetails> others = [];
    private RelationshipsFilterOptions options = new();

    public bool HasNearest => Nearest.Count > 0;

    /// <summary>Whether the filter hides all relationships.</summary>
    public bool IsEmpty => AllRelationships.Count > 0 && !AllRelationships.Exists(options.FilterIncluded);

    /// <summary>The stats with the largest bonuses; the popup shows the others.</summary>
    public List<RelationshipsBonusLine> Totals =>
        [.. new RelationshipsBonus(relationshipService.Buffs, player.Rank).Lines.OrderByDescending(static x => x.Percent)
            .ThenByDescending(static x => x.Flat).Take(3)];
    public bool HasTotals => Totals.Count > 0;

    public List<RelationshipDetails> Relationships => AllRelationships.FindAll(static x => !x.Completed);
    public List<RelationshipDetails> CompletedRelationships => AllRelationships.FindAll(static x => x.Completed);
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

    public void ShowFilter(Action<RelationshipsFilterOptions> changed) => RelationshipsFilterView.Show(options, changed, popupFactory);

    public void Arrange(RelationshipsFilterOptions wanted)
    {
        options = wanted;
        var first = AllRelationships.Where(x => !x.Completed && options.FilterIncluded(x))
            .Order(Comparer<RelationshipDetails>.Create(options.Sort)).FirstOrDefault();
        Nearest = first is null ? [] : [first];
        Others = AllRelationships.FindAll(x => x != first);
    }

    [RelayCommand]
    public async Task ShowBonus() => await popupFactory.ShowPopupOnTopAsync<RelationshipsBonusView>();

    [RelayCommand]
    public async Task ShowRewards() => await popupFactory.ShowPopupOnTopAsync<RelationshipRewardsListView>();

    private void UpdateRelationships(RelationshipServiceResponse state)
    {
        if (state.Relationships is not { } all)
            return;
        AllRelationships = RelationshipDetails.GetDetailsList(all, state.UnlockedRelationships, catalogue, inventory);
        Arrange(options);
    }
}
