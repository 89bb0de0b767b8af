using Duskmere;

namespace Nightlore;

public sealed partial class TrainingService
{
    /// <summary>One step that the screens show already and the server has yet to confirm.</summary>
    public interface ITrainingImprovementOperation
    {
        INLInventoryTransaction? transaction { get; set; }
        GameRequest? BaseRequest { get; set; }

        /// <summary>None until the server has answered.</summary>
        GameResponse? BaseResponse { get; set; }

        /// <summary>Whether the last exchange failed, rather than the step itself.</summary>
        bool RetryFetchError { get; set; }
    }

    public interface ITrainingImprovementNetRequest<out RequestT, out ResponseT> : ITrainingImprovementOperation, IDisposable
        where RequestT : GameRequest where ResponseT : GameResponse
    {
        /// <summary>May be called again after a failure: the server takes all fetches for one step.</summary>
        Task<GameResponse?> FetchAsync(INetworkService network);
        ResponseT CreateDefaultResponse();
    }

    /// <summary>Owns the transaction, and ends it when it is disposed.</summary>
    public sealed class TrainingImproveNetRequest<RequestT, ResponseT> : ITrainingImprovementNetRequest<RequestT, ResponseT>
        where RequestT : GameRequest where ResponseT : GameResponse, new()
    {
        private readonly string call = CallHeader.CreateId();

        public RequestT? request { get; set; }
        public ResponseT? response { get; set; }
        public INLInventoryTransaction? transaction { get; set; }
        public bool RetryFetchError { get; set; }

        public GameRequest? BaseRequest { get => request; set => request = value as RequestT; }
        public GameResponse? BaseResponse { get => response; set => response = value as ResponseT; }

        public async Task<GameResponse?> FetchAsync(INetworkService network) => response = await network.Do(request!)
            .WithCallId(call)
            .ResponseHandling(ResponseHandling.None)
            .OnCompletedRequest((succeeded, exchange) => RetryFetchError = !succeeded || exchange is { IsSuccess: false })
            .FetchAsync<ResponseT>();

        public ResponseT CreateDefaultResponse() => response = new();

        public void Dispose() => transaction?.Dispose();
    }
}
