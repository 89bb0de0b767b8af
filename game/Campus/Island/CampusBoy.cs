/*
 * Chooses what one campus character does next and shows what it says or offers. SetStartingGoal
 * gives the first goal; when a goal ends, NotifyCurrentGoalFinished picks the following one from
 * the type of the ended goal and from whether the classroom is calling its members back. Running
 * goals reach the classroom through AddReport, FillReports and ShowCoin. Independently of the
 * goals, setters fade a text bubble and a sign in and out, while MoveSpeech and MoveSign place
 * them. Initialize has to run first, because choosing goals and placing bubbles need the campus.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public enum BubbleState
{
    None,
    Report,
    Talk,
    Inspo,
    Item,
}

/// <summary>
/// A character on the campus. In each class one character learns while the others play; now and then all are called back and write a report together.
/// </summary>
public sealed class CampusBoy : CampusActor, IPointerClick, ISubmit
{
    private const float BubbleTime = 2.5f;

    /// <summary>Drawing order of speech bubbles, in front of the signs of all buildings.</summary>
    private const int AboveSigns = 30_001;
    private const float FadeTime = 0.5f;
    private const float BubblePace = 10;

    /// <summary>Takes taps. Only on while the character offers a story.</summary>
    [Authored] private TapShape tapShape = null!;
    [Authored] private Canvas bubbleCanvas = null!;
    [Authored] private CanvasGroup allBubbles = null!;
    [Authored] private CanvasGroup bubbleCanvasGroup = null!;
    [Authored] private SceneObject reportIcon = null!;
    [Authored] private SceneObject talkIcon = null!;
    [Authored] private SceneObject inspoIcon = null!;
    [Authored] private SceneObject itemIcon = null!;
    [Authored] private SceneObject talkNewBubble = null!;
    [Authored] private CanvasGroup textBubbleCanvasGroup = null!;
    [Authored] private LocalizeTextEvent textBubbleText = null!;

    private CampusClassroomController? assignedClassroom;
    /// <summary>
    /// Index of the offered story, or -1 for none. While it is set, SetBubbleState refuses to
    /// change a Talk sign.
    /// </summary>
    private int availableChat = -1;
    private bool firstLayerSortDone;
    /// <summary>
    /// Whether the text bubble has a place to glide from. If false, the next Move puts it straight
    /// at its target.
    /// </summary>
    private bool hasSpeechPlace;
    private bool hasSignPlace;

    /// <summary>The character's name in the school's data.</summary>
    public string Character { get; private set; } = "";
    public BubbleState CurrentBubble { get; private set; }
    public CampusClassroomController? AssignedClassroom => assignedClassroom;

    /// <summary>The place above the head where speech bubbles begin.</summary>
    public Vector2 BubblePlace => new(bubbleCanvas.Transform.Position.X, bubbleCanvas.Transform.Position.Y);
    public bool IsSpeaking => textBubbleCanvasGroup.Alpha > 0;
    public bool ShowsSign => bubbleCanvasGroup.Alpha > 0;
    public Vector2 SpeechSize => SizeOf(textBubbleCanvasGroup);
    public Vector2 SignSize => SizeOf(bubbleCanvasGroup);

    public void Initialize(CampusController campus, CampusClassroomController? classroom, string character)
    {
        Initialize(campus);
        (Character, assignedClassroom) = (character, classroom);
        bubbleCanvas.WorldCamera = campus.CampusCamera;
        FindOwnPace();
    }

    public bool IsAssignedToClassroom(CampusClassroomController classroom) => assignedClassroom == classroom;

    /// <summary>
    /// Interrupts the old goal first, so that its seat, place or playroom is free again when
    /// SetStartingGoal looks for an open one. The classroom must change before that choice too, as
    /// the seat comes from the new class; with null, only playing or walking remains.
    /// </summary>
    public void CleanupAndReassign(CampusClassroomController? classroom)
    {
        CurrentGoal?.Interrupt();
        CurrentGoal = null;
        assignedClassroom = classroom;
        SetStartingGoal();
    }

    public void AddReport() => assignedClassroom?.AddReport();

    public void FillReports() => assignedClassroom?.FillReports();

    public void ShowCoin(CoinType type) => assignedClassroom?.ShowCoin(type, this);

    /// <summary>Chooses the first goal. One character of each class learns. The others play while a playroom is free, or take a walk.</summary>
    public void SetStartingGoal()
    {
        if (assignedClassroom is { HasLearner: false } classroom && classroom.GetOpenSitPosition() is { } seat)
            SetGoal(new CampusBoyLearnerGoal { SitPosition = seat, BookPosition = classroom.BookshelfPosition });
        else if (Campus!.GetOpenPlayroom() is { } playroom)
        {
            // The play goal releases the room but doesn't claim it, so the room has to be claimed
            // here.
            playroom.AssignActor(this);
            SetGoal(new CampusBoyPlayGoal(playroom));
        }
        else
        {
            Wander();
        }
    }

    /// <summary>Shows a line for this moment.</summary>
    public override void SetTextBubble(ChibiVoiceTiming timing)
    {
        // Players couldn't read a bubble that is out of sight or below another screen.
        if (Campus!.IsCampusActivePopup && Campus.FreeView.Contains(BubblePlace) && Campus.MaySpeak(this))
            SetTextBubble(Campus.GetTextKeyForTiming(Character, timing));
    }

    public void SetTextBubble(string? key)
    {
        if (key is null)
            return;
        Tween.CancelAll(textBubbleCanvasGroup.SceneObject);
        // Must come before alpha is raised below, since IsSpeaking reads alpha. A bubble that is
        // still visible glides on from where it is; a faded one starts at its new place.
        hasSpeechPlace &= IsSpeaking;
        textBubbleText.SetTextWithArgs("Monsters/" + key, forced: true);
        // A tiny alpha makes IsSpeaking true at once, before the fade has begun; a bubble still
        // visible keeps its higher alpha.
        textBubbleCanvasGroup.Alpha = Math.Max(textBubbleCanvasGroup.Alpha, 0.01f);
        Tween.Alpha(textBubbleCanvasGroup, 1, FadeTime).Ease("OutCubic");
        Tween.Alpha(textBubbleCanvasGroup, 0, FadeTime).After(BubbleTime).Ease("OutCubic");
    }

    /// <summary>Changes the bubble. An offered story is never replaced.</summary>
    public void SetBubbleState(BubbleState state)
    {
        // CurrentBubble keeps its value after a sign has faded, so a second Report in a row shows
        // nothing unless another state, such as None, came between.
        if (state == CurrentBubble || CurrentBubble == BubbleState.Talk && availableChat != -1)
            return;
        Tween.CancelAll(bubbleCanvasGroup.SceneObject);
        hasSignPlace &= ShowsSign;
        // Alpha is set to 0 below so that a new sign fades in from nothing. None puts this value
        // back: a sign at 0.6 fades from 0.6 to 0 instead of vanishing at once.
        var former = bubbleCanvasGroup.Alpha;
        (CurrentBubble, bubbleCanvasGroup.Alpha, bubbleCanvasGroup.BlocksRaycasts) = (state, 0, state == BubbleState.Talk);
        talkNewBubble.SetActive(false);
        LetTouch(state == BubbleState.Talk);
        if (state == BubbleState.None)
        {
            bubbleCanvasGroup.Alpha = former;
            Tween.Alpha(bubbleCanvasGroup, 0, FadeTime).Ease("OutCubic");
            return;
        }
        reportIcon.SetActive(state == BubbleState.Report);
        talkIcon.SetActive(state == BubbleState.Talk);
        inspoIcon.SetActive(state == BubbleState.Inspo);
        itemIcon.SetActive(state == BubbleState.Item);
        Tween.Alpha(bubbleCanvasGroup, 1, FadeTime).Ease("OutCubic");
        if (state != BubbleState.Talk)
            Tween.Alpha(bubbleCanvasGroup, 0, FadeTime).After(BubbleTime).Ease("OutCubic");
    }

    /// <summary>
    /// Offers the story with this index. The mark for a new story is set last, because
    /// SetBubbleState switches it off. If the sign shows Talk already, only the index and the mark
    /// change.
    /// </summary>
    public void SetChat(int index, bool isNew)
    {
        availableChat = -1;
        SetBubbleState(BubbleState.Talk);
        availableChat = index;
        talkNewBubble.SetActive(isNew);
    }

    [Wired]
    public void DoChat()
    {
        if (availableChat != -1)
            Campus!.OpenVisualNovel(Character, availableChat);
    }

    public void OnPointerClick(PointerEvent e) => OnSubmit();

    public void OnSubmit()
    {
        if (Campus is { BlockControllerInput: false, IsCampusActivePopup: true })
            DoChat();
    }

    public void RemoveChatIfNeeded()
    {
        if (CurrentBubble != BubbleState.Talk)
            return;
        // Cleared first, because SetBubbleState would otherwise keep the offered story and ignore
        // None.
        availableChat = -1;
        SetBubbleState(BubbleState.None);
    }

    /// <summary>Keeps bubbles readable at every zoom.</summary>
    public void SetBubbleScale(float scale) => bubbleCanvas.Transform.LocalScale = new(scale);

    /// <summary>Shows or hides all bubbles; hidden ones take no taps. They are hidden while the character stands behind a button.</summary>
    public void ShowBubbles(bool shown) => (allBubbles.Alpha, allBubbles.BlocksRaycasts) = (shown ? 1 : 0, shown);

    /// <param name="to">The middle of the bubble's lower edge.</param>
    public void MoveSpeech(Vector2 to) => Move(textBubbleCanvasGroup, to, ref hasSpeechPlace);

    public void MoveSign(Vector2 to) => Move(bubbleCanvasGroup, to, ref hasSignPlace);

    public override void SetDirection(ActorDirection direction)
    {
        base.SetDirection(direction);

        // A character who walks east is drawn mirrored; its texts must not be.
        var angle = Transform.LocalEulerAngles.Y;
        // The remainder brings the difference into the range -180 to 180, so 359.5 and 0 count as
        // half a degree apart. The canvas gets the same angle as the character: turned by 180
        // degrees twice, the text faces the front again.
        if (MathF.Abs(MathF.IEEERemainder(bubbleCanvas.Transform.LocalEulerAngles.Y - angle, 360)) > 1)
            bubbleCanvas.Transform.LocalEulerAngles = new(0, angle, 0);
    }

    protected override void OnStarted()
    {
        if (CurrentGoal is null)
            SetStartingGoal();
    }

    protected override void SetSpriteLayer(int value)
    {
        base.SetSpriteLayer(value);
        bubbleCanvas.SortingOrder = AboveSigns + value;
    }

    protected override void UpdateSortForRelativePositionOfRoom(CampusBuildingController room)
    {
        // Read before the base call, which may change InsideRoom; comparing both values tells
        // entering from leaving. The first sort only finds out where the character stands, so it
        // brings no line.
        var wasInside = InsideRoom is not null;
        base.UpdateSortForRelativePositionOfRoom(room);
        var isInside = InsideRoom is not null;
        if (firstLayerSortDone && wasInside != isInside)
            SetTextBubble(isInside ? ChibiVoiceTiming.CampusEnterRoom : ChibiVoiceTiming.CampusLeaveRoom);
        firstLayerSortDone = true;
    }

    /// <summary>
    /// Seat goals free their seat in Finish, so a following goal for the same seat claims it again
    /// in its own Start.
    /// </summary>
    protected override void NotifyCurrentGoalFinished()
    {
        var isRecalled = assignedClassroom?.DoingRecall == true;
        switch (CurrentGoal)
        {
            case CampusBoyLearnerGoal { SitPosition: var seat }:
                // A class of one has nobody to wait for and goes on learning. Otherwise the
                // learner keeps writing until the others are back.
                SetGoal(assignedClassroom!.AssignedBoys.Count == 1
                    ? new CampusBoyLearnerGoal { SitPosition = seat, BookPosition = assignedClassroom.BookshelfPosition }
                    : new CampusBoyWaitingWritingTeamReportGoal { SitPosition = seat });
                break;
            case CampusBoyPlayGoal:
                ThrowInspiration();
                if (!isRecalled || !ComeBack())
                    Wander();
                break;
            // The guard acts as well as tests: when ComeBack returns true, the recall goal is
            // already set. When it returns false, the default case chooses anew.
            case CampusBoyWanderGoal when isRecalled && ComeBack():
                break;
            case CampusBoyRecallGoal { SitPosition: var seat }:
                SetGoal(new CampusBoyWaitingIdleTeamReportGoal { SitPosition = seat });
                break;
            // Waits in rounds until WriteTogether, run by the waiting writer, replaces this goal.
            case CampusBoyWaitingIdleTeamReportGoal { SitPosition: var seat }:
                SetGoal(new CampusBoyWaitingIdleTeamReportGoal { SitPosition = seat });
                break;
            case CampusBoyWaitingWritingTeamReportGoal { SitPosition: var seat }:
                if (assignedClassroom!.AllRecalled)
                    WriteTogether(seat);
                else
                    SetGoal(new CampusBoyWaitingWritingTeamReportGoal { SitPosition = seat });
                break;
            default:
                SetStartingGoal();
                break;
        }
    }

    /// <summary>Switches taps on or off. If the focus was here, it moves to something nearby.</summary>
    private void LetTouch(bool allowed)
    {
        tapShape.Enabled = allowed;
        var events = Host.Part<EventSystem>();
        if (allowed || events.Selected != SceneObject)
            return;
        events.Focus.Forget(SceneObject);
        events.Focus.LookForPlace();
    }

    private Vector2 SizeOf(CanvasGroup bubble) => ((RectTransform)bubble.Transform).Size * bubbleCanvas.Transform.LocalScale.X;

    /// <summary>Moves a bubble. The first time it appears at its place, after that it glides.</summary>
    private void Move(CanvasGroup bubble, Vector2 to, ref bool hasPlace)
    {
        var (rect, scale) = ((RectTransform)bubble.Transform, bubbleCanvas.Transform.LocalScale.X);
        // The share covered depends on the frame time, so the glide is equally fast at every frame
        // rate: a frame of 1/60 second covers 1 - e^(-1/6), about 15 percent of the gap, and two
        // of them cover the same 28 percent as one of 1/30 second.
        if (hasPlace)
            to = Campus!.KeepInView(
                Vector2.Lerp(BubblePlace + rect.AnchoredPosition * scale, to, 1 - MathF.Exp(-BubblePace * Host.Time.Delta)), rect.Size * scale);
        // Turns the campus place into canvas units counted from the head: at scale 0.5, a target 1
        // above the head becomes 2. The scale must not be 0.
        rect.AnchoredPosition = (to - BubblePlace) / scale;
        hasPlace = true;
    }

    private void Wander() => SetGoal(new CampusBoyWanderGoal(Campus!.GetOpenPosition(CampusActorType.Boy)));

    /// <summary>Returns to the classroom; false when no seat is free.</summary>
    private bool ComeBack()
    {
        // Callers test for a recall first, which is true only with a classroom, so the classroom
        // isn't null here.
        if (assignedClassroom!.GetOpenSitPosition() is not { } seat)
            return false;
        SetGoal(new CampusBoyRecallGoal { SitPosition = seat });
        return true;
    }

    private void WriteTogether(CampusPosition ownSeat)
    {
        foreach (var boy in assignedClassroom!.AssignedBoys.ToArray())
        {
            // This character's seat was freed when its goal ended, so it is passed in, while the
            // others still hold theirs. Whoever has no seat is left out.
            if ((boy == this ? ownSeat : assignedClassroom.AssignedSeating(boy)) is { } seat)
                boy.SetGoal(new CampusBoyTeamReportGoal { SitPosition = seat });
        }
    }

    private void ThrowInspiration()
    {
        for (var i = 0; i < 5; i++)
            Campus!.CoinController.AnimateFlyingCoin(Place + new Vector2(0, 2.1f), i * 0.1f, CoinType.Inspiration, null);
    }
}
