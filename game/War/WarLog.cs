using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What happened at a castle: a text of "UI" with the names that it leaves open.</summary>
public sealed record WarLogLine(string Key, string First = "", string Second = "", string Third = "", bool IsOurs = false)
{
    /// <summary>The server writes ids; whoever isn't known is called by the id.</summary>
    public static WarLogLine Of(List<string> line, WarViewModel war)
    {
        string Name(int at) => war.ClientCosmetics?.Users?.GetValueOrDefault(line[at])?.Name ?? line[at];
        bool IsOwn(int at) => war.WarGid.Length > 0 && war.ClientCosmetics?.Users?.GetValueOrDefault(line[at])?.Gid == war.WarGid;
        return line switch
        {
            ["WarConqueredByFormat", var castle, var gid] => new(line[0], castle, war.GetGuildName(gid, includeServer: true) ?? gid, IsOurs: gid == war.WarGid),
            [var key, _, _, var kills] => new(key, Name(1), Name(2), kills, IsOwn(1)),
            [var key, _] => new(key, Name(1), IsOurs: IsOwn(1)),
            [var key, ..] => new(key),
            _ => new(""),
        };
    }
}

[DefaultListElement(typeof(WarLogElement))]
public sealed class WarCastleDetailsLogsContentProvider : ListModelContentProvider<WarLogLine>;

public sealed class WarLogElement : ListElementT<WarLogLine>
{
    [Authored] private LocalizeTextEvent text = null!;

    protected override void HandleAfterItemChanged(WarLogLine? old, WarLogLine? value)
    {
        if (value is not { Key.Length: > 0 } line)
            return;
        if (line.Key == "WarConqueredByFormat")
        {
            var (table, entry) = WarConstants.SplitTableAndEntryFromKey(line.First);
            text.SetLocalizedArg("0", table!, entry, dontRefresh: true);
            text.SetArg("1", line.Second, dontRefresh: true);
            text.SetTable("UI");
            text.SetEntry(line.Key);
            text.RefreshString();
        }
        else
        {
            text.SetTextWithArgs($"UI/{line.Key}", forced: true, line.First, line.Second, line.Third);
        }
    }
}
