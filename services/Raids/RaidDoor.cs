using System.Globalization;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Locks tasks that lead to raids while raids are closed, and explains when they open.</summary>
[GameService]
public sealed class RaidDoor(RaidService raids, PlayerProfile player, IPopupFactory popups) : IDoor
{
    public bool IsClosed(string route) => route == "House?Raid" && !raids.RaidOpenOnShard(player.Shard);

    public void Explain()
    {
        var next = raids.NextRaidTimeLocalOnShard(player.Shard);
        var isToday = next.Date == Clock.Current.GetLocalNow().Date;
        popups.ShowWarningPopupOnTopForKeyAsync(isToday ? "RaidNotOpen" : "RaidNotOpenTomorrow",
            args: [next.ToString("t", CultureInfo.CurrentCulture)]).Forget();
    }
}
