using System.Net;
using System.Net.Sockets;
using System.Text;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Tests real connections, which a bare socket ends in different ways.</summary>
public sealed class WebClientTests : IDisposable
{
    private readonly NetworkRig rig = new();
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly WebClient web = new();

    public WebClientTests() => listener.Start();

    public void Dispose()
    {
        web.Dispose();
        listener.Dispose();
        rig.Dispose();
    }

    private TcpClient Accept()
    {
        Assert.True(listener.Server.Poll(TimeSpan.FromMinutes(2), SelectMode.SelectRead), "Nobody calls.");
        return listener.AcceptTcpClient();
    }

    private WebAnswer Ask(string? answer)
    {
        var call = web.SendAsync(new($"http://{listener.LocalEndpoint}/game/SyncRequest") { Method = "POST", Body = [1], Timeout = 15 });
        using var connection = Accept();
        if (answer is null)
            rig.Clock.Advance(16);
        else
            Answer(answer, connection);
        return rig.Await(call);
    }

    /// <returns>The request.</returns>
    private string Answer(string answer, TcpClient? connection = null)
    {
        using var caller = connection ?? Accept();
        var (stream, request) = (caller.GetStream(), new StringBuilder());
        // Reads the whole request, up to its only byte of content: unread data would cut the connection before the answer is through.
        while (stream.ReadByte() is not 1 and var letter)
            request.Append((char)letter);
        stream.Write(Encoding.ASCII.GetBytes(answer));
        return request.ToString();
    }

    [Theory]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nlamp", 200, null)]
    [InlineData("HTTP/1.1 503 Gone fishing\r\nContent-Length: 0\r\n\r\n", 503, "503 Gone fishing")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Length: 400\r\n\r\nlamp", 0, "")]
    [InlineData("no answer at all", 0, "")]
    [InlineData("HTTP/1.1 200 OK\r\nContent-Type: text/html; charset=utf-8\r\nContent-Length: 4\r\n\r\nlamp", 0, WebAnswer.NotReachable)]
    [InlineData("HTTP/1.1 307 Away\r\nLocation: http://192.0.2.1/\r\nContent-Length: 0\r\n\r\n", 0, WebAnswer.NotReachable)]
    [InlineData("HTTP/1.1 302 Away\r\nLocation: http://127.0.0.1:9/\r\nContent-Length: 0\r\n\r\n", 0, WebAnswer.NotReachable)]
    [InlineData(null, 0, WebAnswer.TimedOut)]
    public void Every_way_in_which_a_connection_ends_is_an_answer(string? sent, int status, string? error)
    {
        var answer = Ask(sent);
        Assert.Equal(status, answer.Status);
        Assert.Equal(error is null, answer.IsSuccess);
        Assert.Equal(error is null ? "lamp" : "", Encoding.ASCII.GetString(answer.Body));
        if (error is not null)
            Assert.Contains(error, answer.Error);
    }

    [Fact]
    public void A_world_may_move_its_answers_within_its_own_address()
    {
        var call = web.SendAsync(new($"http://{listener.LocalEndpoint}/game/SyncRequest") { Method = "POST", Body = [1], Timeout = 15 });
        Answer("HTTP/1.1 307 Here\r\nLocation: /new/SyncRequest\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
        Assert.StartsWith("POST /new/SyncRequest", Answer("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nlamp"));
        Assert.Equal("lamp"u8, rig.Await(call).Body);
    }

    [Fact]
    public void A_file_may_come_slowly_but_not_stop_coming()
    {
        var parts = new Parts();
        var game = SynchronizationContext.Current;
        // Without the game's context, parts are reported on the network's thread, and no frame moves the clock meanwhile.
        SynchronizationContext.SetSynchronizationContext(null);
        var call = web.SendAsync(new($"http://{listener.LocalEndpoint}/content/Monster.json") { Progress = parts });
        SynchronizationContext.SetSynchronizationContext(game);
        using var connection = Accept();
        var stream = connection.GetStream();
        stream.Write("HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\n"u8);
        for (var part = 0; part < 4; part++)
        {
            rig.Clock.Advance(25);
            stream.Write("l"u8);
            Assert.True(parts.Told.Wait(TimeSpan.FromMinutes(2)));
        }
        Assert.False(call.IsCompleted);

        rig.Clock.Advance(31);
        Assert.Equal(WebAnswer.TimedOut, rig.Await(call).Error);
    }

    [Fact]
    public void Whoever_waits_for_an_answer_when_the_game_ends_is_cancelled()
    {
        var call = web.SendAsync(new($"http://{listener.LocalEndpoint}/"));
        using var connection = Accept();
        web.Dispose();
        Assert.ThrowsAny<OperationCanceledException>(() => rig.Await(call));
        Assert.ThrowsAny<OperationCanceledException>(() => rig.Await(web.SendAsync(new($"http://{listener.LocalEndpoint}/"))));
    }

    [Fact]
    public void Nobody_there_is_an_answer_too()
    {
        var address = $"http://{listener.LocalEndpoint}/";
        listener.Stop();
        Assert.True(web.CanReach(address));
        Assert.False(rig.Await(web.SendAsync(new(address))).IsSuccess);
    }

    private sealed class Parts : IProgress<float>
    {
        public SemaphoreSlim Told { get; } = new(0);

        public void Report(float value) => Told.Release();
    }
}
