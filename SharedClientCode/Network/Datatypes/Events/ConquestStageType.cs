/*
 * Tells how a ConquestChallengeClient stage is fought; AutoFight is the default value.
 */
namespace Duskmere;

public enum ConquestStageType
{
    AutoFight,
    ManualFight,
    RhythmFight,
}
