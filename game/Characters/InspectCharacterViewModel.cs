/*
 * Holds the character that an introduction popup shows and opens skills, stats and rankings for
 * it. Initialize turns whatever it is given into Details, from which the member name, the
 * claimable mark and the rankings button follow. As long as Details is null, the methods that open
 * popups do nothing.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

public sealed partial class InspectCharacterViewModel(
    PlayerProfile player, AccountVariables variables, RelationshipService relationshipService,
    CharacterService characterService, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory,
    IPopupFactory popupFactory)
    : MemberViewModel(relationshipService, catalogue, inventory)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasClaimable), nameof(ShowRankings))] private MonsterInstanceDetails? details;

    public override string? Member => Details?.Name;

    public bool ShowRankings => Details is not null && InfoPopups.HasRanking(Details, variables);

    /// <summary>The profile leads to the training, which must stay closed while a character is still being chosen.</summary>
    public bool HasProfile => popupFactory.FindTopPopup<IOnlyWay>() is null;

    /// <summary>The profile has something to give.</summary>
    public bool HasClaimable => Details?.CharacterName is { } name && characterService.IsAnyAffinityRewardClaimable(name);

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        // Reads the Details that x holds when a route asks, so it can be registered before
        // Initialize has run. Other routes get null.
        viewMessenger.ProvideUserObjects(this, static (x, route) => route is "CharacterDetails" or "ImageFullScreen" ? [x.Details] : null);
    }

    /// <param name="shown">A character, a record of one, or its name. An unknown name shows nothing.</param>
    /// <param name="rank">Of whose player; 0 for the own one.</param>
    public void Initialize(object? shown, int rank)
    {
        // A rank of 12 stays 12; 0 or less becomes the player's own. Details that come ready-made
        // are taken as they are, whatever the rank.
        rank = rank > 0 ? rank : player.Rank;
        Details = shown switch
        {
            MonsterInstanceDetails character => character,
            MonsterInstance owned => MonsterInstanceDetails.Get(owned, Catalogue, rank),
            Monster record => MonsterInstanceDetails.Get(record, Catalogue, rank),
            _ => MonsterInstanceDetails.Get(shown as string, Catalogue, rank),
        };
        // Details must be set before this, since Member takes its name from there.
        if (Details is not null)
            FollowRelationships();
    }

    public void ShowSkills()
    {
        if (Details is { } shown)
            CharacterSkillsDetailsView.Show(popupFactory, shown);
    }

    public void ShowStats()
    {
        if (Details is { } shown)
            CharacterStatsDetailsView.Show(popupFactory, shown);
    }

    public void OpenRankings()
    {
        if (Details?.Monster is { } character)
            InfoPopups.ShowRanking(character, popupFactory);
    }

    public override void OnReturned()
    {
        base.OnReturned();
        // A reward may have been claimed in the meantime; that changes the answer of
        // characterService but not Details, so HasClaimable has to be announced by hand.
        OnPropertyChanged(nameof(HasClaimable));
    }
}
