using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A line of a castle's log: a text of "UI" with the names that fill it, and their colours.</summary>
public sealed record WarLogLine(
    string Key, string First = "", string Second = "", string Third = "", string FirstColor = "", string SecondColor = "", bool IsOurs = false)
{
    /// <summary>Colours for the text's markup. Players of the own house have its colour, others that of their side.</summary>
    private const string AttackerColor = "#E93F3F";
    private const string DefenderColor = "#00EDF6";
    private const string PlayerColor = "#8BFFD5";

    /// <summary>Makes a line from the server's ids. Unknown players are shown by their id.</summary>
    public static WarLogLine Of(List<string> line, WarViewModel war)
    {
        WarUserDetails? User(int at) => war.ClientCosmetics?.Users?.GetValueOrDefault(line[at]);
        string Name(int at) => User(at)?.Name ?? line[at];
        // Neighbours may have the same name: then the line adds their houses, so that the winner is clear.
        string NameBeside(int at, int other) =>
            Name(at) == Name(other) && war.GetGuildName(User(at)?.Gid, includeServer: false) is { } house ? $"{Name(at)} ({house})" : Name(at);
        bool IsOwn(int at) => war.WarGid.Length > 0 && User(at)?.Gid == war.WarGid;
        string Color(int at, string side) => IsOwn(at) ? PlayerColor : side;
        return line switch
        {
            ["WarConqueredByFormat", var castle, var gid] => new(line[0], castle, war.GetGuildName(gid, includeServer: true) ?? gid,
                SecondColor: gid == war.WarGid ? PlayerColor : AttackerColor, IsOurs: gid == war.WarGid),
            ["WarDefendedAgainstFormat", _, _, var kills] =>
                new(line[0], NameBeside(1, 2), NameBeside(2, 1), kills, Color(1, DefenderColor), Color(2, AttackerColor), IsOwn(1)),
            [var key, _, _, var kills] => new(key, NameBeside(1, 2), NameBeside(2, 1), kills, Color(1, AttackerColor), Color(2, DefenderColor), IsOwn(1)),
            ["WarDefendedAgainstEmptyFormat", _] => new(line[0], Name(1), FirstColor: Color(1, DefenderColor), IsOurs: IsOwn(1)),
            [var key, _] => new(key, Name(1), FirstColor: Color(1, AttackerColor), IsOurs: IsOwn(1)),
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
            text.SetArg("2", line.SecondColor, dontRefresh: true);
            text.SetTable("UI");
            text.SetEntry(line.Key);
            text.RefreshString();
        }
        else
        {
            text.SetTextWithArgs($"UI/{line.Key}", forced: true, line.First, line.Second, line.Third, line.FirstColor, line.SecondColor);
        }
    }
}
