using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>What is wrong with a JSON file, and where: lines and columns count from 1, as in every editor.</summary>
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

    /// <summary>Null for a file that can be read. Some have comments.</summary>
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
