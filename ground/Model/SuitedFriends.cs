using Brindle.Battle;

namespace Nightlore;

/// <summary>The player's characters who can wear a piece of jewellery: each wears either rings, necklaces or earrings, and all wear the rest.</summary>
public sealed class SuitedFriends
{
    private const int MostInLine = 10;
    private const int MostInCell = 3;

    private SuitedFriends(List<Monster> friends, bool isEverybody) =>
        (Line, Cell, Count, Who) = ([.. friends.Take(MostInLine)], [.. friends.Take(MostInCell)], friends.Count, isEverybody ? 3 : friends.Count > 0 ? 2 : 1);

    /// <summary>Those of the highest level.</summary>
    public List<Monster> Line { get; }
    public List<Monster> Cell { get; }
    public int Count { get; }

    /// <summary>Those for whom a cell has no room.</summary>
    public int Others => Count - Cell.Count;

    /// <summary>1 for no character, 2 for some, 3 for all.</summary>
    public int Who { get; }

    /// <param name="type">The name of the piece's kind.</param>
    /// <param name="inventory">Knows the characters.</param>
    public static SuitedFriends Of(string type, INLInventoryProvider inventory) => Enum.IsDefined(typeof(SubAccessoryType), type)
        ? new([], isEverybody: true)
        : new([.. inventory.GetMonsters().OrderByDescending(static x => x.Xp).Select(static x => x.Monster!).Where(x => x.MainTypeName == type)], isEverybody: false);
}
