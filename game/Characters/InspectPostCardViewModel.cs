/*
 * Holds the postcard that a popup shows, together with the set it belongs to. Initialize first
 * finds Details, then derives SetModel from them and follows the relationships, so an unknown name
 * stops before both. Other routes get the postcard or its set through the answers registered in
 * OnViewModelConstructorFinished.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class InspectPostCardViewModel(
    PlayerProfile player, RelationshipService relationshipService, IModelMultiContainerProvider catalogue,
    INLInventoryProvider inventory, IPopupFactory popupFactory)
    : MemberViewModel(relationshipService, catalogue, inventory)
{
    private const int WholeSet = 4;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(DescriptionKey))] private PostCardInstanceDetails? details;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSet))] private SetModel? setModel;

    public override string? Member => Details?.ModelType;
    public bool HasSet => !string.IsNullOrEmpty(SetModel?.Name);
    /// <summary>
    /// A ModelType of Abc gives AbcDescription; without a postcard the key is just Description.
    /// </summary>
    public string DescriptionKey => Details?.ModelType + "Description";

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.ProvideUserObjects(this, static (x, route) => route switch
        {
            "Stats" or "CharacterDetails" or "CharacterSkills" or "ImageFullScreen" => [x.Details],
            "SetBonusInfo" => [x.SetModel],
            _ => null,
        });
    }

    /// <param name="shown">A postcard, a record of one, or its name. Nothing is shown for a name that there isn't.</param>
    /// <param name="rank">Of whose player; 0 for the own one.</param>
    public void Initialize(object? shown, int rank)
    {
        rank = rank > 0 ? rank : player.Rank;
        // Ready details keep the rank they were made with; a record or a name is worked out for
        // the rank above.
        Details = shown switch
        {
            PostCardInstanceDetails card => card,
            PostCard record => PostCardInstanceDetails.Get(record, Catalogue, rank),
            _ => PostCardInstanceDetails.Get(shown as string, Catalogue, rank),
        };
        if (Details is null)
            return;
        SetModel = new(Details.GetSetName(Catalogue.BattleStatsProvider), WholeSet);
        FollowRelationships();
    }

    public void ShowSet()
    {
        // Without a set name nothing opens, which is also the case before Initialize has found a
        // postcard.
        if (HasSet)
            popupFactory.ShowPopupOnTopAsync<SetBonusInfoView>(SetModel, false).Forget();
    }
}
