using Duskmere;

namespace Nightlore;

/// <summary>What is looked at before a house's texts are sent. The server has the last word.</summary>
public static class HouseTexts
{
    /// <summary>Straight quotes have no place in these texts, and nobody should have to know that.</summary>
    public static string Tidy(string typed) => typed.Replace('\'', '’').Replace('"', '”').Trim();

    public static bool HoldsRestoreCode(string text, PlayerProfile player) => player.RCode is { Length: > 0 } code && text.Contains(code, StringComparison.OrdinalIgnoreCase);
}
