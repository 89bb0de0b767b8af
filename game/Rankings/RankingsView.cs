/*
 * Hosts the tabs of the rankings and passes its wired events on to RankingsViewModel. On opening
 * it looks for the tab named in the user object, ignoring case, and selects it or falls back to
 * the first list.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the name of the tab to open first.</remarks>
public sealed class RankingsView : UICanvasComponentView<RankingsViewModel>
{
    public const string Tower = "TowerProgress";
    /// <summary>
    /// Like Tower, this has to match a key of the view model's boards, because ShowAsync returns at
    /// once for an unknown name.
    /// </summary>
    internal const string FirstTab = "TotalPower";

    [Authored] private TabGroupSelection TabsGroupSelection = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public static void Show(IPopupFactory popups, string tab) => popups.ShowPopupOnTopAsync<RankingsView>(tab).Forget();

    public static void ShowTowerProgress(IPopupFactory popups) => Show(popups, Tower);

    [Wired]
    public void DoChangeTab(Tab tab) => ViewModel.ShowAsync(tab.Name).Forget();

    [Wired]
    public void DoShowCharacters() => ViewModel.ShowCharacters();

    [Wired]
    public void DoShowTeams() => ViewModel.ShowTeams();

    [Wired]
    public void DoShowYesterday() => ViewModel.ShowYesterday();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        var wanted = GetUserObjectOrDefault<string>(userObjects, 0);
        // If no tab has the name, or the one found is already on, nothing is selected and the
        // first list is loaded directly.
        if (TabsGroupSelection.Find(x => string.Equals(x.Name, wanted, StringComparison.OrdinalIgnoreCase)) is { isOn: false } tab)
            TabsGroupSelection.Select(tab);
        else
            ViewModel.ShowAsync(FirstTab).Forget();
    }
}
