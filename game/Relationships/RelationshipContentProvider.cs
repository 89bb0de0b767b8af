/*
 * Lists relationships, sorts and filters them by Options, and completes one on request. The
 * element checks its item and calls the provider, which sends the claim and, if an answer comes,
 * opens RelationshipCompletedView with it.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The list of relationships, with buttons to complete them.</summary>
[DefaultListElement(typeof(RelationshipListElement))]
public sealed class RelationshipContentProvider : ListModelContentProvider<RelationshipDetails>
{
    /// <summary>
    /// This and the next two fields are filled by Initalize through injection, so nothing here may
    /// use them earlier.
    /// </summary>
    private INetworkService networkService = null!;
    private IPopupFactory popupFactory = null!;
    private IEngineLocalization localization = null!;

    public RelationshipsFilterOptions Options { get; set; } = new();

    [Inject]
    public void Initalize(INetworkService network, IPopupFactory popups, IEngineLocalization texts) =>
        (networkService, popupFactory, localization) = (network, popups, texts);

    /// <summary>
    /// Stores the options before sorting, because OnSortAndFilter reads them from the property.
    /// </summary>
    public void SetOptions(RelationshipsFilterOptions options)
    {
        Options = options;
        ApplySort();
    }

    /// <summary>Completes a relationship. After an error nothing opens, and the player has seen the message.</summary>
    public async Task DoClaim(RelationshipDetails relationship)
    {
        // A claim has to reach the server, so no cached answer may stand in for it.
        var response = await networkService.Do(new RelationshipsRequest { Claim = relationship.Name })
            .IgnoreCache(true).FetchGoodAsync<RelationshipsResponse>();
        // A null answer means that the claim failed.
        if (response is not null)
            ShowRewards(response, relationship);
    }

    /// <summary>Shows the relationship's story and its conditions.</summary>
    public void ShowText(RelationshipDetails relationship) =>
        popupFactory.ShowWarningPopupOnTopAsync("UI/" + relationship.LocKey, "UI/RelationshipAbout",
            args: [localization.GetLocalizedString("UI/" + relationship.TextKey) ?? ""]).Forget();

    public void ShowRewards(RelationshipsResponse response, RelationshipDetails relationship) =>
        RelationshipCompletedView.Show(response, relationship, popupFactory);

    protected override void OnSortAndFilter() => DoSortFilter(Options.Sort, Options.FilterIncluded);
}

public sealed class RelationshipListElement : ListElementT<RelationshipDetails>
{
    [Wired]
    public void ShowText()
    {
        if (Item is { } relationship)
            (ContentProvider as RelationshipContentProvider)?.ShowText(relationship);
    }

    [Wired]
    public void DoClaim()
    {
        // The check for Claimable is made here and not in the provider's DoClaim, so another
        // caller has to make it too.
        if (Item is { Claimable: true } relationship)
            (ContentProvider as RelationshipContentProvider)?.DoClaim(relationship).Forget();
    }
}
