using Duskmere;

namespace Nightlore.Server;

/// <summary>Who lives in which house. The house, the member's profile and the list of members change together, and everybody there hears of it.</summary>
public static class Residence
{
    /// <summary>A house of one's own, or somebody else's. Whoever lives elsewhere has to leave first.</summary>
    public static void Join(GuildIncidental house, string uid, GuildRole role, World world, long now)
    {
        var profile = world.Find<UserDataIncidental>(uid) ?? throw new KeyNotFoundException($"There is no player {uid}.");
        if (profile.Gid is not null)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        profile.Gid = house.Gid;
        world.Store(uid, profile);
        (house.Members ??= [])[uid] = new() { Role = role, JoinUTX = now };
        world.Enter(Standings.MembersOf(house.Gid!), uid, now);
        Save(house, world);
        WarChanges.Plan(uid, profile.Shard, world, now);
    }

    /// <summary>The last one to leave ends the house; where the head leaves, the heir follows.</summary>
    public static void Leave(string uid, World world)
    {
        if (world.Find<UserDataIncidental>(uid) is not { Gid: { } id } profile)
            return;
        profile.Gid = null;
        world.Store(uid, profile);
        world.MentionHouse(uid, id);
        Leave(uid, id, world);
    }

    /// <summary>Also for somebody of whom only the house still knows.</summary>
    private static void Leave(string uid, string id, World world)
    {
        world.Leave(Standings.MembersOf(id), uid);
        if (world.Find<GuildIncidental>(id) is not { Members: { } members } house || !members.Remove(uid, out var former))
            return;
        if (members.Count == 0)
        {
            End(id, world);
            return;
        }
        if (former.Role == GuildRole.GrandMaster)
            members[HeirOf(members, world)!].Role = GuildRole.GrandMaster;
        Save(house, world);
    }

    /// <summary>Whoever has left the world has left the house, and where the house is gone, nobody lives there any more.</summary>
    /// <returns>The house as it is then, if there is one.</returns>
    public static GuildIncidental? Review(string id, World world)
    {
        if (world.Find<GuildIncidental>(id) is { Members: { } members })
        {
            // Whatever else they do meanwhile, none of them moves without the house.
            foreach (var gone in world.Glance(() => members.Keys.Where(x => world.See<UserDataIncidental>(x)?.Gid != id).ToArray()))
                Leave(gone, id, world);
            return world.Find<GuildIncidental>(id);
        }
        foreach (var member in world.Top(Standings.MembersOf(id), int.MaxValue))
            Leave(member.Member, world);
        End(id, world);
        return null;
    }

    /// <summary>For a player whose house is gone, or no longer knows the player: only whoever lives nowhere can move in somewhere.</summary>
    public static void LeaveLost(Player player, World world)
    {
        if (player.ProfileSeen.Gid is not null && player.HouseSeen is null)
            Leave(player.Uid, world);
    }

    public static void Save(GuildIncidental house, World world)
    {
        house.MemberCount = house.Members!.Count;
        var head = house.Members.FirstOrDefault(static x => x.Value.Role == GuildRole.GrandMaster).Key;
        house.LeaderName = head is null ? house.LeaderName : world.Find<UserDataIncidental>(head)?.CustomName ?? house.LeaderName;
        house.Heir = HeirOf(house.Members, world);
        world.Store(house.Gid!, house);
    }

    /// <summary>Players before neighbours; among them the highest, and of those who has been there longest. Nobody where the head lives alone.</summary>
    private static string? HeirOf(Dictionary<string, GuildMemberDataClient> members, World world) => members.Where(static x => x.Value.Role != GuildRole.GrandMaster)
        .OrderBy(x => world.See<Neighbour>(x.Key) is not null).ThenBy(static x => x.Value.Role).ThenBy(static x => x.Value.JoinUTX).Select(static x => x.Key).FirstOrDefault();

    private static void End(string house, World world)
    {
        world.DeleteAll(house);
        foreach (var room in new[] { ChatConstants.GuildRoomKey(house), ChatConstants.GuildPrivateRoomKey(house) })
            world.ForgetHistory(room + ChatConstants.MESSAGES_SUFFIX);
    }
}
