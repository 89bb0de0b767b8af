using Duskmere;

namespace Nightlore.Bench;

/// <summary>Sends requests to a world server as a game does, for any number of players at once.</summary>
internal static class WorldCalls
{
    public static HttpClient Http { get; } = new(new SocketsHttpHandler { UseProxy = false }) { Timeout = TimeSpan.FromMinutes(1) };

    public static async Task<T> SendAsync<T>(string address, GameRequest request) where T : GameResponse =>
        CommonUtils.DeserializeBinary<T>(await ExchangeAsync(address, request.GetType().Name, CommonUtils.SerializeBinary(request)))!;

    /// <returns>The answer, not parsed yet.</returns>
    public static async Task<byte[]> ExchangeAsync(string address, string name, byte[] body)
    {
        using var message = new HttpRequestMessage(HttpMethod.Post, $"{address}game/{name}") { Content = new ByteArrayContent(body) };
        message.Headers.Add(CallHeader.Name, CallHeader.CreateId());
        using var answer = await Http.SendAsync(message);
        return await answer.EnsureSuccessStatusCode().Content.ReadAsByteArrayAsync();
    }
}
