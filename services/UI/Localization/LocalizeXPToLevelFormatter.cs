using System.Globalization;
using Brindle;
using Brindle.Battle;
using Duskmere;
using SmartFormat.Core.Extensions;

namespace Nightlore;

/// <summary>Experience as the level that it reaches: <c>{xp:xplevel(hero):}</c>.</summary>
public sealed class LocalizeXPToLevelFormatter : IFormatter
{
    public string Name { get; set; } = "xplevel";
    public bool CanAutoDetect { get; set; }

    public bool TryEvaluateFormat(IFormattingInfo info)
    {
        if (!LocalizeFormatterUtility.IsNumericType(info.CurrentValue))
            throw info.FormattingException($"LocalizeXPToLevelFormatter cannot format '{info.CurrentValue?.GetType().Name}' type, only numbers!");
        var xp = Convert.ToInt64(info.CurrentValue, CultureInfo.InvariantCulture);
        info.Write(LevelOf(xp, info.FormatterOptions).ToString(CultureInfo.InvariantCulture));
        return true;
    }

    /// <summary>Equipment, as "equip,R5".</summary>
    public static int GetLevelFromFormat(long xp, string? options)
    {
        if (string.IsNullOrEmpty(options))
            return Tables.CharLevel(xp);
        if (!options.StartsWith("equip", StringComparison.OrdinalIgnoreCase))
            return 1;
        var parts = options.Split(',', StringSplitOptions.RemoveEmptyEntries);
        return parts.Length > 1 && Enum.TryParse<SpiritRarity>(parts[1], out var rarity) && rarity.ToString() == parts[1] ? Tables.SpiritLevel(xp, rarity) : 1;
    }

    private static int LevelOf(long xp, string? options) => options switch
    {
        "char" => Tables.CharLevel(xp),
        "hero" => Tables.HeroLevel(xp),
        "guild" => Tables.GuildLevel(xp),
        _ => GetLevelFromFormat(xp, options),
    };
}
