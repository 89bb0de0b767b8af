/*
 * Runs a learner's time at the desk as a chain of callbacks, in which each finished state starts
 * the next step. SitIdle without arguments is the hub: it ends the goal or, after half a second,
 * starts a report or a break. The seat stays claimed during a walk to the shelf, since the base
 * class frees it only at the end.
 */
namespace Nightlore;

/// <summary>Writes four reports, takes a break, and writes four more.</summary>
public sealed class CampusBoyLearnerGoal : CampusBoySeatGoal
{
    private const int ReportsPerCycle = 4;
    private const float WalkToShelfChance = 0.1f;

    private int reportCount;
    private int cycleCount;

    public required CampusPosition BookPosition { get; init; }

    public override void Start()
    {
        base.Start();
        WalkTo(SitPosition, Sit);
    }

    private void Sit() => Sit(SitDirection, SitIdle);

    private void SitIdle()
    {
        // Four reports in cycle 0 lead to a break, which resets the count and raises the cycle;
        // four in cycle 1 end the goal.
        if (reportCount >= ReportsPerCycle && cycleCount >= 1)
        {
            Finish();
            return;
        }
        SitIdle(0.5f, SitDirection, () =>
        {
            if (reportCount < ReportsPerCycle)
                Report();
            else if (Actor.Host.Random.NextSingle() <= WalkToShelfChance)
                StandUp(SitDirection, () => WalkTo(BookPosition, Book));
            else
                FreeMotion();
        });
    }

    private void Report()
    {
        reportCount++;
        Write(SitDirection, () =>
        {
            Boy.AddReport();
            SitIdle();
        });
    }

    private void FreeMotion()
    {
        (reportCount, cycleCount) = (0, cycleCount + 1);
        Actor.SetNewState(new CampusBoyFreeMotionState { Direction = SitDirection }, SitIdle);
    }

    private void Book()
    {
        (reportCount, cycleCount) = (0, cycleCount + 1);
        ReadBook(() => WalkTo(SitPosition, Sit));
    }
}
