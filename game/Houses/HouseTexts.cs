using Duskmere;

namespace Nightlore;

/// <summary>Texts of a house, as they are typed and shown.</summary>
public static class HouseTexts
{
    /// <summary>Replaces straight quotes, which the noticeboard refuses, by curved ones.</summary>
    public static string Tidy(string typed) => typed.Replace('\'', '’').Replace('"', '”').Trim();

    /// <summary>Key of the text about whether newcomers join at once or have to apply.</summary>
    public static string DoorOf(GuildIncidental house) => house.GuildType == GuildType.Open ? "HouseDoorOpen" : "HouseDoorShut";
}
