/*
 * Screens for single campus rooms, each opened with the room's name, which the view passes to its
 * view model's Initialize. The object and playroom models rebuild what they show in Show, from
 * data that CampusService holds for that room. The classroom view also checks on every update
 * whether the number of desks or the size of the room has changed, and only then arranges and
 * scales the desks again.
 */
using System.Numerics;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the classroom's name.</remarks>
public sealed class CampusClassroomView : UICanvasComponentView<CampusClassroomViewModel>
{
    private const int MostInRow = 4;

    /// <summary>Holds the desks, and is scaled to fit them into the room.</summary>
    [Authored] private RectTransform stage = null!;
    [Authored] private GridView desks = null!;

    /// <summary>The blackboard, which makes room for a second row of desks.</summary>
    [Authored] private SceneObject board = null!;

    /// <summary>
    /// What the last update saw. Comparing it with the current values avoids a new layout on every
    /// update.
    /// </summary>
    private (int Desks, Vector2 Room) placed;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>
    /// Does nothing while the view model has no classroom.
    /// </summary>
    [Wired]
    public void DoCharacterChange(int seat) => ViewModel.CharacterChange(seat);

    [Wired]
    public void DoOptimizeCharacterAssignments() => ViewModel.OptimizeCharacterAssignments().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<string>(userObjects, 0));

    protected override void OnUpdate()
    {
        // The count is 0 until a classroom is there. PlaceDesks must not run then, because it
        // divides by the number of desks in a row.
        var now = (Desks: ViewModel.Classroom?.AssignedChars.Length ?? 0, Room: ((RectTransform)stage.Parent!).Size);
        if (now.Desks > 0 && now != placed)
            PlaceDesks(now.Desks, now.Room);
        placed = now;
    }

    /// <summary>Arranges the desks, in two rows for large classes, so that all fit into the room.</summary>
    private void PlaceDesks(int count, Vector2 room)
    {
        // Rounds up, so an odd desk goes to the front of the count: 7 desks give 4 across, and the
        // row formula below gives (7 + 4 - 1) / 4 = 2 rows.
        var across = count <= MostInRow ? count : (count + 1) / 2;
        desks.FixedCount = across;
        board.SetActive(count <= MostInRow);
        // Each desk brings one spacing, but there is none after the last, so one is taken off.
        // Four cells of 100 with a spacing of 10 are 4 * 110 - 10 = 430 wide.
        var size = new Vector2(across, (count + across - 1) / across) * (desks.CellSize + desks.Spacing) - desks.Spacing;
        stage.SizeDelta = size;
        // The tighter direction decides, and 1 is the limit, so desks shrink but never grow: 430
        // in a room 215 wide gives 0.5 if the height allows it.
        stage.LocalScale = new(Math.Min(1, Math.Min(room.X / size.X, room.Y / size.Y)));
    }
}

public sealed partial class CampusObjectViewModel(INetworkService network, CampusService campus) : CampusRoomViewModel(network, campus)
{
    [ObservableProperty] private CampusObjectModel? objectModel;

    protected override void Show()
    {
        base.Show();
        // Becomes null when the campus has no data for this room.
        ObjectModel = Campus.DataForObject(Room) is { } data ? new(Campus.GetObject(Room), data) : null;
    }
}

/// <remarks>User object: the object's name.</remarks>
public sealed class CampusObjectView : UICanvasComponentView<CampusObjectViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<string>(userObjects, 0));
}

public sealed partial class CampusPlayroomViewModel(INetworkService network, CampusService campus) : CampusRoomViewModel(network, campus)
{
    [ObservableProperty] private CampusPlayroomModel? playroom;

    protected override void Show()
    {
        base.Show();
        // The two earnings are those of an hour at the current level and at the next one.
        if (Campus.DataForPlayroom(Room) is { } data)
            Playroom = new(Campus.GetPlayroom(Room), data, Campus.EarningsOfPlayroom(Room, data.Level, CampusViewModel.SecondsPerHour),
                Campus.EarningsOfPlayroom(Room, data.Level + 1, CampusViewModel.SecondsPerHour));
    }
}

/// <remarks>User object: the playroom's name.</remarks>
public sealed class CampusPlayroomView : UICanvasComponentView<CampusPlayroomViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<string>(userObjects, 0));
}
