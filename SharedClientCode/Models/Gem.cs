/*
 * Describes a gem and converts between its name and its family and level. GenerateName joins the
 * two and ParseGemFamilyLevel splits them again, so a family name must not end in a digit.
 */
using System.Globalization;

namespace Brindle.Battle;

/// <summary>A gem is named by its family and its level: "Ruby3".</summary>
public sealed class Gem : Model
{
    public GemType Type { get; set; }
    public string FamilyName { get; set; } = null!;
    public int Level { get; set; }

    public string Icon => FamilyName;

    public string FullSizeImage => "FS" + FamilyName;

    public static string GenerateName(string familyName, int level) =>
        familyName + level.ToString(CultureInfo.InvariantCulture);

    public static string GenerateName(Gem gem, int level) => GenerateName(gem.FamilyName, level);

    public static Gem GenerateGem(string familyName, int level, GemType type) =>
        new() { Name = GenerateName(familyName, level), Type = type, FamilyName = familyName, Level = level };

    public static int GetGemLevel(string gemName) => ParseGemFamilyLevel(gemName).Level;

    public static (string Family, int Level) ParseGemFamilyLevel(string gemName)
    {
        // Walks back over the trailing digits: "Ruby12" gives "Ruby" and 12. A name of digits only
        // is refused here, and one without a level fails in int.Parse.
        var digits = gemName.Length;
        while (digits > 0 && char.IsDigit(gemName[digits - 1])) digits--;
        if (digits == 0) throw new ArgumentException($"Gem name {gemName} is not valid");

        return (gemName[..digits], int.Parse(gemName.AsSpan(digits), CultureInfo.InvariantCulture));
    }

    /// <summary>
    /// Order counts, and null equals only null, not an empty list.
    /// </summary>
    public static bool CollectionContentsAreaEqual(List<string>? gems, List<string>? others) =>
        gems == null || others == null ? gems == others : gems.SequenceEqual(others);
}
