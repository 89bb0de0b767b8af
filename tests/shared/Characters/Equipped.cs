/*
 * Builds one character with a post card, accessories, gems and a spirit, together with the preset
 * tables that their stats come from. Items find their presets by name and index: PresetTrack picks
 * a track, BattleStatTrackIndex a step in it, and each gem an entry of GemPresets. A name changed
 * on one side must therefore change on the other.
 */
using Brindle.Battle;

namespace Nightlore.Tests.Characters;

/// <summary>A character who wears something in every slot, and the presets behind it.</summary>
public sealed class Equipped
{
    public const int PlayerRank = 120;

    /// <summary>
    /// The card's track index is 1, so its second step counts; the first holds no stats, and a
    /// wrong index would show. The steps in use are three of Rune and one of Steel, which reaches
    /// the bonuses for two and three pieces but not the large one for four. The spirit preset's
    /// LevelTrack of 2 leads to the scalars under key 2, which have no entry for 2 itself.
    /// </summary>
    public BattleStatPresets Presets { get; } = new()
    {
        EquipablePresets = new()
        {
            ["Card"] =
            [
                new() { Level = 1, Set = "Rune" },
                new() { Level = 2, Set = "Rune", BaseStat = 210.5f, LinkBaseStat = 1.25f, StatOne = 830, LinkBoost = 0.06f, ExtraBoost = 0.35f },
            ],
            ["Ring"] = [new() { Level = 1, Set = "Rune", BaseStat = 95, StatOne = 620 }],
            ["Perf"] = [new() { Level = 1, Set = "Rune", BaseStat = 40, StatTwo = 333.3f }],
            ["Broc"] = [new() { Level = 1, Set = "Steel", BaseStat = 41, StatTwo = 290 }],
        },
        EquipableSetScalars = new()
        {
            ["Rune"] = new()
            {
                [2] = new() { Stat = BattleStats.HP, Scalar = 0.05f },
                [3] = new() { Stat = BattleStats.Atk, Scalar = 0.04f },
                [4] = new() { Stat = BattleStats.HP, Scalar = 0.5f },
            },
        },
        GemPresets = new()
        {
            ["Opal2"] = new() { Stat = BattleStats.HP, Amount = 500 },
            ["Jet1"] = new() { Stat = BattleStats.Strength, Amount = 25 },
            ["Onyx4"] = new() { Stat = BattleStats.MDef, Amount = 77 },
        },
        SpiritItemPresets = new() { [SpiritRarity.R5] = new() { BaseStatAmount = 300, PercentStatAmount = 0.08f, LevelTrack = 2 } },
        SpiritItemScalars = new() { [2] = new() { [1] = 1f, [3] = 1.35f } },
    };

    /// <summary>
    /// Catalogue objects are set directly beside their names, so no content folder is needed. The
    /// card's LinkTarget is this very character, so the link applies. The spirit sits between two
    /// nulls, which code that reads the list has to pass over.
    /// </summary>
    public MonsterInstance Character { get; } = new()
    {
        ModelType = "CharWesAcademy",
        Monster = new Monster
        {
            Name = "CharWesAcademy",
            CharacterName = "Wes",
            Rarity = MonsterRarity.SSR,
            Strength = 130,
            Vitality = 97,
            WillPower = 111,
            Intelligence = 84,
        },
        Xp = 150000,
        LimitBreak = 3,
        Potential = 9000,
        Awakening = 2,
        PostCard = new PostCardInstance
        {
            ModelType = "PCLamp",
            PostCard = new PostCard { Name = "PCLamp", PresetTrack = "Card", LinkTarget = "CharWesAcademy" },
            BattleStatTrackIndex = 1,
            Awakening = 1,
            PeculiarityRank = 37,
            HistoryLevel = 12,
            ArcaneLevel = 7,
            Gems = ["Opal2", ""],
        },
        MainAccessory = new AccessoryInstance
        {
            ModelType = "Ring",
            ID = "r1",
            Accessory = new Accessory { Name = "Ring", PresetTrack = "Ring" },
            PeculiarityRank = 14,
            HistoryLevel = 10,
            ArcaneLevel = 5,
            Gems = ["Jet1"],
        },
        SubAccessories =
        [
            new SubAccessoryInstance
            {
                // This one has arcane levels but no gems, and the next has a gem but no arcane
                // levels, so both must be allowed to be left out.
                ModelType = "Mist", ID = "p1",
                SubAccessory = new SubAccessory { Name = "Mist", PresetTrack = "Perf", Type = SubAccessoryType.Perf },
                PeculiarityRank = 9, HistoryLevel = 4, ArcaneLevel = 3,
            },
            new SubAccessoryInstance
            {
                ModelType = "Pin", ID = "b1",
                SubAccessory = new SubAccessory { Name = "Pin", PresetTrack = "Broc", Type = SubAccessoryType.Broc },
                HistoryLevel = 10, Gems = ["Onyx4"],
            },
        ],
        Spirit =
        [
            null,
            new SpiritInstance
            {
                ModelType = "Owl", ID = "s1", Xp = 700,
                Spirit = new Spirit { Name = "Owl", FamilyName = "Owl", Rarity = SpiritRarity.R5, Stat = BattleStats.PAtk },
            },
            null,
        ],
    };

    /// <summary>
    /// Makes a new provider at each read, over the same Presets object.
    /// </summary>
    public IBattleStatPresetProvider Provider => new BattleStatPresetProvider(Presets);
}
