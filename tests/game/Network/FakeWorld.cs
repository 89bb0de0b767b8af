using System.Text;
using Duskmere;

namespace Nightlore.Tests;

/// <summary>Answers the game's calls from the test, with no network in between.</summary>
internal sealed class FakeWorld : IWebClient
{
    private readonly Dictionary<string, Func<WebCall, Task<WebAnswer>>> handlers = [];

    public List<WebCall> Calls { get; } = [];
    public Dictionary<string, string> Files { get; } = [];
    public bool IsReachable { get; set; } = true;

    /// <summary>The id that it tells with each answer.</summary>
    public string? Id { get; set; }

    public IEnumerable<string> Requests => Calls.Select(x => x.Url[(x.Url.LastIndexOf('/') + 1)..]);

    public bool CanReach(string url) => IsReachable;

    public void On<REQ>(Func<REQ, GameResponse> answer) where REQ : GameRequest => OnAsync<REQ>(x => Task.FromResult(answer(x)));

    public void OnAsync<REQ>(Func<REQ, Task<GameResponse>> answer) where REQ : GameRequest =>
        OnCall(typeof(REQ).Name,
            async call => new(call.Url, 200, CommonUtils.SerializeBinary(await answer(CommonUtils.DeserializeBinary<REQ>(call.Body!)!)), null));

    public void OnCall(string name, Func<WebCall, Task<WebAnswer>> answer) => handlers[name] = answer;

    public async Task<WebAnswer> SendAsync(WebCall call, CancellationToken cancel = default)
    {
        Calls.Add(call);
        var name = call.Url[(call.Url.LastIndexOf('/') + 1)..];
        if (handlers.TryGetValue(name, out var handler))
            return await handler(call) with { World = Id };
        return Files.TryGetValue(name, out var text)
            ? new WebAnswer(call.Url, 200, Encoding.UTF8.GetBytes(text), null) { World = Id }
            : new WebAnswer(call.Url, 404, [], "HTTP/1.1 404 Not Found");
    }
}
