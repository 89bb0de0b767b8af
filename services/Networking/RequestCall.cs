using Duskmere;

namespace Nightlore;

/// <summary>How a request is sent. All tries of one call share it, and with it the id by which the server knows a repetition.</summary>
public sealed class RequestCall
{
    public ResponseHandling Handling { get; set; } = NetworkService.BLOCK_AND_SHOW_ERROR;
    public NetworkPathType PathType { get; init; }
    public NetworkServiceSettings Settings { get; init; } = NetworkServiceSettings.defaultSettings;
    public IProgress<float>? Progress { get; init; }
    public CompletedRequestCallback? Completed { get; init; }
    public CancellationToken Cancel { get; init; }
    public IReadOnlyDictionary<string, string>? Headers { get; init; }
    public string Method { get; init; } = "POST";

    /// <summary>How often a lost answer is asked for again.</summary>
    public int Repetitions { get; init; } = 2;
    public string Id { get; init; } = CallHeader.CreateId();

    /// <summary>True when the server may have done what it was asked, but no answer has arrived yet.</summary>
    public bool IsUnanswered { get; set; }

    public Dictionary<string, string> AllHeaders()
    {
        var all = Headers is null ? [] : new Dictionary<string, string>(Headers);
        if (Method == "POST")
            all[CallHeader.Name] = Id;
        return all;
    }
}
