using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>Describes what is wrong with a JSON file, and where. Lines and columns count from 1, as in every editor.</summary>
public static class JsonFault
{
    public static string Describe(string file, JsonException fault)
    {
        var message = fault.Message;
        foreach (var technical in (string[])[" Path: ", " LineNumber: "])
        {
            if (message.IndexOf(technical, StringComparison.Ordinal) is >= 0 and var end)
                message = message[..end];
        }
        return $"{file}({fault.LineNumber + 1},{fault.BytePositionInLine + 1}): {message}";
    }

    /// <summary>Returns the first mistake in a file, or null if it can be read. Comments and trailing commas are allowed.</summary>
    public static string? Find(string file)
    {
        try
        {
            using var document = JsonDocument.Parse(File.ReadAllText(file), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
            return null;
        }
        catch (JsonException e)
        {
            return Describe(file, e);
        }
    }
}
