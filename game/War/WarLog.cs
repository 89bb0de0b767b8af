using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What happened at a castle: a text of "UI" with the names that it leaves open, each in the colour of its house.</summary>
/// <param name="FirstColor">Of the theme.</param>
public sealed record WarLogLine(string Key, string First = "", string Second = "", string Third = "", string FirstColor = "", string SecondColor = "", bool IsOurs = false)
{
    /// <summary>The server writes ids; whoever isn't known is called by the id.</summary>
    public static WarLogLine Of(List<string> line, WarViewModel war)
    {
        WarUserDetails? User(int at) => war.ClientCosmetics?.Users?.GetValueOrDefault(line[at]);
        string Name(int at) => User(at)?.Name ?? line[at];
        // Many neighbours share a name, and a line must tell who of two has won.
        string NameBeside(int at, int other) => Name(at) == Name(other) && war.GetGuildName(User(at)?.Gid, includeServer: false) is { } house ? $"{Name(at)} ({house})" : Name(at);
        bool IsOwn(int at) => war.WarGid.Length > 0 && User(at)?.Gid == war.WarGid;
        string ColorOf(string? gid) => $"of{war.GetGuildDetails(gid)?.Icon ?? Constants.GUILD_DEFAULT_ICON}";
        string Color(int at) => ColorOf(User(at)?.Gid);
        return line switch
        {
            ["WarConqueredByFormat", var castle, var gid] => new(line[0], castle, war.GetGuildName(gid, includeServer: true) ?? gid, SecondColor: ColorOf(gid), IsOurs: gid == war.WarGid),
            [var key, _, _, var kills] => new(key, NameBeside(1, 2), NameBeside(2, 1), kills, Color(1), Color(2), IsOwn(1)),
            [var key, _] => new(key, Name(1), FirstColor: Color(1), IsOurs: IsOwn(1)),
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
        var theme = Host.Part<Theme>();
        string Color(string name) => (name.Length > 0 ? theme.ColorOf(name) : Nightlore.Engine.Color.White).ToString();
        if (line.Key == "WarConqueredByFormat")
        {
            var (table, entry) = WarConstants.SplitTableAndEntryFromKey(line.First);
            text.SetLocalizedArg("0", table!, entry, dontRefresh: true);
            text.SetArg("1", line.Second, dontRefresh: true);
            text.SetArg("2", Color(line.SecondColor), dontRefresh: true);
            text.SetTable("UI");
            text.SetEntry(line.Key);
            text.RefreshString();
        }
        else
        {
            text.SetTextWithArgs($"UI/{line.Key}", forced: true, line.First, line.Second, line.Third, Color(line.FirstColor), Color(line.SecondColor));
        }
    }
}
