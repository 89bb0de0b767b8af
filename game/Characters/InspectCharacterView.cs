using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Introduces a character, met or not. There is one such popup at a time.</summary>
/// <remarks>User objects: the character, a record of one or its name; and a player's rank.</remarks>
public sealed class InspectCharacterView : InspectView<InspectCharacterViewModel>
{
    public static void Show(Monster character, IPopupFactory popupFactory, int rank = 0) =>
        InfoPopups.Introduce(InfoPopups.CharacterRoute, character.Name, popupFactory, character, rank);

    public static void Show(string name, IPopupFactory popupFactory, int rank = 0) =>
        InfoPopups.Introduce(InfoPopups.CharacterRoute, name, popupFactory, name, rank);

    public static void Show(MonsterInstanceDetails character, IPopupFactory popupFactory) =>
        InfoPopups.Introduce(InfoPopups.CharacterRoute, character.Name, popupFactory, character);

    /// <summary>As strong as the character can ever become.</summary>
    public static void ShowMaxed(Monster character, IPopupFactory popupFactory, int rank = 0) =>
        InfoPopups.Introduce(InfoPopups.CharacterRoute, character.Name, popupFactory, MonsterInstance.GetMaxedMonsterInstance(character), rank);

    [Wired]
    public void DoShowSkillsPopup() => ViewModel.ShowSkills();

    [Wired]
    public void DoShowStatsPopup() => ViewModel.ShowStats();

    [Wired]
    public void DoShowRankingsPopup() => ViewModel.OpenRankings();

    public override void GoToFullScreen()
    {
        if (ViewModel.Details is { } shown)
            ImageFulllScreenView.Show(Popups, shown);
    }

    [Wired]
    public void ShowProfile()
    {
        if (ViewModel.Details?.CharacterName is { } name)
            CharacterProfileView.Show(Popups, name);
    }

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(userObjects?.ElementAtOrDefault(0), userObjects?.ElementAtOrDefault(1) as int? ?? 0);
}
