using Duskmere;

namespace Nightlore;

/// <summary>What a house says of its door, and what is looked at before its texts are sent. The server has the last word.</summary>
public static class HouseTexts
{
    /// <summary>Straight quotes have no place in these texts, and nobody should have to know that.</summary>
    public static string Tidy(string typed) => typed.Replace('\'', '’').Replace('"', '”').Trim();

    /// <summary>Whether the house takes people at once, or after they have knocked.</summary>
    public static string DoorOf(GuildIncidental house) => house.GuildType == GuildType.Open ? "HouseDoorOpen" : "HouseDoorShut";

    public static bool HoldsRestoreCode(string text, PlayerProfile player) => player.RCode is { Length: > 0 } code && text.Contains(code, StringComparison.OrdinalIgnoreCase);
}
