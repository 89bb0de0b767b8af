using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// One person's players, at most one on each shard. The account is stored under the signature of its restore code, not under the code itself.
/// </summary>
public sealed class Account
{
    public const long SecondsBeforeErasing = 7 * Constants.SECONDS_IN_DAY;

    /// <summary>User ids by shard.</summary>
    public Dictionary<int, string> Players { get; set; } = [];

    /// <summary>When the account will be erased. Until then the player can cancel that.</summary>
    public long? EraseAt { get; set; }

    public bool IsDue(long now) => now >= EraseAt;

    /// <summary>Whether its players are already deleted. Only the date remains of such an account.</summary>
    public bool HasBeenErased(long now) => IsDue(now) && Players.Count == 0;

    /// <summary>The owner under which the account with this restore code is stored.</summary>
    public static string OwnerOf(string code, WorldKey key) => key.Sign(Passes.RestoreCode, code.Trim().ToUpperInvariant());

    /// <summary>The owner of the account whose restore code is in the request. Null if there is none in it.</summary>
    public static string? OwnerIn(GameRequest request, WorldKey key)
    {
        var code = request switch
        {
            AccountsRequest accounts => accounts.RestoreCode,
            CreateRequest create => create.Account,
            RestoreRequest restore => restore.RestoreCode,
            _ => null,
        };
        return code is null ? null : OwnerOf(code, key);
    }

    /// <summary>Refuses unknown codes, and those of accounts that are to be erased by now.</summary>
    public static (string Owner, Account Account) Open(string? code, Call call)
    {
        var owner = OwnerOf(code ?? "", call.Key);
        return call.World.Find<Account>(owner) is { } account && !account.IsDue(call.Now)
            ? (owner, account)
            : throw new Refusal(APIExceptionConstants.RESTORE_CODE_INVALID);
    }

    /// <exception cref="Refusal">The record is missing or damaged. That doesn't mean that the account was erased.</exception>
    public static Account Of(PlayerRecord record, World world) =>
        world.Find<Account>(record.Account) ?? throw new Refusal(APIExceptionConstants.ACCOUNT_UNREADABLE);

    /// <summary>Logs out all games with this account.</summary>
    public void LockOutOthers(World world)
    {
        foreach (var uid in Players.Values)
            Access.BeginNext(uid, world);
    }

    /// <summary>Sets the day of erasure, or cancels it with null.</summary>
    public void Plan(long? eraseAt, string owner, World world)
    {
        EraseAt = eraseAt;
        world.Store(owner, this);
        if (eraseAt is null)
            world.Delete<Erasure>(Erasure.List, owner);
        else
            world.Store(Erasure.List, new Erasure { At = eraseAt.Value }, owner);
    }

    /// <summary>Deletes all its players. An empty record of each remains with its credential, so that their games can be told.</summary>
    public void Erase(string owner, World world)
    {
        foreach (var (shard, uid) in Players)
        {
            KeptReplays.DropAll(uid, world);
            SeekHouse.MoveOut(uid, world, CommonUtils.UnixTimeSeconds());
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

    /// <summary>The player on that shard, or else the one who played last.</summary>
    public string PlayerOn(int shard, World world) =>
        Players.GetValueOrDefault(shard) ?? Players.Values.MaxBy(x => world.Find<UserDataIncidental>(x)?.LastLogin)
            ?? throw new Refusal(APIExceptionConstants.RESTORE_CODE_INVALID);
}
