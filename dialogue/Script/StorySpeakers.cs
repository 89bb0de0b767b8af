using Duskmere;

namespace Nightlore;

/// <summary>Who may speak in a story by a short name: the cast.</summary>
public static class StorySpeakers
{
    public static IEnumerable<string> Names => Constants.MobShortNameToTeam.Keys;

    public static bool IsKnown(string name) => Constants.MobShortNameToTeam.ContainsKey(name);

    /// <summary>The entry with the name that is shown.</summary>
    public static string NameTagOf(string name) => $"Char{name}Name";
}
