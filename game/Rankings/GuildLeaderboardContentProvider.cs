/*
 * Binds ranked houses to their list element, for a finished list and for one that is still
 * loading, and leads from a row to the house's details.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

[DefaultListElement(typeof(GuildLeaderboardListElement))]
public sealed class GuildLeaderboardContentProvider : ListModelContentProvider<GuildLeaderboardEntryDetails>;

/// <summary>The same list for a ranking that is still loading.</summary>
[DefaultListElement(typeof(GuildLeaderboardListElement))]
public sealed class GuildLeaderboardContentProviderBindingAsync : ListContentProviderAsync<GuildLeaderboardEntryDetails>;

public sealed class GuildLeaderboardListElement : ListElementT<GuildLeaderboardEntryDetails>
{
    [Inject] private HouseMembership house = null!;
    [Inject] private IPopupFactory popups = null!;

    /// <summary>
    /// Without a bound item the id passed on is null.
    /// </summary>
    [Wired]
    public void ShowHouseDetails() => NavigateHouseDetails.Navigate(Item?.Gid, house, popups);
}
