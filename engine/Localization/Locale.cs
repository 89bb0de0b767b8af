using System.Globalization;

namespace Nightlore.Engine;

/// <summary>A language of the game. Features attach what they need of it, such as its fonts.</summary>
public sealed class Locale(string code, string name, CultureInfo? culture)
{
    /// <summary>Such as "ja" or "zh-TW".</summary>
    public string Code { get; } = code;

    /// <summary>The language's name in the language itself.</summary>
    public string Name { get; } = name;

    /// <summary>Null for a language that exists only for tests.</summary>
    public CultureInfo? Culture { get; } = culture;
    public List<object> Metadata { get; } = [];

    public override string ToString() => $"{Name} ({Code})";
}
