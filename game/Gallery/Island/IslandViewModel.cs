/*
 * Stands in for the school behind the island, so that the campus can be shown without a server.
 * Building names come from three fixed lists, classes are filled once from the character
 * catalogue, and revenue and experience are constants. Actions that would open something only
 * write to the log, and the remaining callbacks do nothing.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class IslandViewModel(CharacterService characters, IPopupFactory popups) : VisualViewModelBase, ICampusSchool
{
    /// <summary>
    /// The position in this list sets both the level and the pupils of a class, so reordering the
    /// names reshuffles the school.
    /// </summary>
    private static readonly string[] classrooms = ["LanternHall", "NightKitchen", "MapRoom", "DustyLibrary", "PotionCellar", "MusicAttic",
        "StarDeck", "ClockShop", "DuelYard", "LectureAtMidnight"];
    private static readonly string[] playrooms = ["PillowFort", "CardTable", "RooftopSwing"];
    private static readonly string[] objects = ["BrassFountain", "OldOak", "BellThatIsLate", "StatueOfNobody"];

    /// <summary>
    /// Seated once at construction; later calls hand out the same class objects.
    /// </summary>
    private readonly Dictionary<string, CampusClassroomData> classes = Seat(characters.AllCharacters());

    /// <summary>
    /// Checks the type of the current popup, so any IslandView counts.
    /// </summary>
    public bool IsCurrentPopup => popups.GetCurrentPopup() is IslandView;
    public IEnumerable<string> BuildingNames => [.. classrooms, .. playrooms, .. objects];

    public bool IsClassroom(string name) => classrooms.Contains(name);
    public bool IsPlayroom(string name) => playrooms.Contains(name);
    public bool IsObject(string name) => objects.Contains(name);
    /// <summary>
    /// Null for a name that is no classroom, which BuildingVisualLevel relies on.
    /// </summary>
    public CampusClassroomData? DataForClassroom(string name) => classes.GetValueOrDefault(name);
    public CampusBuildingData? DataForPlayroom(string name) => IsPlayroom(name) ? new() { Name = name, Level = 30 } : null;
    public CampusBuildingData? DataForObject(string name) => IsObject(name) ? new() { Name = name, Level = 12 } : null;
    /// <summary>
    /// Classrooms show the level they were seated with; every other name gets 12.
    /// </summary>
    public int BuildingVisualLevel(string name) => DataForClassroom(name)?.Level ?? 12;

    /// <summary>Forty of them: three or four of each class, and some who belong to none.</summary>
    public List<string> AllOwnedCharacters() => [.. characters.AllCharacters().Take(40)];
    public List<string> AllCharacters() => characters.AllCharacters();

    public string RevenueForClassroomDisplay(string name) => "1,240";
    public float XpForClassroomDisplay(string name) => 12;
    public string RevenueForPlayroomDisplay(string name) => "36";
    public void OpenBuildView() => Log.Info("The list of buildings would open.");

    public void OpenBuildingView(CampusBuildingData data) => Log.Info($"{data.Name} would open.");
    public void OpenVisualNovel((string Character, int Index) conversation) => Log.Info($"{conversation.Character} would talk.");
    public void DoTimeSimulationUpdate() { }
    public bool DoneFlyingCatTutorial() => true;
    public Task OnCatTapAsync() => Task.CompletedTask;
    public Task<bool> AskForCatAsync() => Task.FromResult(false);
    public void RegisterIncidentalListener(IncidentalListener listener) { }
    public void UnregisterIncidentalListener(IncidentalListener listener) { }
    public void BlockInput() { }
    public void UnblockInput() { }

    /// <summary>
    /// Gives class i the level 10 + 40i and the three characters from position 3i on. MapRoom, at
    /// index 2, gets level 90 and characters 6, 7 and 8; the last class gets level 370. If the
    /// catalogue runs out, the later classes are smaller or empty. Names within a class must
    /// differ, or ToDictionary throws.
    /// </summary>
    private static Dictionary<string, CampusClassroomData> Seat(List<string> all) => classrooms.Select((name, i) => new CampusClassroomData
    {
        Name = name,
        Level = 10 + i * 40,
        AssignedMobs = all.Skip(i * 3).Take(3).ToDictionary(static x => x, static x => $"Char{x}Academy"),
    }).ToDictionary(static x => x.Name!);
}
