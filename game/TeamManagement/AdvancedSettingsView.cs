using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class AdvancedSettingsViewModel(PlayerSave save, TeamService teams) : VisualViewModelBase
{
    private readonly GameSettings settings = save.Data?.GameSettings ?? new();

    private AdvancedSettings Own => settings.AdvancedSettings ??= new();

    public bool ArenaKeepsItsTeam => Own.ArenaPlatoonOverride;
    public bool WarKeepsItsTeam => Own.WarPlatoonOverride;

    /// <summary>When a mode begins to keep its own team, it starts with the current one.</summary>
    public async Task<bool> SaveAsync(bool arena, bool war)
    {
        (Own.ArenaPlatoonOverride, Own.WarPlatoonOverride) = (arena, war);
        await save.WriteIfRoomAsync();
        await teams.InitializePlatoonsAsync();
        var pages = teams.ClonePlatoonTypeToPage();
        foreach (var type in new[] { PlatoonType.Arena, PlatoonType.War })
            pages[type] = pages.PageOf(type);
        return await teams.SetPlatoonsAsync(teams.ClonePage(), pages);
    }
}

/// <summary>Whether arena and war keep their team while the main one changes.</summary>
public sealed class AdvancedSettingsView : UICanvasComponentView<AdvancedSettingsViewModel>
{
    [Authored] private SwitchToggle arenaToggle = null!;
    [Authored] private SwitchToggle warToggle = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task DoSave()
    {
        if (await ViewModel.SaveAsync(arenaToggle.IsOn, warToggle.IsOn))
            await popups.CloseThisPopupAsync(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        arenaToggle.SetToggleStart(ViewModel.ArenaKeepsItsTeam);
        warToggle.SetToggleStart(ViewModel.WarKeepsItsTeam);
    }
}
