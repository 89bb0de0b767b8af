using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A screen template's settings for the navigation bar and for the screens below.</summary>
public sealed class NavigationBarAttachmentSettings : Component
{
    [Authored] private BooleanStack m_HideNavBar;
    [Authored] private BooleanStack m_OverlayAboveNavBar;
    [Authored] private SafeAreaView? m_OverrideSafeAreaWithNavHeight;
    [Authored] private List<SafeAreaView> m_OverrideSafeAreaWithNavHeightOthers = [];
    [Authored] private BooleanStack m_DisableViewsBelow;
    [Authored] private BooleanStack m_ForceDisplayBaseButtons;

    /// <summary>A screen may change it while it is open, with <see cref="IPopupFactory.SetNavBarActive"/> for the bar as it is now.</summary>
    public BooleanStack HideNavBar { get => m_HideNavBar; set => m_HideNavBar = value; }

    /// <summary>On draws the screen above the bar, which then needs no room in it.</summary>
    public BooleanStack OverlayAboveNavBar => m_OverlayAboveNavBar;

    /// <summary>Keeps clear of the bar.</summary>
    public SafeAreaView? OverrideSafeAreaWithNavHeight => m_OverrideSafeAreaWithNavHeight;
    public List<SafeAreaView> OverrideSafeAreaWithNavHeightOthers => m_OverrideSafeAreaWithNavHeightOthers;
    public bool HasOverrideSafeArea => m_OverrideSafeAreaWithNavHeight != null || m_OverrideSafeAreaWithNavHeightOthers.Count > 0;
    public BooleanStack HideViewsBelow => m_DisableViewsBelow;

    /// <summary>On offers the destinations in place of the back button, however deep the history.</summary>
    public BooleanStack ForceDisplayBaseButtons => m_ForceDisplayBaseButtons;
}
