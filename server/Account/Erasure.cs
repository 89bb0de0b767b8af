namespace Nightlore.Server;

/// <summary>An account that waits to be erased. All of them lie in one list, so that none has to be searched for.</summary>
public sealed class Erasure
{
    public const string List = "erasures";

    public long At { get; set; }

    public static void CarryOutDue(World world, long now)
    {
        foreach (var owner in world.KeysOf<Erasure>(List))
        {
            if (FindDue(owner, world, now) is { } account)
                account.Erase(owner, world);
        }
    }

    /// <summary>Both records must agree: no damage to one of them erases anybody, or keeps the others out.</summary>
    private static Account? FindDue(string owner, World world, long now) =>
        now >= world.Find<Erasure>(List, owner)?.At && world.Find<Account>(owner) is { } account && account.IsDue(now) ? account : null;
}
