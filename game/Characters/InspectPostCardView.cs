using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class InspectPostCardViewModel(
    PlayerDataService playerData, RelationshipService relationshipService, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory, IPopupFactory popupFactory)
    : VisualViewModelBase
{
    private const int WholeSet = 4;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(DescriptionKey))] private PostCardInstanceDetails? details;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasRelationships))] private List<RelationshipDetails> relationships = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSet))] private SetModel? setModel;

    public bool HasRelationships => Relationships.Count > 0;
    public bool HasSet => !string.IsNullOrEmpty(SetModel?.Name);
    public string DescriptionKey => Details?.ModelType + "Description";

    /// <param name="shown">A postcard, a record of one, or its name. Nothing is shown for a name that there isn't.</param>
    /// <param name="rank">Of whose player; 0 for the own one.</param>
    public void Initialize(object? shown, int rank)
    {
        rank = rank > 0 ? rank : playerData.Rank;
        Details = shown switch
        {
            PostCardInstanceDetails card => card,
            PostCard record => PostCardInstanceDetails.Get(record, catalogue, rank),
            _ => PostCardInstanceDetails.Get(shown as string, catalogue, rank),
        };
        if (Details is null)
            return;
        SetModel = new(Details.GetSetName(catalogue.BattleStatsProvider), WholeSet);
        relationshipService.AddListener(UpdateRelationships);
    }

    public void ShowSet()
    {
        if (HasSet)
            popupFactory.ShowPopupOnTopAsync<SetBonusInfoView>(SetModel).Forget();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        relationshipService.RemoveListener(UpdateRelationships);
    }

    private void UpdateRelationships(RelationshipServiceResponse state)
    {
        if (state.Relationships is { } all)
            Relationships = RelationshipDetails.GetDetailsListForMobOrPostCard(Details!.ModelType, all, state.UnlockedRelationships, catalogue, inventory);
    }
}

/// <summary>Shows a postcard, owned or not. There is one such popup at a time.</summary>
/// <remarks>User objects: the postcard, a record of one or its name; and a player's rank.</remarks>
public sealed class InspectPostCardView : UICanvasComponentView<InspectPostCardViewModel>
{
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(PostCard card, IPopupFactory popupFactory, int rank = 0) => Show(card.Name, popupFactory, card, rank);

    public static void Show(string name, IPopupFactory popupFactory, int rank = 0) => Show(name, popupFactory, name, rank);

    public static void Show(PostCardInstanceDetails card, IPopupFactory popupFactory) => Show(card.ModelType, popupFactory, card, 0);

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void ShowSet() => ViewModel.ShowSet();

    [Wired]
    public void GoToFullScreen()
    {
        if (ViewModel.Details is { } shown)
            ImageFulllScreenView.Show(popupFactory, shown);
    }

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(userObjects?.ElementAtOrDefault(0), userObjects?.ElementAtOrDefault(1) as int? ?? 0);

    private static void Show(string name, IPopupFactory popupFactory, object shown, int rank)
    {
        if (popupFactory.FindTopPopup<InspectPostCardView>() is { } open)
        {
            if (open.ViewModel.Details?.ModelType == name)
                return;
            popupFactory.CloseThisPopup(open);
        }
        popupFactory.ShowPopupOnTopAsync<InspectPostCardView>(shown, rank).Forget();
    }
}
