using Duskmere;

namespace Nightlore;

public delegate void RequestCallback<in RES>(RES response) where RES : GameResponse;

/// <summary>Called when an exchange has ended: with whether the answer is good, and the exchange itself unless there was none.</summary>
public delegate void CompletedRequestCallback(bool succeeded, WebAnswer? exchange);

/// <summary>Awaited before a repetition, with the answer so far and the number of the retry.</summary>
public delegate Task RetryCallback(GameRequest request, object? response, int retry);

/// <summary>One call to the server, to be adjusted and then sent.</summary>
public interface IRequestBuilder
{
    void Fetch<RES>(RequestCallback<RES> callback) where RES : GameResponse, new();

    /// <summary>
    /// Failures of the server come in the answer; there may be no answer at all, as when a lost session can't be renewed.
    /// </summary>
    Task<RES?> FetchAsync<RES>() where RES : GameResponse, new();
    IRequestBuilder OnCompletedRequest(CompletedRequestCallback callback);
    IRequestBuilder OnReportProgress(IProgress<float> progress);
    IRequestBuilder ResponseHandling(ResponseHandling handling);
    IRequestBuilder Settings(NetworkServiceSettings settings);

    /// <summary>Takes the place of earlier settings.</summary>
    IRequestBuilder IgnoreCache(bool ignoreCache);

    /// <param name="retries">Tries after the first one. Only the last one shows errors.</param>
    IRequestBuilder RetryWithExponentialBackoff(int retries);

    /// <param name="repetitions">How often a lost answer is asked for again, in place of twice. The server's own failures come at once.</param>
    IRequestBuilder RepeatLost(int repetitions);
    IRequestBuilder NetworkPathType(NetworkPathType pathType);
    IRequestBuilder WithRequestHeaders(Dictionary<string, string> headers);
    IRequestBuilder WithHttpMethod(string method);

    /// <summary>
    /// For who may have to fetch again what must happen once: the server takes all fetches with the same id of
    /// <see cref="CallHeader.CreateId"/> for one call. Without it each fetch is a call of its own.
    /// </summary>
    IRequestBuilder WithCallId(string id);

    /// <summary>Not awaited before the last try.</summary>
    IRequestBuilder OnBeforeRetryingAsync(RetryCallback callback);
}

public static class RequestBuilderExtensions
{
    private const int MoreTries = 2;

    /// <summary>For what a screen shows without being asked: after a failure it tries again, and shows no notice.</summary>
    public static IRequestBuilder AskQuietly(this IRequestBuilder request) =>
        request.ResponseHandling(ResponseHandling.None).RetryWithExponentialBackoff(MoreTries);

    /// <returns>Null after an error or during maintenance. Callers that need to know the error use <see cref="IRequestBuilder.FetchAsync{RES}"/>.</returns>
    public static async Task<RES?> FetchGoodAsync<RES>(this IRequestBuilder request) where RES : GameResponse, new() =>
        await request.FetchAsync<RES>() is { IsErroredOrMaintenance: false } response ? response : null;

    /// <summary>
    /// For what a page shows as long as it is open: after an error and its notice it is asked for once more, silently. Not for what changes something.
    /// </summary>
    public static async Task<RES?> FetchForPageAsync<RES>(this IRequestBuilder request) where RES : GameResponse, new() =>
        await request.FetchGoodAsync<RES>() ?? await request.ResponseHandling(ResponseHandling.None).FetchGoodAsync<RES>();

    /// <summary>The records and total powers of players whom a page shows.</summary>
    public static Task<UserDataResponse?> FetchPeopleAsync(
        this INetworkService network, IEnumerable<string> uids, ResponseHandling handling = NetworkService.BLOCK_AND_SHOW_ERROR) =>
        network.Do(new UserDataRequest { IDs = [.. uids], IncludeTotalPowers = true }).ResponseHandling(handling).FetchForPageAsync<UserDataResponse>();
}
