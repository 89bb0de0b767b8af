using Brindle;
using Duskmere;

namespace Nightlore;

public sealed class AdvancedSettingsViewModel(TeamService teams) : VisualViewModelBase
{
    public bool ArenaKeepsItsTeam => teams.KeepsItsTeam(PlatoonType.Arena);
    public bool WarKeepsItsTeam => teams.KeepsItsTeam(PlatoonType.War);

    private (bool Arena, bool War) Kept => (ArenaKeepsItsTeam, WarKeepsItsTeam);

    /// <summary>On a device on which the player is new, only the teams tell which modes keep theirs.</summary>
    /// <returns>Whether the switches stand otherwise than before.</returns>
    public async Task<bool> LoadAsync()
    {
        var known = Kept;
        await teams.InitializePlatoonsAsync();
        return Kept != known;
    }

    /// <summary>When a mode begins to keep its own team, it starts with the current one.</summary>
    /// <returns>False if the server doesn't tell or take the teams, or tells only now that the player has seen wrong switches: then all is as before.</returns>
    public async Task<bool> SaveAsync(bool arena, bool war)
    {
        if (await LoadAsync() || !teams.IsInitialized)
            return false;
        var (arenaBefore, warBefore) = Kept;
        await teams.LetKeepTeamsAsync(arena, war);
        var pages = teams.ClonePlatoonTypeToPage();
        pages[PlatoonType.Arena] = pages.PageOf(arena ? PlatoonType.Arena : PlatoonType.Main);
        pages[PlatoonType.War] = pages.PageOf(war ? PlatoonType.War : PlatoonType.Main);
        var isSaved = await teams.SetPlatoonsAsync(teams.ClonePage(), pages);
        // Also where the server's teams have turned a switch on again meanwhile.
        await (isSaved ? teams.LetKeepTeamsAsync(arena, war) : teams.LetKeepTeamsAsync(arenaBefore, warBefore));
        return isSaved;
    }
}
