using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>All stats of a character, with what relationships add to them, and whom the character belongs to.</summary>
public sealed partial class CharacterStatsDetailsViewModel(
    PlayerDataService playerData, IModelMultiContainerProvider contentProvider, INLInventoryProvider inventory, RelationshipService relationshipService) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Stats))] private MonsterInstanceDetails? details;

    /// <summary>None before the server has told them.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasRelationships))] private List<RelationshipDetails>? relationships;

    public StatLine[] Stats => StatLine.Of(Details);
    public bool HasRelationships => Relationships is { Count: > 0 };

    public void Initialize(string uid, string modelType)
    {
        if (playerData.TryGetMonsterInstance(uid, modelType, out var owned))
            Initialize(new MonsterInstanceDetails(playerData.Rank, owned, contentProvider, contentProvider.Buffs));
    }

    public void Initialize(MonsterInstanceDetails shown)
    {
        Details = shown;
        relationshipService.AddListener(UpdateRelationships);
    }

    public void UpdateRelationships(RelationshipServiceResponse response)
    {
        if (response.Relationships is { } all && Details is { } shown)
            Relationships = RelationshipDetails.GetDetailsListForMobOrPostCard(shown.ModelType, all, response.UnlockedRelationships, contentProvider, inventory);
        RefreshDetails();
    }

    public override void OnReturned() => RefreshDetails();

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        relationshipService.RemoveListener(UpdateRelationships);
    }

    public void RefreshDetails()
    {
        if (Details is null)
            return;
        Details.RelationshipBuffs = relationshipService.Buffs;
        Details = Details.Copy();
    }
}

/// <remarks>User objects: the character, or the player's uid and the character's name.</remarks>
public sealed class CharacterStatsDetailsView : UICanvasComponentView<CharacterStatsDetailsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, MonsterInstanceDetails details) => popupFactory.ShowPopupOnTopAsync<CharacterStatsDetailsView>(details).Forget();

    public static void Show(IPopupFactory popupFactory, string uid, string modelType) => popupFactory.ShowPopupOnTopAsync<CharacterStatsDetailsView>(uid, modelType).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (userObjects?.ElementAtOrDefault(0) is MonsterInstanceDetails shown)
            ViewModel.Initialize(shown);
        else
            ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0)!, GetUserStringOrDefault(userObjects, 1)!);
    }
}
