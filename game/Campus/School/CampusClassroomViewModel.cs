using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

/// <summary>The screen of one classroom: its teachers and its earnings.</summary>
public sealed partial class CampusClassroomViewModel(INetworkService network, CampusService campus, CampusSeats seats)
    : CampusRoomViewModel(network, campus)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Title), nameof(AboutKey), nameof(ThingsAddress), nameof(Seats), nameof(NextEarnings),
        nameof(NextLevel), nameof(HasNextLevel))]
    private CampusClassroomModel? classroom;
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
    public string NextEarnings =>
        Classroom is null ? "" : Campus.EarningsOfClassroom(Room, Classroom.Data.Level + 1, Classroom.Scalor, CampusViewModel.SecondsPerHour);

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
