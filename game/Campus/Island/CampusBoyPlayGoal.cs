/*
 * Sends a character to two positions of a playroom, one after the other. NextAction is both the
 * start and the callback of each action, and the count rises on arrival: 0, 1, then 2, which ends
 * the goal. The room must be claimed before the goal starts.
 */
namespace Nightlore;

/// <summary>Does two things in a playroom, which no other character may enter meanwhile.</summary>
public sealed class CampusBoyPlayGoal(CampusPlayroomController playroom) : CampusBoyGoal
{
    private int actionCount;

    public CampusPlayroomController Playroom => playroom;

    public override void Start() => NextAction();

    public override void Interrupt() => playroom.AssignActor(null);

    private void NextAction()
    {
        if (actionCount >= 2)
        {
            // Freed before Finish, because Finish leads on to the character's next goal. An
            // interrupted visit frees the room too, but shows no coin.
            playroom.AssignActor(null);
            playroom.AnimateBigCoin();
            Finish();
            return;
        }
        var target = playroom.GetPosition();
        WalkTo(target, () =>
        {
            actionCount++;
            switch (target.PositionType)
            {
                case CampusPositionType.Book:
                    ReadBook(NextAction);
                    break;
                case CampusPositionType.Sit:
                    Sit(target.Direction, () => SitIdle(3, target.Direction, NextAction));
                    break;
                default:
                    Actor.SetDirection(target.Direction);
                    Idle(5, NextAction);
                    break;
            }
        });
    }
}
