/*
 * Gives ChibiService, for each occasion, the number of recordings, the range of campus lines and
 * the chance of speaking. The lookups hold no state, but VoiceCount and VoiceChance compare
 * members by their declared order, so inserting or moving a member can change their answers.
 * Member names also become part of the recording addresses, so renaming one changes the address
 * that is asked for.
 */
namespace Nightlore;

/// <summary>Occasions on which a character may speak. Recordings are named after them.</summary>
public enum ChibiVoiceTiming
{
    None,
    Outing,
    CampusEnterRoom,
    CampusLeaveRoom,
    CampusInteract,
    /// <summary>
    /// First member of the range for which VoiceChance returns one half; GalaxyUniquepose is the
    /// last.
    /// </summary>
    CampusSitRead,
    CampusRead,
    CampusWalk,
    CampusIdle,
    CampusSitIdle,
    CampusUniqueSabori,
    CampusUniquepose,
    GalaxyIdle,
    GalaxyUniquepose,
    /// <summary>
    /// From here to LoginBonusGained, VoiceCount gives one recording, unless an earlier arm of its
    /// switch names the member: BattleStart has 1, RankUp has 2.
    /// </summary>
    TeamSet,
    GalaxyStart,
    GalaxyLoading,
    HomeCompleted,
    RankUp,
    EarningGained,
    CampusLevelUp,
    BattleStart,
    BattleVictory,
    BattleDefeat,
    BattleAttack,
    BattleAbility,
    BattleSpecial,
    BattleHurt,
    BattleDead,
    /// <summary>
    /// With three recordings, GetRandomVoiceForTiming picks an address from CharaLvUp1_ to
    /// CharaLvUp3_ followed by the character. Occasions with a single recording carry no number.
    /// </summary>
    CharaLvUp,
    CharaLvUpMax,
    PotentialUp,
    PotentialUpMax,
    Awaken,
    AwakenMax,
    Equip,
    EquipLinkBonus,
    EquipSetBonus,
    RerationBuffGained,
    CampStart,
    CampLoading,
    CampResult,
    Fishing,
    GachaSSRGet,
    ArenaEnter,
    CatKingdomEnter,
    RaidBuffApplied,
    LoginBonusGained,
    /// <summary>
    /// Stands after the range that VoiceCount covers, so it has a campus line but no recording.
    /// </summary>
    CampusMilestone,
}

public static class ChibiVoiceTimingExtensions
{
    /// <summary>Recordings that each character has for the occasion.</summary>
    public static int VoiceCount(this ChibiVoiceTiming timing) => timing switch
    {
        ChibiVoiceTiming.Outing => 1,
        ChibiVoiceTiming.EarningGained or ChibiVoiceTiming.CampusLevelUp or ChibiVoiceTiming.CharaLvUp or ChibiVoiceTiming.PotentialUp => 3,
        ChibiVoiceTiming.HomeCompleted or ChibiVoiceTiming.RankUp or ChibiVoiceTiming.Equip
            or ChibiVoiceTiming.Fishing or ChibiVoiceTiming.RaidBuffApplied => 2,
        >= ChibiVoiceTiming.TeamSet and <= ChibiVoiceTiming.LoginBonusGained => 1,
        _ => 0,
    };

    /// <summary>The campus lines for the occasion, both numbers included; zeros for none.</summary>
    public static (int First, int Last) TextKeyIndexForTiming(this ChibiVoiceTiming timing) => timing switch
    {
        ChibiVoiceTiming.Outing => (1, 1),
        ChibiVoiceTiming.CampusEnterRoom => (2, 2),
        ChibiVoiceTiming.CampusLeaveRoom => (3, 3),
        ChibiVoiceTiming.CampusInteract => (4, 4),
        ChibiVoiceTiming.CampusSitRead or ChibiVoiceTiming.CampusRead => (5, 5),
        ChibiVoiceTiming.CampusWalk or ChibiVoiceTiming.CampusIdle or ChibiVoiceTiming.CampusSitIdle or ChibiVoiceTiming.GalaxyIdle => (6, 10),
        ChibiVoiceTiming.CampusUniqueSabori => (11, 11),
        ChibiVoiceTiming.CampusUniquepose or ChibiVoiceTiming.GalaxyUniquepose => (12, 12),
        ChibiVoiceTiming.CampusMilestone => (13, 13),
        _ => (0, 0),
    };

    /// <summary>
    /// GetTextKeyForTiming stays silent when a draw below 1 exceeds this value, so a chance of 1
    /// never silences a character.
    /// </summary>
    public static float VoiceChance(this ChibiVoiceTiming timing) =>
        timing is >= ChibiVoiceTiming.CampusSitRead and <= ChibiVoiceTiming.GalaxyUniquepose ? 0.5f : 1;
}
