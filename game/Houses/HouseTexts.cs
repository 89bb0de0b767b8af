using System.Text.RegularExpressions;
using Duskmere;

namespace Nightlore;

/// <summary>Texts of a house, as they are typed and shown.</summary>
public static partial class HouseTexts
{
    /// <summary>Replaces straight quotes, which the noticeboard refuses, by curved ones. A single one that nothing closes is an apostrophe.</summary>
    public static string Tidy(string typed) =>
        SingleQuoted().Replace(Quoted().Replace(typed, "“$1”"), "‘$1’").Replace('\'', '’').Replace('"', '”').Trim();

    /// <summary>Key of the text about whether newcomers join at once or have to apply.</summary>
    public static string DoorOf(GuildIncidental house) => house.GuildType == GuildType.Open ? "HouseDoorOpen" : "HouseDoorShut";

    [GeneratedRegex("\"([^\"]*)\"")]
    private static partial Regex Quoted();

    [GeneratedRegex(@"(?<!\w)'(\w.*?)'(?!\w)")]
    private static partial Regex SingleQuoted();
}
