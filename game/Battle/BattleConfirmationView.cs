using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows who will meet before a single battle, unless the player wants to see it no more today.</summary>
/// <remarks>
/// User objects: what starts the battle, how many line-ups, whose page, the background, and the enemy: either itself and its characters, or its name and level.
/// </remarks>
public sealed class BattleConfirmationView : UICanvasComponentView<BattleConfirmationViewModel>
{
    private const string NobodyInParticular = "monDustbunny";

    [Authored] private PlatoonType type = PlatoonType.Main;
    [Authored] private int maxPlatoons = 4;
    [Authored] private string animationName = "battleidle";
    [Authored] private string teamNameKey = "UI/TeamManagementPlatoonChoice";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public bool CanStartBattle => ViewModel.CanStartBattle;
    public bool IsInitializing => ViewModel.IsInitializing;
    public bool IsInitialized => ViewModel.IsInitialized;
    public bool HasPlatoons => ViewModel.HasPlatoons;

    public static void Show(
        IPopupFactory popupFactory, MonsterInstance enemy, Action? onStartBattle, PlayerSave save, int maxPlatoons, string? background, PlatoonType type,
        List<TowerGuest>? company = null) =>
        FightScreens.Ask(popupFactory, enemy, onStartBattle, save, maxPlatoons, background, type, company);

    public static void Show(
        IPopupFactory popupFactory, string? enemyName, long enemyLevel, Action? onStartBattle, PlayerSave save,
        int maxPlatoons, string? background, PlatoonType type) =>
        FightScreens.Ask(popupFactory, enemyName, enemyLevel, onStartBattle, save, maxPlatoons, background, type);

    [Wired]
    public void StartBattle() => ViewModel.StartBattle(this);

    [Wired]
    public void ShowEnemy() => ViewModel.ShowEnemy();

    [Wired]
    public void ChangeTeam() => ViewModel.ChangeTeam();

    [Wired]
    public void OnShowHideSettingsChange(bool hide) => ViewModel.OnShowHideSettingsChange(hide);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        var onStartBattle = GetUserObjectOrDefault<Action>(userObjects, 0);
        maxPlatoons = GetUserObjectOrDefault<int>(userObjects, 1);
        type = GetUserObjectOrDefault(userObjects, 2, PlatoonType.Main);
        var background = GetUserStringOrDefault(userObjects, 3, allowMissing: true);
        if (TryGetUserObject<MonsterInstance>(userObjects, 4, out var enemy))
        {
            ViewModel.Company = GetUserObjectOrDefault<List<TowerGuest>>(userObjects, 5) ?? [];
            ViewModel.Initiliaze(onStartBattle, maxPlatoons, type, enemy, background, animationName, teamNameKey);
        }
        else
            ViewModel.Initiliaze(onStartBattle, maxPlatoons, type, GetUserStringOrDefault(userObjects, 4, NobodyInParticular)!,
                GetUserObjectOrDefault(userObjects, 5, 1L), background, animationName, teamNameKey);
    }

    /// <summary>The team may have been changed meanwhile.</summary>
    protected override void OnViewReturn()
    {
        ViewModel.LoadPlatoons(maxPlatoons, type);
        ViewModel.UpdateTeamName();
    }
}
