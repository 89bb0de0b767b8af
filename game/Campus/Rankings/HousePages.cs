using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A house's row leads to its page, the player's own to the one with more on it.</summary>
public static class HousePages
{
    public static void Show(string? gid, PlayerDataService player, IPopupFactory popups)
    {
        if (string.IsNullOrEmpty(gid))
            return;
        if (gid == player.Gid)
            popups.ShowPopupOnTopAsync<HouseDetailsView>().Forget();
        else
            popups.ShowPopupOnTopAsync<OtherPlayerHouseDetailsView>(gid).Forget();
    }
}

[DefaultListElement(typeof(GuildLeaderboardListElement))]
public sealed class GuildLeaderboardContentProvider : ListModelContentProvider<GuildLeaderboardEntryDetails>;

/// <summary>The same for a ranking that is still on its way.</summary>
[DefaultListElement(typeof(GuildLeaderboardListElement))]
public sealed class GuildLeaderboardContentProviderBindingAsync : ListContentProviderAsync<GuildLeaderboardEntryDetails>;

public sealed class GuildLeaderboardListElement : ListElementT<GuildLeaderboardEntryDetails>
{
    [Inject] private PlayerDataService player = null!;
    [Inject] private IPopupFactory popups = null!;

    [Wired]
    public void ShowHouseDetails() => HousePages.Show(Item?.Gid, player, popups);
}
