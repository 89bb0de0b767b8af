using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A sample network that answers every request with success, or with <see cref="Refusal"/> if that is set.</summary>
public sealed class ShellPageNetwork : INetworkService
{
    public List<GameRequest> Sent { get; } = [];
    public string? Refusal { get; set; }
    public string? Clid { get; set; }
    public string? Uid { get; set; }
    public Task<LoginResponse?>? ReloginTask { get; set; }

    public async Task<RES?> DoRequestAsync<REQ, RES>(REQ request, RequestCallback<RES>? callback, RequestCall call)
        where REQ : GameRequest where RES : GameResponse, new()
    {
        Sent.Add(request);
        await Wait.Seconds(0.1);
        var answer = new RES { ExpectedErrorKey = Refusal };
        callback?.Invoke(answer);
        return answer;
    }

    public IRequestBuilder Do<REQ>(REQ request) where REQ : GameRequest => new Builder(this, request);

    public IRequestBuilder Do<REQ>() where REQ : GameRequest, new() => Do(new REQ());

    public Task ShowGenericNetworkErrorAsync(GenericNetworkErrors error, IList<object>? args = null) => Task.CompletedTask;

    public Task ShowNetworkErrorAsync(GenericNetworkErrors error, IList<object>? args = null) => Task.CompletedTask;

    public Task<RestoreResponse?> RestoreAsync(RestoreRequest request) =>
        DoRequestAsync<RestoreRequest, RestoreResponse>(request, null, default!);

    public Task<LoginResponse?> LoginAsync(LoginRequest? request = null, bool dontRestartOnFail = false, Action<IRequestBuilder>? customize = null) =>
        DoRequestAsync<LoginRequest, LoginResponse>(request ?? new(), null, default!);

    private sealed class Builder(ShellPageNetwork network, GameRequest request) : IRequestBuilder
    {
        public void Fetch<RES>(RequestCallback<RES> callback) where RES : GameResponse, new() => network.DoRequestAsync(request, callback, default!).Forget();

        public Task<RES?> FetchAsync<RES>() where RES : GameResponse, new() => network.DoRequestAsync<GameRequest, RES>(request, null, default!);

        public IRequestBuilder OnCompletedRequest(CompletedRequestCallback callback) => this;

        public IRequestBuilder OnReportProgress(IProgress<float> progress) => this;

        public IRequestBuilder ResponseHandling(ResponseHandling handling) => this;

        public IRequestBuilder Settings(NetworkServiceSettings settings) => this;

        public IRequestBuilder IgnoreCache(bool ignoreCache) => this;

        public IRequestBuilder RetryWithExponentialBackoff(int retries) => this;

        public IRequestBuilder RepeatLost(int repetitions) => this;

        public IRequestBuilder NetworkPathType(NetworkPathType pathType) => this;

        public IRequestBuilder WithRequestHeaders(Dictionary<string, string> headers) => this;

        public IRequestBuilder WithHttpMethod(string method) => this;

        public IRequestBuilder WithCallId(string id) => this;

        public IRequestBuilder OnBeforeRetryingAsync(RetryCallback callback) => this;
    }
}
