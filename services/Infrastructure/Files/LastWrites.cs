using System.Text.Json;
using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>When the content files that this device holds were last written, by the server's clock.</summary>
internal static class LastWrites
{
    public static string PathOn(IFileService files) => files.AbsolutePath(JsonInvalidationService.LastWritesFile);

    /// <returns>Null where the server doesn't answer, or something else does, such as the login page of a hotel's network.</returns>
    public static Dictionary<string, long>? Read(string? answer)
    {
        try
        {
            return answer is null ? null : CommonUtils.Deserialize<Dictionary<string, long>>(answer);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>A table that is missing or can't be read is an empty one: every file is fetched anew.</summary>
    public static async Task<Dictionary<string, long>> ReadAsync(IFileService files, ILogger logger)
    {
        var path = PathOn(files);
        if (!files.Exists(path))
            return [];
        try
        {
            return CommonUtils.Deserialize<Dictionary<string, long>>(await files.ReadAllTextAsync(path)) ?? [];
        }
        catch (Exception e) when (e is JsonException or IOException)
        {
            logger.LogWarning(nameof(LastWrites), $"{path} can't be read, so all content is fetched anew: {e.Message}");
            return [];
        }
    }
}
