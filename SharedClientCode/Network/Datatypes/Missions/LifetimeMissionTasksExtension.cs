namespace Duskmere;

public static class LifetimeMissionTasksExtension
{
    /// <summary>Tasks that follow from what a player has, without any counting.</summary>
    public static bool IsAutomatic(this LifetimeMissionTask task) => task
        is LifetimeMissionTask.BeatTowerStage
        or LifetimeMissionTask.PlayerRank
        or LifetimeMissionTask.OwnChar
        or LifetimeMissionTask.OwnPC
        or LifetimeMissionTask.MaxPower;
}
