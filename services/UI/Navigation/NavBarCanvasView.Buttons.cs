/*
 * Forwards template actions to the view model or the back button, and changes the visibility of
 * single buttons through two helpers that ignore missing items. These changes are animated and
 * aren't remembered: the next FollowStack sets the back button and the middle ones again from the
 * stack depth, but leaves the visibility of the chat button alone.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What templates wire to the bar's buttons and to others, and how its buttons are shown.</summary>
public sealed partial class NavBarCanvasView
{
    [Wired]
    public void DoHomeView() => ViewModel.OpenHomeView();

    [Wired]
    public void DoCharacterView() => ViewModel.OpenCharacterView();

    [Wired]
    public void DoCampusView() => ViewModel.OpenCampusView();

    [Wired]
    public void DoBackButton() => ViewModel.GoBack();

    /// <summary>Does what the back button does.</summary>
    [Wired]
    public void DoBackButtonAction() => m_BackButton.Live()?.OnSelect();

    [Wired]
    public void ShowBackButton() => Show(m_BackButton, true);

    [Wired]
    public void HideBackButton() => Show(m_BackButton, false);

    [Wired]
    public void ToggleBackButton() => Toggle(m_BackButton);

    [Wired]
    public void ShowChatButton() => Show(m_ChatButton, true);

    [Wired]
    public void HideChatButton() => Show(m_ChatButton, false);

    [Wired]
    public void ToggleChatButton() => Toggle(m_ChatButton);

    [Wired]
    public void ShowMiddle() => middle.ForEach(static x => Show(x, true));

    [Wired]
    public void HideMiddle() => middle.ForEach(static x => Show(x, false));

    [Wired]
    public void ToggleMiddle() => middle.ForEach(Toggle);

    private static void Show(NavBarCanvasItem? item, bool show) => item.Live()?.Show(show, instant: false);

    /// <summary>
    /// A shown item gets false and a hidden one true. For null the pattern is false too, and Show
    /// then does nothing.
    /// </summary>
    private static void Toggle(NavBarCanvasItem? item) => Show(item, item is { Shown: false });
}
