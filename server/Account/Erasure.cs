namespace Nightlore.Server;

/// <summary>An account that is to be erased. All of them have the same owner, so that they are found without a search.</summary>
public sealed class Erasure
{
    public const string List = "erasures";

    public long At { get; set; }

    public static void CarryOutDue(World world, long now)
    {
        var gone = new HashSet<string>();
        foreach (var owner in world.KeysOf<Erasure>(List))
        {
            if (FindDue(owner, world, now) is not { } account)
                continue;
            gone.UnionWith(account.Players.Values);
            account.Erase(owner, world);
        }
        // All comments are searched, so only once.
        if (gone.Count > 0)
            Post.DeleteBy(gone, world);
    }

    /// <summary>Erases an account only if both records agree, so that a damaged record erases nobody.</summary>
    private static Account? FindDue(string owner, World world, long now) =>
        now >= world.Find<Erasure>(List, owner)?.At && world.Find<Account>(owner) is { } account && account.IsDue(now) ? account : null;
}
