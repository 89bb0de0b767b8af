using Duskmere;

namespace Nightlore.Server;

/// <summary>A room of up to three players. Its state is public.</summary>
public sealed class RaidRoom
{
    private const int IdLength = 12;

    public RaidClient State { get; set; } = null!;
    public int Shard { get; set; }
    public string? Password { get; set; }
    public long Opened { get; set; }

    /// <summary>End of the hour in which it was opened.</summary>
    public long Ends { get; set; }

    /// <summary>Until then, neighbours take free seats only if invited.</summary>
    public long KeptUntil { get; set; }

    /// <summary>When the last member came.</summary>
    public long Changed { get; set; }

    /// <summary>Unclaimed prizes of a won fight, by member.</summary>
    public Dictionary<string, PackagePayout> Prizes { get; set; } = [];
    public Dictionary<string, long> Xp { get; set; } = [];
    public HashSet<string> HadBonus { get; set; } = [];

    /// <summary>Neighbours whom a member has invited.</summary>
    public HashSet<string> Invited { get; set; } = [];

    /// <summary>Members who were removed. Neighbours among them come back only when invited.</summary>
    public HashSet<string> SentHome { get; set; } = [];

    public bool IsFull => State.UserMobs!.Count >= Constants.RAID_SEATS;

    public static string ListOf(int shard, string name) => $"{shard} Rooms {name}";

    public static RaidRoom? Find(string? id, World world) => id is null ? null : world.Find<RaidRoom>(id);

    /// <summary>The player's room, also after the fight until the prize is claimed.</summary>
    public static RaidRoom? Of(string uid, World world) =>
        Find(world.Find<RaidSeat>(uid)?.Room, world) is { } room && room.State.UserMobs!.ContainsKey(uid) ? room : null;

    /// <summary>Opens a room for a player or for a neighbour.</summary>
    public static RaidRoom Open(string name, Player creator, Call call)
    {
        var rules = RaidRules.Of(call.Content);
        var room = new RaidRoom
        {
            Shard = creator.ProfileSeen.Shard,
            Opened = call.Now,
            Ends = call.Now + RaidRules.TimingOn(creator.ProfileSeen.Shard, call),
            State = new()
            {
                RaidName = name, RaidID = WorldKey.CreateCode(IdLength), Creator = creator.Uid, UserMobs = [],
                UsersReady = [], MobMaxHp = rules.BossHp[rules.CategoryOf(name)]
            },
        };
        room.Seat(creator, call);
        call.World.Enter(ListOf(room.Shard, name), room.State.RaidID, call.Now);
        call.World.Plan<RaidHourEnds>(room.State.RaidID, room.Ends);
        return room;
    }

    /// <summary>Whether the hour has ended without a fight. The result of a fight can still be claimed.</summary>
    public bool IsOver(long now) => !State.Completed && Ends <= now;

    /// <summary>The state as a member may see it: only the creator sees the password.</summary>
    public RaidClient StateFor(string uid) => uid != State.Creator || Password is null ? State : new()
    {
        RaidName = State.RaidName, RaidID = State.RaidID, UsersReady = State.UsersReady, Creator = State.Creator, UserMobs = State.UserMobs,
        StreamVersion = State.StreamVersion, MobMaxHp = State.MobMaxHp, Hits = State.Hits, Completed = State.Completed,
        HasPassword = true, Password = Password, MinPower = State.MinPower,
    };

    /// <summary>Stores the state and sends it to all who watch the room.</summary>
    public void Tell(World world)
    {
        State.StreamVersion++;
        State.HasPassword = Password is not null;
        world.Store(State.RaidID, this);
        world.Publish(CacheAndStreamConstants.RaidStreamKey(State.RaidID), new() { RaidState = State });
    }

    public void Seat(Player player, Call call)
    {
        State.UserMobs![player.Uid] = [.. TeamOf(player).Select(static x => x.ModelType)];
        State.UsersReady![player.Uid] = player.Uid == State.Creator;
        Neighbours.BeSeen(player, call);
        Changed = call.Now;
        call.World.Store(player.Uid, new RaidSeat { Room = State.RaidID });
    }

    public void Unseat(string uid, World world)
    {
        State.UserMobs!.Remove(uid);
        State.UsersReady!.Remove(uid);
        Free(uid, world);
    }

    /// <summary>Frees the member's seat, unless they are in another room by now.</summary>
    public void Free(string uid, World world)
    {
        if (world.Find<RaidSeat>(uid)?.Room == State.RaidID)
            world.Delete<RaidSeat>(uid);
    }

    /// <summary>Closes the room without a fight, and tells its members.</summary>
    public void End(World world)
    {
        State.Completed = true;
        Tell(world);
        foreach (var member in State.UserMobs!.Keys)
            Free(member, world);
        Close(world);
    }

    /// <summary>A room ends when its creator leaves, unless the fight is over: then the others still find their prizes.</summary>
    public void Leave(string uid, World world)
    {
        if (State.Creator == uid && !State.Completed)
        {
            End(world);
            return;
        }
        Unseat(uid, world);
        Tell(world);
    }

    /// <summary>Deletes the room. Open games keep the last state they were sent.</summary>
    public void Close(World world)
    {
        world.Leave(ListOf(Shard, State.RaidName), State.RaidID);
        world.Delete<RaidRoom>(State.RaidID);
    }

    /// <summary>The player's raid team, or the strongest characters when there is none.</summary>
    public static List<Brindle.Battle.MonsterInstance> TeamOf(Player player) =>
        player.Lineup(PlatoonType.Raid) is { Count: > 0 } team ? team : player.StrongestCharacters(Constants.PLATOON_SIZE);
}

public sealed class RaidSeat
{
    public string Room { get; set; } = "";
}

/// <summary>A player's history of raids.</summary>
public sealed class RaidDiary
{
    public HashSet<string> Won { get; set; } = [];

    /// <summary>Neighbours who took part in the player's last raid.</summary>
    public List<string> Companions { get; set; } = [];
}
