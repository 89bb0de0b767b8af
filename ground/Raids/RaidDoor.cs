using Duskmere;

namespace Nightlore;

/// <summary>Most of the day, everything large is asleep: tasks that lead there wait, with a lock on them.</summary>
[GameService]
public sealed class RaidDoor(RaidService raids, PlayerProfile player) : IDoor
{
    public bool IsClosed(string route) => route == "House?Raid" && !raids.RaidOpenOnShard(player.Shard);
}
