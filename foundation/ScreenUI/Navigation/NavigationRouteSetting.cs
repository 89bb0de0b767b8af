using Nightlore.Engine;

namespace Brindle;

public interface INavigationRouteSetting
{
    string Name { get; }
    string PopupAddress { get; }
}

public interface INavigationRouteSettingHistoryProvider
{
    NavigationHistorySettings HistorySettings { get; }
}

/// <summary>A route by its name, the popup that it opens, and what that does to the history.</summary>
public sealed class NavigationRouteSetting : INavigationRouteSetting, INavigationRouteSettingHistoryProvider
{
    [Authored] private string m_Name = "";
    [Authored] private string m_PopupAddress = "";
    [Authored] private NavigationHistorySettings m_HistorySettings = new();

    public string Name { get => m_Name; set => m_Name = value; }
    public string PopupAddress { get => m_PopupAddress; set => m_PopupAddress = value; }
    public NavigationHistorySettings HistorySettings { get => m_HistorySettings; set => m_HistorySettings = value; }

    public override string ToString() => $"{Name}, {PopupAddress}";
}

/// <summary>The route with which the game starts and to which it returns. There is nothing below it in the history.</summary>
public sealed class StartRoute : INavigationRouteSetting, INavigationRouteSettingHistoryProvider
{
    [Authored] private string m_PopupAddress = "";

    public string Name => PopupNavigationRouteUtility.Start;
    public string PopupAddress { get => m_PopupAddress; set => m_PopupAddress = value; }
    public NavigationHistorySettings HistorySettings => new(HistoryStackOption.Replace);
}

public static class PopupNavigationRouteUtility
{
    public const string Start = "/";

    /// <summary>Adds the names in a path to a list. For a path that begins with a slash, the start route comes first.</summary>
    public static void SplitIntoPathParts(string path, List<string> parts)
    {
        if (path.StartsWith(Start, StringComparison.Ordinal))
            parts.Add(Start);
        parts.AddRange(path.Split('/', StringSplitOptions.RemoveEmptyEntries));
    }
}
