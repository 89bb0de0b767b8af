using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>All stats of a character with what relationships add to them, and the character's owner.</summary>
public sealed partial class CharacterStatsDetailsViewModel(
    PlayerProfile player, AccountVariables variables, OwnedThings owned, IModelMultiContainerProvider contentProvider, INLInventoryProvider inventory,
    RelationshipService relationshipService, IPopupFactory popupFactory)
    : MemberViewModel(relationshipService, contentProvider, inventory)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Stats), nameof(ShowRankings))] private MonsterInstanceDetails? details;

    public StatLine[] Stats => StatLine.Of(Details);
    public bool ShowRankings => Details is not null && InfoPopups.HasRanking(Details, variables);
    public override string? Member => Details?.ModelType;

    public void Initialize(string uid, string modelType)
    {
        if (uid == player.Uid && owned.Monsters.TryGetValue(modelType, out var character))
            Initialize(new MonsterInstanceDetails(player.Rank, character, Catalogue, Catalogue.Buffs));
    }

    public void Initialize(MonsterInstanceDetails shown)
    {
        Details = shown;
        FollowRelationships();
    }

    /// <param name="card">Shows the character with whom it is linked.</param>
    public void Initialize(PostCardInstanceDetails card)
    {
        if (MonsterInstanceDetails.Get(card.MonsterTarget, Catalogue, player.Rank) is { } linked)
            Initialize(linked);
    }

    public override void OnReturned() => RefreshDetails();

    public void RefreshDetails()
    {
        if (Details is null)
            return;
        Details.RelationshipBuffs = RelationshipService.Buffs;
        Details = Details.Copy();
    }

    public void OpenRankings()
    {
        if (Details?.Monster is { } character)
            InfoPopups.ShowRanking(character, popupFactory);
    }

    public void OpenPostCard()
    {
        if (Details?.PostCardLinkTarget?.PostCard is { } postCard)
            InfoPopups.ShowPostCard(postCard, popupFactory);
    }

    protected override void UpdateRelationships(RelationshipServiceResponse state)
    {
        base.UpdateRelationships(state);
        RefreshDetails();
    }
}
