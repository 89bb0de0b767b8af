using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>What the island needs from the school's screen, and what it reports to it.</summary>
public interface ICampusSchool : IAssetScope
{
    /// <summary>Whether no other screen covers the campus.</summary>
    bool IsCurrentPopup { get; }

    /// <summary>All buildings in the order of the catalogue: classrooms, playrooms, objects.</summary>
    IEnumerable<string> BuildingNames { get; }
    bool IsClassroom(string name);
    bool IsPlayroom(string name);
    bool IsObject(string name);

    /// <summary>The classroom's data, or null while it isn't built. The two methods below do the same.</summary>
    CampusClassroomData? DataForClassroom(string name);
    CampusBuildingData? DataForPlayroom(string name);
    CampusBuildingData? DataForObject(string name);
    int BuildingVisualLevel(string name);

    List<string> AllOwnedCharacters();
    List<string> AllCharacters();

    string RevenueForClassroomDisplay(string name);
    float XpForClassroomDisplay(string name);
    string RevenueForPlayroomDisplay(string name);

    void OpenBuildingView(CampusBuildingData data);
    void OpenBuildView();
    void OpenVisualNovel((string Character, int Index) conversation);

    /// <summary>Adds what was earned up to now, whenever a coin lands.</summary>
    void DoTimeSimulationUpdate();

    bool DoneFlyingCatTutorial();
    Task OnCatTapAsync();

    /// <summary>Asks the server whether a cat has come. Errors are not shown to the player.</summary>
    /// <returns>False if the server didn't answer.</returns>
    Task<bool> AskForCatAsync();

    void RegisterIncidentalListener(IncidentalListener listener);
    void UnregisterIncidentalListener(IncidentalListener listener);
    void BlockInput();
    void UnblockInput();
}
