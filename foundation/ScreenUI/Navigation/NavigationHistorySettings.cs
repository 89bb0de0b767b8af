using Nightlore.Engine;

namespace Brindle;

public enum HistoryStackOption
{
    Push = 0,

    /// <summary>The route becomes the whole history.</summary>
    Replace = 1,

    /// <summary>Stays above the stack.</summary>
    PinnedToTop = 2,
}

/// <summary>How opening a route changes the history.</summary>
public sealed class NavigationHistorySettings
{
    [Authored] private HistoryStackOption m_HistoryStackOption;
    [Authored] private string[] m_RequiredParents = [];

    public NavigationHistorySettings() { }

    public NavigationHistorySettings(HistoryStackOption option, params string[] requiredParents) =>
        (m_HistoryStackOption, m_RequiredParents) = (option, requiredParents);

    public HistoryStackOption HistoryStackOption => m_HistoryStackOption;

    /// <summary>A pushed route needs one of these below it; missing ones are opened first.</summary>
    public string[] RequiredParents => m_RequiredParents;
}
