namespace Nightlore.Server;

/// <summary>An account that waits to be erased. All of them lie in one list, so that none has to be searched for.</summary>
public sealed class Erasure
{
    public const string List = "erasures";

    public long At { get; set; }

    public static void CarryOutDue(World world, long now)
    {
        foreach (var (owner, erasure) in world.All<Erasure>(List))
        {
            // Both records must agree: no damage to one of them erases anybody.
            if (now >= erasure.At && world.Find<Account>(owner) is { } account && account.IsDue(now))
                account.Erase(owner, world);
        }
    }
}
