using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

/// <summary>Lists all buildings on the campus, with the teachers of the classrooms.</summary>
public sealed partial class CampusBuildingUpgradeViewModel(IPopupFactory popups, CampusService campus, CampusSeats seats) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ClassroomsEmpty), nameof(SeatKey), nameof(CanSeat))]
    private List<CampusClassroomModel> classrooms = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(PlayroomsEmpty))] private List<CampusPlayroomModel> playrooms = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ObjectsEmpty))] private List<CampusObjectModel> objects = [];

    /// <summary>What the last press on the seats' button added to the earnings of all classrooms.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSeatsGain))] private string seatsGain = "";

    public bool HasSeatsGain => SeatsGain.Length > 0;
    public bool ClassroomsEmpty => Classrooms.Count == 0;
    public bool PlayroomsEmpty => Playrooms.Count == 0;
    public bool ObjectsEmpty => Objects.Count == 0;
    public bool CanAssignMultipleCharactersToClassrooms => campus.CanAssignMultipleCharactersToClassrooms;

    public bool CanSeat => !seats.AreBest();
    public string SeatKey => seats.ButtonKey;

    public void Initialize()
    {
        Classrooms = seats.AllClassrooms();
        Playrooms = [.. campus.AllPlayroomData.Where(static x => x.Level != 0)
            .Select(x => new CampusPlayroomModel(campus.GetPlayroom(x.Name!), x, campus.EarningsOfPlayroom(x.Name!, x.Level, CampusViewModel.SecondsPerHour)))];
        Objects = [.. campus.AllObjectData.Where(static x => x.Level != 0).Select(x => new CampusObjectModel(campus.GetObject(x.Name!), x))];
    }

    public override void OnReturned()
    {
        base.OnReturned();
        Initialize();
    }

    [RelayCommand]
    public void Open(string building) => CampusDoors.Open(building, campus, popups);

    [RelayCommand]
    public void CharacterChange((CampusClassroomModel Classroom, int Seat) place) => seats.Choose(Classrooms, place.Classroom, place.Seat, x => Classrooms = x);

    public async Task OptimizeCharacterAssignments()
    {
        if (await seats.SeatBestAsync(x => Classrooms = x) is { } gain)
            SeatsGain = gain;
    }

    partial void OnClassroomsChanged(List<CampusClassroomModel> value) => SeatsGain = "";
}
