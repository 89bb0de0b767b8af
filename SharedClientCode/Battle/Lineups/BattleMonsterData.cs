/*
 * Describes one monster and turns the description into the two things that a BattleLineup can hold
 * for it. GenerateMonsterInstance builds the character, and GenerateStatDictionary builds its
 * stats in the shape of a value in BattleLineup.OverrideStats, where the character is the key.
 * Each call builds a new object, and later changes to the properties here don't reach it.
 */
namespace Brindle.Battle;

/// <summary>A character of a local battle, with fixed stats.</summary>
public sealed class BattleMonsterData
{
    public long Xp { get; set; }
    public int LimitBreak { get; set; }
    public long Potential { get; set; }
    public int Awakening { get; set; }
    public string? ModelType { get; set; }
    public string? DisplayType { get; set; }
    public long Vitality { get; set; }
    public long WillPower { get; set; }
    public long Strength { get; set; }
    public long Intelligence { get; set; }
    public long MaxHP { get; set; }
    public long Atk { get; set; }
    public long PAtk { get; set; }
    public long PDef { get; set; }
    public long MAtk { get; set; }
    public long MDef { get; set; }

    /// <summary>
    /// ModelType must be set before the call; the ! doesn't check it.
    /// </summary>
    public MonsterInstance GenerateMonsterInstance()
    {
        return new MonsterInstance
        {
            Xp = Xp,
            LimitBreak = LimitBreak,
            Potential = Potential,
            Awakening = Awakening,
            ModelType = ModelType!,
        };
    }

    /// <summary>
    /// MaxHP goes under BattleStats.HP. A new fixed stat needs a property and an entry here.
    /// </summary>
    public Dictionary<BattleStats, long> GenerateStatDictionary()
    {
        return new Dictionary<BattleStats, long>
        {
            [BattleStats.Vitality] = Vitality,
            [BattleStats.WillPower] = WillPower,
            [BattleStats.Strength] = Strength,
            [BattleStats.Intelligence] = Intelligence,
            [BattleStats.HP] = MaxHP,
            [BattleStats.Atk] = Atk,
            [BattleStats.PAtk] = PAtk,
            [BattleStats.PDef] = PDef,
            [BattleStats.MAtk] = MAtk,
            [BattleStats.MDef] = MDef,
        };
    }
}
