/*
 * Limits the opponent list to a number of rows set on the component, and adds a tier badge to the
 * rows of the arena between worlds.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The opponents whom the player may challenge, as many as fit.</summary>
[DefaultListElement(typeof(ArenaOpponentListElement))]
public sealed class ArenaOpponentContentProvider : ListContentProviderAsync<UserLeaderboardEntryDetails>
{
    [Authored] private int maxViewableRows = 3;

    /// <summary>
    /// With the limit at 3, a base count of 7 gives 3 and a count of 2 stays 2.
    /// </summary>
    public override int OnCount(IContentLayout layout) => Math.Clamp(base.OnCount(layout), 0, maxViewableRows);
}

public sealed class ClusterArenaOpponentListElement : ArenaOpponentListElement
{
    public string? ClusterArenaTierBadgeAddress => Item?.ClusterArenaTierBadgeAddress;

    public override void OnUpdated()
    {
        base.OnUpdated();
        OnPropertyChanged(nameof(ClusterArenaTierBadgeAddress));
    }
}
