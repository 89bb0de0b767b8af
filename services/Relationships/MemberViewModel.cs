using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>Shows a character or a postcard, with the relationships that it belongs to.</summary>
public abstract partial class MemberViewModel(RelationshipService relationshipService, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory)
    : VisualViewModelBase, IIntroduction
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasRelationships))] private List<RelationshipDetails> relationships = [];

    public bool HasRelationships => Relationships.Count > 0;

    /// <summary>Its name in the catalogue.</summary>
    public abstract string? Member { get; }
    protected IModelMultiContainerProvider Catalogue => catalogue;
    protected INLInventoryProvider Inventory => inventory;
    protected RelationshipService RelationshipService => relationshipService;

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        relationshipService.RemoveListener(UpdateRelationships);
    }

    /// <summary>To be called once there is a member to show.</summary>
    protected void FollowRelationships() => relationshipService.AddListener(UpdateRelationships);

    protected virtual void UpdateRelationships(RelationshipServiceResponse state)
    {
        if (state.Relationships is { } all && Member is { } name)
            Relationships = RelationshipDetails.GetDetailsListForMobOrPostCard(name, all, state.UnlockedRelationships, catalogue, inventory);
    }
}
