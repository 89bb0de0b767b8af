using System.Text.RegularExpressions;
using Duskmere;
using Microsoft.AspNetCore.Http;

namespace Nightlore.Server;

/// <summary>
/// Serves the content files: those that all versions share, and those of the present version, but not the folder "Server".
/// </summary>
internal sealed partial class FileEndpoint(WorldContent content)
{
    private const string LastWrites = "LastWrites.json";

    public async Task AnswerAsync(HttpContext http, string path)
    {
        if (path == $"{WorldContent.Version}/{LastWrites}")
        {
            await http.Response.WriteAsync(CommonUtils.Serialize(ReadWriteTimes()));
            return;
        }
        if (!PublicFile().IsMatch(path) || content.FindText(path) is not { } text)
        {
            http.Response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }
        http.Response.ContentType = "application/json";
        await http.Response.WriteAsync(path == $"{WorldContent.Version}/{WorldContent.ClientConfigFile}"
            ? CommonUtils.Serialize(WarCalendar.ListWars(content, CommonUtils.UnixTimeSeconds()))
            : text);
    }

    /// <summary>After some years, games need a new list of wars.</summary>
    private Dictionary<string, long> ReadWriteTimes()
    {
        var times = content.ReadWriteTimes();
        times[WorldContent.ClientConfigFile] += WarCalendar.CountLists(content, CommonUtils.UnixTimeSeconds());
        return times;
    }

    [GeneratedRegex($"^({WorldContent.Version}/)?[A-Za-z0-9]+\\.json\\z")]
    private static partial Regex PublicFile();
}
