using Duskmere;

namespace Nightlore;

/// <summary>Progress that only the game sees. The highest value counts.</summary>
public sealed class LifetimeAchievementClientHandlingMessage
{
    public Dictionary<LifetimeMissionTask, long>? Tasks { get; set; }
}

/// <summary>The same for a mission of the day.</summary>
public sealed class DailyAchievementClientHandlingMessage
{
    public Dictionary<DailyMissionTask, int>? Tasks { get; set; }
}
