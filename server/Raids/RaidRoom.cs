using Duskmere;

namespace Nightlore.Server;

/// <summary>Up to three people before something large. All of them, and whoever looks at the list, see its state.</summary>
public sealed class RaidRoom
{
    public RaidClient State { get; set; } = null!;
    public int Shard { get; set; }
    public string? Password { get; set; }
    public long Opened { get; set; }

    /// <summary>With the hour in which it was opened.</summary>
    public long Ends { get; set; }

    /// <summary>Until then the free seats are kept for somebody whom the players here know.</summary>
    public long KeptUntil { get; set; }

    /// <summary>When somebody came last.</summary>
    public long Changed { get; set; }

    /// <summary>What each member finds after a won fight, until it is taken.</summary>
    public Dictionary<string, PackagePayout> Prizes { get; set; } = [];
    public Dictionary<string, long> Xp { get; set; } = [];
    public HashSet<string> HadBonus { get; set; } = [];

    /// <summary>Neighbours who were asked in.</summary>
    public HashSet<string> Invited { get; set; } = [];

    /// <summary>They come again only if they are asked.</summary>
    public HashSet<string> SentHome { get; set; } = [];

    public bool IsFull => State.UserMobs!.Count >= Constants.RAID_SEATS;

    public static string ListOf(int shard, string name) => $"{shard} Rooms {name}";

    public static RaidRoom? Find(string? id, World world) => id is null ? null : world.Find<RaidRoom>(id);

    /// <summary>The room in which the player sits, or whose prize still waits.</summary>
    public static RaidRoom? Of(string uid, World world) =>
        Find(world.Find<RaidSeat>(uid)?.Room, world) is { } room && room.State.UserMobs!.ContainsKey(uid) ? room : null;

    /// <summary>What was fought can still be seen.</summary>
    public bool IsOver(long now) => !State.Completed && Ends <= now;

    /// <summary>Whoever opened the room finds the number of its lock there.</summary>
    public RaidClient StateFor(string uid) => uid != State.Creator || Password is null ? State : new()
    {
        RaidName = State.RaidName, RaidID = State.RaidID, UsersReady = State.UsersReady, Creator = State.Creator, UserMobs = State.UserMobs, UserPowers = State.UserPowers,
        StreamVersion = State.StreamVersion, MobMaxHp = State.MobMaxHp, Hits = State.Hits, Completed = State.Completed, HasPassword = true, Password = Password, MinPower = State.MinPower,
    };

    /// <summary>Everybody hears it at once.</summary>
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
        (State.UserPowers ??= [])[player.Uid] = RaidFight.HitOf(player, call);
        State.UsersReady![player.Uid] = player.Uid == State.Creator;
        RaidNeighbours.BeSeen(player, call);
        Changed = call.Now;
        call.World.Store(player.Uid, new RaidSeat { Room = State.RaidID });
    }

    public void Unseat(string uid, World world)
    {
        State.UserMobs!.Remove(uid);
        State.UsersReady!.Remove(uid);
        State.UserPowers?.Remove(uid);
        Free(uid, world);
    }

    /// <summary>Whoever sits in another room by now stays there.</summary>
    public void Free(string uid, World world)
    {
        if (world.Find<RaidSeat>(uid)?.Room == State.RaidID)
            world.Delete<RaidSeat>(uid);
    }

    /// <summary>Without a fight: everybody who sits in it hears so.</summary>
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

    /// <summary>Nobody finds it any more. Who still sits in it keeps the state that was told last.</summary>
    public void Close(World world)
    {
        world.Leave(ListOf(Shard, State.RaidName), State.RaidID);
        world.Delete<RaidRoom>(State.RaidID);
    }

    /// <summary>Whoever has made no team for raids sends the strongest.</summary>
    public static List<Brindle.Battle.MonsterInstance> TeamOf(Player player) =>
        player.Lineup(PlatoonType.Raid) is { Count: > 0 } team ? team : player.StrongestCharacters(Constants.PLATOON_SIZE);

    public static long PowerOf(Player player) => TeamOf(player).Sum(player.PowerOf);
}

public sealed class RaidSeat
{
    public string Room { get; set; } = "";
}

/// <summary>What a player has calmed before.</summary>
public sealed class RaidDiary
{
    public HashSet<string> Won { get; set; } = [];

    /// <summary>Neighbours with whom the last one was won.</summary>
    public List<string> Companions { get; set; } = [];
}
