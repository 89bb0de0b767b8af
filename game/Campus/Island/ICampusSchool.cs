using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>What the island asks of the school that it shows, and tells it.</summary>
public interface ICampusSchool : IAssetScope
{
    /// <summary>The campus lies on top: it is heard, and may be touched.</summary>
    bool IsCurrentPopup { get; }

    /// <summary>In the order of the catalogue: classrooms, playrooms, objects.</summary>
    IEnumerable<string> BuildingNames { get; }
    bool IsClassroom(string name);
    bool IsPlayroom(string name);
    bool IsObject(string name);

    /// <summary>None when it isn't built; so with the two below.</summary>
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

    /// <summary>A coin has landed: whatever was earned meanwhile counts now.</summary>
    void DoTimeSimulationUpdate();

    bool DoneFlyingCatTutorial();
    Task OnCatTapAsync();

    /// <summary>Asks whether a cat has come, without a word to the player.</summary>
    /// <returns>False when the server gave no answer.</returns>
    Task<bool> AskForCatAsync();

    void RegisterIncidentalListener(IncidentalListener listener);
    void UnregisterIncidentalListener(IncidentalListener listener);
    void BlockInput();
    void UnblockInput();
}
