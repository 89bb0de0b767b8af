using System.Text;

namespace Nightlore;

public sealed partial class NetworkService
{
    /// <summary>A file of this game's content version; nothing when it can't be fetched.</summary>
    public Task<string?> DoContentJsonFetchAsync(string file, IProgress<float>? progress = null) => DoJsonFetchAsync(NetworkPath.Content, file, progress);

    /// <summary>A file that all content versions share.</summary>
    public Task<string?> DoRootContentJsonFetchAsync(string file, IProgress<float>? progress = null) =>
        DoJsonFetchAsync(NetworkPath.RootContent, file, progress);

    public static string GetBytesString(ulong bytes) => bytes switch
    {
        < 10000 => $"{bytes} bytes",
        > 999999 => $"{bytes / 1000000f: 0.00} MB",
        _ => $"{bytes / 1000f: 0.00} KB",
    };

    private async Task<string?> DoJsonFetchAsync(string address, string file, IProgress<float>? progress)
    {
        logger.Log($"Fetching json from:{file}");
        var answer = await web.SendAsync(new(address + file) { Progress = progress });
        NoteWorld(answer);
        if (answer.IsSuccess)
            return Encoding.UTF8.GetString(answer.Body);
        logger.LogError(nameof(DoJsonFetchAsync), $"{nameof(WebClient)} failed: {answer.Error}");
        return null;
    }
}
