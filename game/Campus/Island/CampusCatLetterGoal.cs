/*
 * Walks the cat to the tray and on to the post box, with a pause after each run and clip. After a
 * pause, Idle reads hasLetter and atPost to choose the next step: the flags go from neither, to
 * the letter, to both, to atPost alone, which ends the goal. The tray's position is held from
 * Start to Finish.
 */
namespace Nightlore;

/// <summary>Carries the reports from the classroom's tray to the post box, which several cats may use at once.</summary>
public sealed class CampusCatLetterGoal(CampusPosition retrievePosition, CampusPosition postPosition) : CampusActorGoal
{
    private bool hasLetter;
    private bool atPost;

    public override void Start()
    {
        retrievePosition.AssignActor(Actor);
        Run(retrievePosition);
    }

    public override void Finish()
    {
        retrievePosition.AssignActor(null);
        base.Finish();
    }

    private void Run(CampusPosition to) =>
        Actor.SetNewState(new CampusCatRunState { TargetPosition = new(to.Transform.Position.X, to.Transform.Position.Y), HasLetter = hasLetter }, Idle);

    private void Idle()
    {
        var at = atPost ? postPosition : retrievePosition;
        Actor.SetNewState(new CampusCatIdleState { HasLetter = hasLetter, Direction = at.Direction }, (hasLetter, atPost) switch
        {
            (false, false) => Retrieve,
            (true, false) => Deliver,
            (true, true) => Post,
            (false, true) => Finish,
        });
    }

    private void Deliver()
    {
        // Set before the run, since Idle reads it on arrival to take the post's direction and
        // choose Post.
        atPost = true;
        Run(postPosition);
    }

    /// <summary>
    /// The tray is emptied when the clip has ended, so reports added during the walk go along too.
    /// </summary>
    private void Retrieve() => Actor.SetNewState(new CampusCatRetrieveState { Direction = retrievePosition.Direction }, () =>
    {
        ((CampusCat)Actor).EmptyReports();
        hasLetter = true;
        Idle();
    });

    private void Post() => Actor.SetNewState(new CampusCatPostState { Direction = postPosition.Direction }, () =>
    {
        hasLetter = false;
        Idle();
    });
}
