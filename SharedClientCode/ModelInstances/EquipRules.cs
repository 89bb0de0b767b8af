using Duskmere;

namespace Brindle.Battle;

/// <summary>What a character may wear, and what goes from one piece to another. Screens promise by it, and the server grants by it.</summary>
public static class EquipRules
{
    /// <summary>The slots of the main accessory, the perfume and the brooch. The latter two count from the first sub-accessory.</summary>
    public const int Main = -1, Perfume = 0, Brooch = 1;

    /// <summary>Whether a piece that has reached this level can be worn by a player's characters.</summary>
    public static bool CanWearLevel(int playerRank, int level) => level <= playerRank + Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP;

    public static bool Suits(Monster character, PostCard postCard) => postCard.Element == character.Element;

    public static bool Suits(Monster character, Accessory accessory) => accessory.Type == character.AccessoryType;

    /// <summary>Each of the two slots takes one type.</summary>
    public static bool Suits(int slot, SubAccessory accessory) => accessory.Type == (slot == Perfume ? SubAccessoryType.Perf : SubAccessoryType.Broc);

    /// <summary>Common accessories are only counted by kind, and can't be trained.</summary>
    public static bool IsCommon(object piece) => piece switch
    {
        AccessoryInstance accessory => accessory.ID == accessory.ModelType,
        SubAccessoryInstance accessory => accessory.ID == accessory.ModelType,
        _ => false,
    };

    /// <summary>Moves rank and research to the piece that takes the place of this one. What that has itself is never lost.</summary>
    public static void MoveTrainingTo(this CommonEquipable worn, CommonEquipable next, bool rank, bool research)
    {
        if (IsCommon(worn) || IsCommon(next)) return;

        if (rank && next.PeculiarityRank == 0) (next.PeculiarityRank, worn.PeculiarityRank) = (worn.PeculiarityRank, 0);
        if (!research || next.HistoryLevel != 0 || next.ArcaneLevel != 0) return;

        (next.HistoryLevel, worn.HistoryLevel) = (worn.HistoryLevel, 0);
        (next.ArcaneLevel, worn.ArcaneLevel) = (worn.ArcaneLevel, 0);
    }

    /// <summary>
    /// Gives the spirit the experience of others. One that has experience is left without; one that has none is used up.
    /// At its last level a spirit takes nothing.
    /// </summary>
    /// <returns>The spirits that are used up; nothing when the merge is of no use, and then nothing has changed.</returns>
    public static List<SpiritInstance>? Merge(SpiritInstance spirit, IReadOnlyCollection<SpiritInstance> others)
    {
        if (others.Count == 0 || Tables.SpiritLevel(spirit.Xp, spirit.Spirit!.Rarity) >= Tables.MAX_SPIRIT_LEVEL) return null;

        spirit.Xp += others.Sum(x => x.XpToMerge);
        var usedUp = others.Where(x => x.Xp == 0).ToList();
        foreach (var other in others) other.Xp = 0;
        return usedUp;
    }
}
