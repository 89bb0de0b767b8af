namespace Duskmere;

public enum WarPhase
{
    NotRunning,
    DayStartPhase,
    DeclarePhase,
    PreFightPhase,
    FightPhase,
    PostPhase,
    OverPhase,
}
