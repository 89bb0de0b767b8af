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

    /// <summary>The last one to leave ends the house; where the head leaves, the highest of those who have been there longest follows.</summary>
    public static void Leave(string uid, World world)
    {
        if (world.Find<UserDataIncidental>(uid) is not { Gid: { } id } profile)
            return;
        profile.Gid = null;
        world.Store(uid, profile);
        world.Leave(Standings.MembersOf(id), uid);
        world.MentionHouse(uid, id);
        if (world.Find<GuildIncidental>(id) is not { Members: { } members } house || !members.Remove(uid, out var former))
            return;
        if (members.Count == 0)
        {
            End(id, world);
            return;
        }
        if (former.Role == GuildRole.GrandMaster)
            members.OrderBy(static x => x.Value.Role).ThenBy(static x => x.Value.JoinUTX).First().Value.Role = GuildRole.GrandMaster;
        Save(house, world);
    }

    public static void Save(GuildIncidental house, World world)
    {
        house.MemberCount = house.Members!.Count;
        var head = house.Members.FirstOrDefault(static x => x.Value.Role == GuildRole.GrandMaster).Key;
        house.LeaderName = head is null ? house.LeaderName : world.Find<UserDataIncidental>(head)?.CustomName ?? house.LeaderName;
        world.Store(house.Gid!, house);
    }

    private static void End(string house, World world)
    {
        world.DeleteAll(house);
        foreach (var room in new[] { ChatConstants.GuildRoomKey(house), ChatConstants.GuildPrivateRoomKey(house) })
            world.ForgetHistory(room + ChatConstants.MESSAGES_SUFFIX);
    }
}
