using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class RequestBuilder<REQ> : IRequestBuilder where REQ : GameRequest
{
    private const int LongestExtraWait = 1000;

    private readonly NetworkService service;
    private readonly Lazy<Task<REQ>> lazyRequest;
    private ResponseHandling responseHandling;
    private NetworkServiceSettings settings;
    private NetworkPathType networkPathType;
    private string httpMethod;
    private IProgress<float>? progressReport;
    private CancellationToken cancellationToken;
    private CompletedRequestCallback? onCompletedRequest;
    private int? retryWithExpBackoff;
    private int repetitionsOfLost = 2;
    private Dictionary<string, string>? requestHeaders;
    private RetryCallback? onRetrying;
    private string? callId;

    public RequestBuilder(
        NetworkService service, REQ request, ResponseHandling responseHandling, NetworkServiceSettings settings,
        NetworkPathType networkPathType, string httpMethod = "POST")
        : this(service, new Lazy<Task<REQ>>(Task.FromResult(request)), responseHandling, settings, networkPathType, httpMethod)
    {
    }

    public RequestBuilder(
        NetworkService service, Lazy<Task<REQ>> lazyRequest, ResponseHandling responseHandling, NetworkServiceSettings settings,
        NetworkPathType networkPathType, string httpMethod = "POST")
    {
        (this.service, this.lazyRequest, this.responseHandling) = (service, lazyRequest, responseHandling);
        (this.settings, this.networkPathType, this.httpMethod) = (settings, networkPathType, httpMethod);
    }

    public ResponseHandling CustomResponseHandling => responseHandling;

    public void Fetch<RES>(RequestCallback<RES> callback) where RES : GameResponse, new() => RunAsync(callback).Forget();

    public Task<RES?> FetchAsync<RES>() where RES : GameResponse, new() => RunAsync<RES>(null);

    public IRequestBuilder OnCompletedRequest(CompletedRequestCallback callback) => With(() => onCompletedRequest = callback);

    public IRequestBuilder OnReportProgress(IProgress<float> progress) => With(() => progressReport = progress);

    public IRequestBuilder ResponseHandling(ResponseHandling handling) => With(() => responseHandling = handling);

    public IRequestBuilder Settings(NetworkServiceSettings newSettings) => With(() => settings = newSettings);

    public IRequestBuilder IgnoreCache(bool ignoreCache) => With(() => settings = new(NetworkServiceSettings.defaultSettings) { ignoreCache = ignoreCache });

    public IRequestBuilder RetryWithExponentialBackoff(int retries) => With(() => retryWithExpBackoff = retries);

    public IRequestBuilder RepeatLost(int repetitions) => With(() => repetitionsOfLost = repetitions);

    public IRequestBuilder NetworkPathType(NetworkPathType pathType) => With(() => networkPathType = pathType);

    public IRequestBuilder WithRequestHeaders(Dictionary<string, string> headers) => With(() => requestHeaders = headers);

    public IRequestBuilder WithHttpMethod(string method) => With(() => httpMethod = method);

    public IRequestBuilder WithCallId(string id) => With(() => callId = id);

    public IRequestBuilder OnBeforeRetryingAsync(RetryCallback callback) => With(() => onRetrying = callback);

    public IRequestBuilder WithCancellationToken(CancellationToken cancel) => With(() => cancellationToken = cancel);

    /// <summary>Makes one bare call: no cache, no merging, no notice, and only the caller gets the answer.</summary>
    public async Task<RES?> InternalRunRequestAsync<RES>() where RES : GameResponse, new() =>
        await service.RunRequestAsync<REQ, RES>(await lazyRequest.Value, CallWith(responseHandling));

    private async Task<RES?> RunAsync<RES>(RequestCallback<RES>? callback) where RES : GameResponse, new()
    {
        var maxRetries = retryWithExpBackoff ?? 0;
        var request = await lazyRequest.Value;
        var call = CallWith(responseHandling);
        RES? response = null;
        for (var retries = 0; ; retries++)
        {
            var isLast = retries >= maxRetries;
            if (!isLast && retries > 0 && onRetrying is not null)
                await onRetrying(request, response, retries);

            call.Handling = isLast ? responseHandling : responseHandling & ~Nightlore.ResponseHandling.ShowError;
            response = await service.DoRequestAsync(request, callback, call);
            if (isLast || response is { IsErroredOrMaintenance: false })
            {
                if (call.IsUnanswered)
                    service.GiveUp(request);
                return response;
            }
            await Wait.Seconds((int)(Math.Pow(2, retries) + Host.Current.Random.Next(LongestExtraWait + 1)) / 1000.0);
        }
    }

    private RequestCall CallWith(ResponseHandling handling) => new()
    {
        Handling = handling,
        PathType = networkPathType,
        Settings = settings,
        Progress = progressReport,
        Completed = onCompletedRequest,
        Cancel = cancellationToken,
        Headers = requestHeaders,
        Method = httpMethod,
        Repetitions = retryWithExpBackoff is null ? repetitionsOfLost : 0,
        Id = callId ?? CallHeader.CreateId(),
    };

    private RequestBuilder<REQ> With(Action change)
    {
        change();
        return this;
    }
}
