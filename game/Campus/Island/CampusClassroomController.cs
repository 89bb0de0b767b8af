/*
 * Keeps a classroom's seats, its characters and its report count, and shows them through the
 * report sprite, the add button and coins. SetReports changes the count and its sprite together;
 * adding or filling also animates earnings, emptying does not. After Reinitalize has stored new
 * data, UnassignRemovedCharacters and AssignAddedCharacters bring AssignedBoys in line with
 * AssignedMobs.
 */
using System.Numerics;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A classroom: who sits where, and how many reports lie ready for the cat.</summary>
public sealed class CampusClassroomController : CampusBuildingController
{
    /// <summary>
    /// The highest count asked of the sprites, not a cap on the count itself. ReportsFull turns
    /// true at the same number through its own literal, so change both together.
    /// </summary>
    public const int MAX_REPORT_COUNT = 6;

    [Authored] private List<CampusPosition> sitPositions = [];
    [Authored] private CampusPosition bookshelfPosition = null!;
    [Authored] private CampusPosition catRetrievePosition = null!;
    [Authored] private Transform boyStartPosition = null!;
    [Authored] private CampusBigCoin bigCoin = null!;
    [Authored] private SceneObject? addButton;
    [Authored] private AudioClip? coinSound;
    [Authored] private AudioClip? coinSound2;
    [Authored] private SpriteRenderer? reportSpriteRenderer;

    /// <summary>
    /// Null when Initialize got no classroom data; then nobody counts as assigned, and the add
    /// button is left as it is.
    /// </summary>
    private CampusClassroomData? classroomData;
    private int reports;

    public List<CampusBoy> AssignedBoys { get; } = [];
    public CampusPosition BookshelfPosition => bookshelfPosition;
    public CampusPosition CatRetrievePosition => catRetrievePosition;
    public Vector2 BoyStart => new(boyStartPosition.Position.X, boyStartPosition.Position.Y);
    public int Reports => reports;
    public bool ReportsFull => reports > 5;

    public bool HasLearner => AssignedBoys.Exists(static x => x.CurrentGoal is CampusBoyLearnerGoal);

    /// <summary>The class is being called back to write a report together.</summary>
    public bool DoingRecall => AssignedBoys.Exists(IsBack);
    /// <summary>
    /// True for an empty class, where DoingRecall is false.
    /// </summary>
    public bool AllRecalled => AssignedBoys.TrueForAll(IsBack);

    public override void Initialize(CampusController campus, CampusBuildingData? data, IsometricGrid grid)
    {
        base.Initialize(campus, data, grid);
        classroomData = data as CampusClassroomData;
        UpdateAddButton();
    }

    public override void AddWritten(List<Rect> written)
    {
        base.AddWritten(written);
        bigCoin.AddWritten(written, Controller);
        if (addButton is { ActiveSelf: true })
            written.Add(AreaOf(addButton.Rect));
    }

    public void Reinitalize(CampusClassroomData data)
    {
        classroomData = data;
        UpdateAddButton();
    }

    /// <summary>The first free seat.</summary>
    public CampusPosition? GetOpenSitPosition() => sitPositions.Find(static x => x.IsEmpty);

    public CampusPosition? AssignedSeating(CampusBoy boy) => sitPositions.Find(x => x.IsAssignedActor(boy));

    /// <summary>Lets a coin rise from the character's desk, unless it would cover a text.</summary>
    public void ShowCoin(CoinType type, CampusBoy boy)
    {
        // Without a seat there is no coin. The pattern on place always matches and just names the
        // point 1.6 above the seat for the check after it.
        if (AssignedSeating(boy)?.Transform.Position is { } seat && new Vector2(seat.X, seat.Y + 1.6f) is var place && !Controller.IsWrittenOver(place))
            Controller.CoinController.ShowCoin(place, type);
    }

    public void AddReport()
    {
        AnimateBigCoin();
        SetReports(reports + 1);
    }

    public void FillReports()
    {
        AnimateBigCoin();
        SetReports(MAX_REPORT_COUNT);
    }

    public void EmptyReports() => SetReports(0);

    /// <summary>Sends characters away whom the school no longer lists in this classroom.</summary>
    public void UnassignRemovedCharacters()
    {
        // Loops over a copy, because boys are removed from the list on the way. A boy who is no
        // longer assigned here is just dropped from it; CleanupAndReassign(null) would take him
        // out of his present classroom.
        foreach (var boy in AssignedBoys.ToArray())
        {
            if (boy.IsAssignedToClassroom(this))
            {
                if (classroomData?.AssignedMobs?.ContainsKey(boy.Character) == true)
                    continue;
                boy.CleanupAndReassign(null);
            }
            AssignedBoys.Remove(boy);
        }
        UpdateAddButton();
    }

    public void AssignAddedCharacters(IReadOnlyDictionary<string, CampusBoy> all)
    {
        foreach (var name in classroomData?.AssignedMobs?.Keys ?? Enumerable.Empty<string>())
        {
            // Unknown names are skipped, and so are boys already here, who would otherwise jump to
            // the start and be listed twice.
            if (!all.TryGetValue(name, out var boy) || boy.IsAssignedToClassroom(this))
                continue;
            boy.CleanupAndReassign(this);
            // The goal is read after the reassignment: a boy with a play goal starts at his
            // playroom, others at this classroom's start. His path is searched afresh because he
            // has jumped.
            boy.Transform.Position = new(boy.CurrentGoal is CampusBoyPlayGoal { Playroom: var playroom } ? playroom.BoyStart : BoyStart, 0);
            boy.ForceSearchPath();
            AssignedBoys.Add(boy);
        }
        UpdateAddButton();
    }

    private static bool IsBack(CampusBoy boy) => boy.CurrentGoal is CampusBoyWaitingWritingTeamReportGoal or CampusBoyWaitingIdleTeamReportGoal;

    private void SetReports(int count)
    {
        // The count is kept as given: a report added after FillReports makes 7, drawn with the
        // sprite for 6.
        reports = count;
        if (reportSpriteRenderer != null)
            reportSpriteRenderer.Sprite = Controller.ReportSpriteForCount(Math.Min(count, MAX_REPORT_COUNT));
    }

    private void AnimateBigCoin()
    {
        bigCoin.Show(Controller.RevenueForClassroomDisplay(roomName), (long)Controller.XpForClassroomDisplay(roomName));

        // Only classrooms in view are heard; ten at once would never be quiet.
        var isSeen = Controller.CameraController.CameraViewBounds.Contains(bigCoin.Place);
        // The coins fly even when out of view. coinSound2 waits until the first capital coin
        // lands, while coinSound is played at once.
        Controller.CoinController.AnimateEarnings(bigCoin.Place, isSeen ? coinSound2 : null);
        if (isSeen)
            Controller.PlayAudioClip(coinSound);
    }

    private void UpdateAddButton()
    {
        // A missing list counts as an empty one, so the button shows in both cases.
        if (classroomData is not null)
            addButton?.SetActive(classroomData.AssignedMobs is not { Count: > 0 });
    }
}
