using Nightlore.Engine;

namespace Nightlore;

/// <summary>Neighbours write on a house's noticeboard in the language of their server. Whoever reads it has their lines in the own one; what players wrote stays as it is.</summary>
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
