using System.Text.Json;

namespace Nightlore.Server;

/// <summary>Limits the size of every request, so that handlers needn't check for endless texts and lists, or for null in lists.</summary>
internal static class RequestShape
{
    private const int LongestText = 4096;
    private const int MostValues = 10_000;

    /// <param name="hasSlots">Its lists may contain null.</param>
    /// <exception cref="InvalidDataException">Says what is wrong.</exception>
    public static void Check(ReadOnlySpan<byte> json, bool hasSlots)
    {
        var reader = new Utf8JsonReader(json);
        var values = 0;
        // One bit for each level that is open: the reader allows 64.
        var lists = 0UL;
        while (reader.Read())
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.StartArray: lists = lists << 1 | 1; break;
                case JsonTokenType.StartObject: lists <<= 1; break;
                case JsonTokenType.EndArray or JsonTokenType.EndObject: lists >>= 1; break;
                case JsonTokenType.Null when (lists & 1) == 1 && !hasSlots: throw new InvalidDataException("A list has gaps.");
                case JsonTokenType.String or JsonTokenType.PropertyName when reader.ValueSpan.Length > LongestText && LengthOf(reader) > LongestText:
                    throw new InvalidDataException($"A text has more than {LongestText} letters.");
            }
            if (++values > MostValues)
                throw new InvalidDataException($"There are more than {MostValues} values in it.");
        }
    }

    /// <summary>In characters. A character has up to three bytes, and an escaped one six.</summary>
    private static int LengthOf(in Utf8JsonReader reader) => reader.GetString()!.Length;
}
