/*
 * Feeds a counter from MissionService: the number is worked out on each read, and
 * OnMissionsChanged tells followers when to read again.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Counts the missions that can be claimed.</summary>
public sealed class ReadyTasks : WaitingCount
{
    [Inject] private MissionService missions = null!;

    /// <summary>
    /// Pages that aren't loaded add 0.
    /// </summary>
    protected override int Now => missions.BuildClaimableDailyMissions().Count + missions.BuildClaimableLifetimeMissions().Count
        + (missions.LimitedMissionsPages ?? []).Sum(x => missions.BuildClaimableLimitedMissions(x.Name).Count);

    protected override void Follow(Action changed) => missions.OnMissionsChanged += changed;

    protected override void Leave(Action changed) => missions.OnMissionsChanged -= changed;
}
