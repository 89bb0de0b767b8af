using Duskmere;

namespace Nightlore.Server;

/// <summary>What a restore code opens: one person's players, at most one on each shard. It is stored under the code's signature, not the code.</summary>
public sealed class Account
{
    public const long SecondsBeforeErasing = 7 * Constants.SECONDS_IN_DAY;

    /// <summary>User ids by shard.</summary>
    public Dictionary<int, string> Players { get; set; } = [];

    /// <summary>Until then the player may change their mind.</summary>
    public long? EraseAt { get; set; }

    public bool IsDue(long now) => now >= EraseAt;

    /// <summary>An erased account keeps its date and nobody else.</summary>
    public bool HasBeenErased(long now) => IsDue(now) && Players.Count == 0;

    /// <summary>Where the account of this code is stored.</summary>
    public static string OwnerOf(string code, WorldKey key) => key.Sign(Passes.RestoreCode, code.Trim().ToUpperInvariant());

    /// <summary>Refuses codes that open nothing, and those of accounts whose time has run out.</summary>
    public static (string Owner, Account Account) Open(string? code, Call call)
    {
        var owner = OwnerOf(code ?? "", call.Key);
        return call.World.Find<Account>(owner) is { } account && !account.IsDue(call.Now)
            ? (owner, account)
            : throw new Refusal(APIExceptionConstants.RESTORE_CODE_INVALID);
    }

    /// <exception cref="Refusal">It is missing or damaged, which is no reason to take it for erased.</exception>
    public static Account Of(PlayerRecord record, World world) => world.Find<Account>(record.Account) ?? throw new Refusal(APIExceptionConstants.ACCOUNT_UNREADABLE);

    /// <summary>Whoever is in on any shard must come in anew.</summary>
    public void LockOutOthers(World world)
    {
        foreach (var uid in Players.Values)
            Access.BeginNext(uid, world);
    }

    /// <summary>Sets the day, or calls it off.</summary>
    public void Plan(long? eraseAt, string owner, World world)
    {
        EraseAt = eraseAt;
        world.Store(owner, this);
        if (eraseAt is null)
            world.Delete<Erasure>(Erasure.List, owner);
        else
            world.Store(Erasure.List, new Erasure { At = eraseAt.Value }, owner);
    }

    /// <summary>Deletes what all its players own. An empty record of each stays, with its credential: their games still have to hear of it.</summary>
    public void Erase(string owner, World world)
    {
        foreach (var (shard, uid) in Players)
        {
            KeptReplays.DropAll(uid, world);
            Residence.Leave(uid, world);
            RaidRoom.Of(uid, world)?.Leave(uid, world);
            WarChanges.Plan(uid, shard, world, CommonUtils.UnixTimeSeconds());
            Friendships.EndAll(uid, world);
            Talks.LeaveGroups(uid, world);
            var access = world.Get<Access>(uid);
            world.DeleteAll(uid);
            world.Store(uid, access);
            world.Store(uid, new PlayerRecord { Account = owner });
        }
        Players.Clear();
        world.Store(owner, this);
        world.Delete<Erasure>(Erasure.List, owner);
    }

    /// <summary>The player on that shard; the one who played last if none is there or none is asked for.</summary>
    public string PlayerOn(int shard, World world) =>
        Players.GetValueOrDefault(shard) ?? Players.Values.MaxBy(x => world.Find<UserDataIncidental>(x)?.LastLogin) ?? throw new Refusal(APIExceptionConstants.RESTORE_CODE_INVALID);
}
