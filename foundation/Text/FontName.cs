/*
 * Turns a line such as "Sans - Bold" into a value that can be compared and used as a dictionary
 * key, and back again. The JSON converter uses the same FromLine and ToString, so names from
 * settings and from the list of installed fonts compare equal. FromLine never rejects a line;
 * callers test its result with IsValid.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Brindle;

/// <summary>An installed font by family and style, written "Family - Style". Both must match exactly.</summary>
[JsonConverter(typeof(Converter))]
public readonly record struct FontName(string? Name, string? Style)
{
    public static readonly FontName Empty = new("", "");

    /// <summary>Returns an empty name for a line without "-".</summary>
    public static FontName FromLine(string line)
    {
        // The first "-" splits the line, and Trim drops the blanks around both halves.
        var cut = line.IndexOf('-');
        return cut < 0 ? default : new(line[..cut].Trim(), line[(cut + 1)..].Trim());
    }

    public static bool IsValid(FontName font) => !string.IsNullOrEmpty(font.Name) && !string.IsNullOrEmpty(font.Style);

    public static bool IsNullOrEmpty(FontName font) => string.IsNullOrEmpty(font.Name);

    public override string ToString() => $"{Name ?? "<Name>"} - {Style ?? "<Style>"}";

    private sealed class Converter : JsonConverter<FontName>
    {
        public override FontName Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => FromLine(reader.GetString() ?? "");

        public override void Write(Utf8JsonWriter writer, FontName value, JsonSerializerOptions options) => writer.WriteStringValue(value.ToString());
    }
}
