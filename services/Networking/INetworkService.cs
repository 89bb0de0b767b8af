using Duskmere;

namespace Nightlore;

public interface INetworkService
{
    /// <summary>One try. Features send through <see cref="Do{REQ}(REQ)"/>.</summary>
    Task<RES?> DoRequestAsync<REQ, RES>(REQ request, RequestCallback<RES>? callback, RequestCall call) where REQ : GameRequest where RES : GameResponse, new();

    /// <summary>Nothing is sent until the builder fetches.</summary>
    IRequestBuilder Do<REQ>(REQ request) where REQ : GameRequest;
    IRequestBuilder Do<REQ>() where REQ : GameRequest, new();
    Task ShowGenericNetworkErrorAsync(GenericNetworkErrors error, IList<object>? args = null);
    Task ShowNetworkErrorAsync(GenericNetworkErrors error, IList<object>? args = null);
    Task<RestoreResponse?> RestoreAsync(RestoreRequest request);
    Task<LoginResponse?> LoginAsync(LoginRequest? request = null, bool dontRestartOnFail = false, Action<IRequestBuilder>? customize = null);

    /// <summary>The player's credential. Only login requests may carry it.</summary>
    string? Clid { get; set; }
    string? Uid { get; set; }

    /// <summary>Set while the player is being logged in again. What needs a session waits for it.</summary>
    Task<LoginResponse?>? ReloginTask { get; set; }
}
