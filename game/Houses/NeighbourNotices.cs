using Nightlore.Engine;

namespace Nightlore;

/// <summary>Translates notices that neighbours wrote in the server's language into the player's. Players' own texts stay as they are.</summary>
public static class NeighbourNotices
{
    private const string Table = "HouseNotices";

    public static string Read(string? notice)
    {
        if (notice is not { Length: > 0 })
            return "";
        var texts = Host.Current.Part<StringTables>();
        foreach (var locale in texts.Locales)
        {
            foreach (var (key, line) in texts.EntriesOf(Table, locale))
            {
                if (line == notice)
                    return texts.Find(Table, key) ?? notice;
            }
        }
        return notice;
    }
}
