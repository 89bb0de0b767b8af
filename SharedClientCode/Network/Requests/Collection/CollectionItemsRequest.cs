/*
 * Collects item ids by owner and kind, so that waiting requests can be joined into one.
 * MergeRequest combines the five maps one by one through Merge and leaves the other request's own
 * members assigned as they were.
 */
namespace Duskmere;

/// <summary>Asks for items of any players: ids by the owner's user id.</summary>
public sealed class CollectionItemsRequest : GameRequest, IBatchableGameRequest
{
    public Dictionary<string, List<string>>? Mobs { get; set; }
    public Dictionary<string, List<string>>? PostCards { get; set; }
    public Dictionary<string, List<string>>? Accessories { get; set; }
    public Dictionary<string, List<string>>? Spirits { get; set; }
    public Dictionary<string, List<string>>? SubAccessories { get; set; }
    public bool FetchAllOwn { get; set; }

    /// <summary>The merged request asks for everything that either of them wanted, the whole own collection included.</summary>
    public void MergeRequest(IBatchableGameRequest? otherBatchable)
    {
        // Null or another kind of request changes nothing.
        if (otherBatchable is not CollectionItemsRequest other)
        {
            return;
        }

        Mobs = Merge(Mobs, other.Mobs);
        PostCards = Merge(PostCards, other.PostCards);
        Accessories = Merge(Accessories, other.Accessories);
        Spirits = Merge(Spirits, other.Spirits);
        SubAccessories = Merge(SubAccessories, other.SubAccessories);
        // Once either side wants everything, the result does too.
        FetchAllOwn |= other.FetchAllOwn;
    }

    /// <summary>
    /// Changes and returns the first map. If one is null the other is returned itself, not a copy,
    /// so both requests may then share it.
    /// </summary>
    private static Dictionary<string, List<string>>? Merge(Dictionary<string, List<string>>? mine, Dictionary<string, List<string>>? others)
    {
        if (mine == null || others == null)
        {
            return mine ?? others;
        }

        foreach (var (owner, ids) in others)
        {
            // Union drops duplicates: ["1", "2"] and ["2", "3"] give ["1", "2", "3"]. An unknown
            // owner takes over the other request's list itself.
            mine[owner] = mine.TryGetValue(owner, out var known) ? [.. known.Union(ids)] : ids;
        }

        return mine;
    }
}
