using System.Numerics;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the screens of classrooms, playrooms and objects share: the cost of the next level and the button for it.</summary>
public abstract partial class CampusRoomViewModel(INetworkService network, CampusService campus) : VisualViewModelBase, IRecipient<CampusServiceMessage>
{
    private bool isUpgrading;

    [ObservableProperty] private bool canUpgrade;
    [ObservableProperty] private string upgradeCost = "";
    [ObservableProperty] private string capital = "";

    /// <summary>There is no next level, or it needs a higher floor of the tower.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CappedKey))] private bool isCapped;

    public string CappedKey => CampusUtils.GetBuildingLevelCap(campus.ConquestLevel) < CampusUtils.BUILDING_MAX_LEVEL ? "CampusClimb" : "CampusLastLevel";

    protected CampusService Campus => campus;
    protected string Room { get; private set; } = "";

    public void Initialize(string? name)
    {
        Room = name ?? "";
        Show();
    }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
    }

    public override void OnReturned()
    {
        base.OnReturned();
        Show();
    }

    public void Receive(CampusServiceMessage message) => ShowFunds();

    protected virtual void Show() => ShowFunds();

    private void ShowFunds()
    {
        CanUpgrade = campus.CanUpgrade(Room, out var cost);
        UpgradeCost = campus.UpgradeCostFormattedString(Room);
        IsCapped = cost.Index < 0;
        Capital = CampusUtils.AmountArrayToFormattedString(campus.Capital, campus.CapitalIndex, capLowest: true);
    }

    [RelayCommand]
    private async Task Upgrade()
    {
        if (isUpgrading)
            return;
        isUpgrading = true;
        try
        {
            await network.Do(new CampusRequest { Upgrades = new() { [Room] = 1 } }).FetchAsync<CampusResponse>();
            Show();
        }
        finally
        {
            isUpgrading = false;
        }
    }
}

/// <summary>The screen of one classroom: its teachers and its earnings.</summary>
public sealed partial class CampusClassroomViewModel(INetworkService network, CampusService campus, CampusSeats seats)
    : CampusRoomViewModel(network, campus)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Title), nameof(AboutKey), nameof(ThingsAddress), nameof(Seats), nameof(NextEarnings), nameof(NextLevel), nameof(HasNextLevel))] private CampusClassroomModel? classroom;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsOnlyRoom), nameof(SeatKey), nameof(CanSeat))] private List<CampusClassroomModel> otherRooms = [];

    /// <summary>What the last press on the seats' button added to the earnings of all classrooms.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSeatsGain))] private string seatsGain = "";

    public bool HasSeatsGain => SeatsGain.Length > 0;
    public string Title => Room;

    /// <summary>The text on the blackboard.</summary>
    public string AboutKey => $"{Room}About";

    /// <summary>The picture of the things beside the blackboard.</summary>
    public string ThingsAddress => Room.Length > 0 ? $"Room{Room}" : "";
    public bool IsOnlyRoom => OtherRooms.Count == 0;
    public List<CampusSeat> Seats => Classroom?.Seats ?? [];
    public int NextLevel => (Classroom?.DisplayLevel ?? 0) + 1;
    public bool HasNextLevel => NextLevel <= CampusUtils.BUILDING_MAX_LEVEL;
    public bool CanAssignMultipleCharactersToClassrooms => Campus.CanAssignMultipleCharactersToClassrooms;

    public bool CanSeat => !seats.AreBest();
    public string SeatKey => seats.ButtonKey;

    /// <summary>Earnings of an hour at the next level.</summary>
    public string NextEarnings => Classroom is null ? "" : Campus.EarningsOfClassroom(Room, Classroom.Data.Level + 1, Classroom.Scalor, CampusViewModel.SecondsPerHour);

    protected override void Show()
    {
        base.Show();
        ShowRooms(seats.AllClassrooms());
    }

    public void CharacterChange(int seat)
    {
        if (Classroom is { } room)
            ChangeSeat((room, seat));
    }

    /// <summary>Chooses a character for a seat in this room or another.</summary>
    [RelayCommand]
    private void ChangeSeat((CampusClassroomModel Room, int Seat) place) =>
        seats.Choose([.. OtherRooms.Append(Classroom).OfType<CampusClassroomModel>()], place.Room, place.Seat, ShowRooms);

    public async Task OptimizeCharacterAssignments()
    {
        if (await seats.SeatBestAsync(ShowRooms) is { } gain)
            SeatsGain = gain;
    }

    [RelayCommand]
    private void Open(string building) => Initialize(building);

    private void ShowRooms(List<CampusClassroomModel> rooms)
    {
        SeatsGain = "";
        Classroom = rooms.Find(x => x.Name == Room);
        OtherRooms = rooms.FindAll(x => x.Name != Room);
    }
}

/// <remarks>User object: the classroom's name.</remarks>
public sealed class CampusClassroomView : UICanvasComponentView<CampusClassroomViewModel>
{
    private const int MostInRow = 4;

    /// <summary>Holds the desks, and is scaled to fit them into the room.</summary>
    [Authored] private RectTransform stage = null!;
    [Authored] private GridView desks = null!;

    /// <summary>The blackboard, which makes room for a second row of desks.</summary>
    [Authored] private SceneObject board = null!;

    private (int Desks, Vector2 Room) placed;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoCharacterChange(int seat) => ViewModel.CharacterChange(seat);

    [Wired]
    public void DoOptimizeCharacterAssignments() => ViewModel.OptimizeCharacterAssignments().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<string>(userObjects, 0));

    protected override void OnUpdate()
    {
        var now = (Desks: ViewModel.Classroom?.AssignedChars.Length ?? 0, Room: ((RectTransform)stage.Parent!).Size);
        if (now.Desks > 0 && now != placed)
            PlaceDesks(now.Desks, now.Room);
        placed = now;
    }

    /// <summary>Arranges the desks, in two rows for large classes, so that all fit into the room.</summary>
    private void PlaceDesks(int count, Vector2 room)
    {
        var across = count <= MostInRow ? count : (count + 1) / 2;
        desks.FixedCount = across;
        board.SetActive(count <= MostInRow);
        var size = new Vector2(across, (count + across - 1) / across) * (desks.CellSize + desks.Spacing) - desks.Spacing;
        stage.SizeDelta = size;
        stage.LocalScale = new(Math.Min(1, Math.Min(room.X / size.X, room.Y / size.Y)));
    }
}

public sealed partial class CampusObjectViewModel(INetworkService network, CampusService campus) : CampusRoomViewModel(network, campus)
{
    [ObservableProperty] private CampusObjectModel? objectModel;

    protected override void Show()
    {
        base.Show();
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
        if (Campus.DataForPlayroom(Room) is { } data)
            Playroom = new(Campus.GetPlayroom(Room), data, Campus.EarningsOfPlayroom(Room, data.Level, CampusViewModel.SecondsPerHour), Campus.EarningsOfPlayroom(Room, data.Level + 1, CampusViewModel.SecondsPerHour));
    }
}

/// <remarks>User object: the playroom's name.</remarks>
public sealed class CampusPlayroomView : UICanvasComponentView<CampusPlayroomViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<string>(userObjects, 0));
}
