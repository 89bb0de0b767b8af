using System.Diagnostics;
using System.Globalization;
using Duskmere;
using Nightlore.Server;

namespace Nightlore.Bench;

public static partial class ServerFigures
{
    private const int Writers = 20;
    private const int MessagesEach = 50;

    /// <summary>Measures one chat room with all players in it. The listeners run in the same process and share its processor time.</summary>
    private static async Task MeasureRoomsAsync()
    {
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            await using var server = await WorldServer.StartAsync(new() { Data = data.FullName, NewAccounts = 10_000 });
            var players = new List<Player>();
            var ears = new List<Ear>();
            foreach (var count in (int[])[100, 1000])
            {
                var (before, formerly) = (GC.GetTotalMemory(forceFullCollection: true), players.Count);
                while (players.Count < count)
                {
                    var group = await Task.WhenAll(Enumerable.Range(0, 50).Select(_ => Player.CreateAsync(server.Address)));
                    players.AddRange(group);
                    ears.AddRange(await Task.WhenAll(group.Select(Ear.OpenAsync)));
                }
                var kilobytes = (GC.GetTotalMemory(forceFullCollection: true) - before) / 1000.0 / (count - formerly);

                var delays = new List<double>();
                for (var i = 0; i < 21; i++)
                    delays.Add(await MeasureHearingAsync(players[..1], ears, 1));
                var seconds = await MeasureHearingAsync(players[..Writers], ears, MessagesEach) / 1000;
                Console.WriteLine(string.Create(
                    CultureInfo.InvariantCulture,
                    $"  {count,4} games in one room: {Writers * MessagesEach / seconds,6:0} messages a second reach all, one reaches the last after {delays.Order().ElementAt(10):0.0} ms{(formerly > 0 ? $", {kilobytes:0} kB a game" : "")}"));
            }
            ears.ForEach(static x => x.Dispose());
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    /// <returns>Milliseconds until all listeners have received all lines.</returns>
    private static async Task<double> MeasureHearingAsync(List<Player> writers, List<Ear> ears, int messages)
    {
        var heard = ears.Select(x => x.HearAsync(writers.Count * messages)).ToArray();
        var started = Stopwatch.GetTimestamp();
        await Task.WhenAll(writers.Select(async writer =>
        {
            for (var i = 0; i < messages; i++)
                await writer.SendAsync(new ChatRequest
                {
                    ChatMessage = new() { ChatBody = $"The lamp on stair {i} is out." },
                    RoomType = ChatRoomType.Shard, Session = writer.Session
                });
        }));
        await Task.WhenAll(heard);
        return Stopwatch.GetElapsedTime(started).TotalMilliseconds;
    }

    /// <summary>The part of a game that receives live messages.</summary>
    private sealed class Ear(StreamReader lines) : IDisposable
    {
        public static async Task<Ear> OpenAsync(Player player)
        {
            var token = (await player.AskAsync<MessageFeedResponse>(new MessageFeedRequest())).Incidentals.SubscribeToken!;
            var connection = Guid.NewGuid().ToString("N");
            var answer = await GetAsync(LivePaths.Of(Constants.STREAM_CACHE_NAME, LivePaths.Connection, connection));
            var lines = new StreamReader(await answer.Content.ReadAsStreamAsync());
            await lines.ReadLineAsync();
            using var joined = await GetAsync(LivePaths.Of(Constants.STREAM_CACHE_NAME, LivePaths.Topic, ChatConstants.ShardRoomKey(1)));
            joined.EnsureSuccessStatusCode();
            return new(lines);

            Task<HttpResponseMessage> GetAsync(string path)
            {
                var message = new HttpRequestMessage(HttpMethod.Get, player.Address + path);
                message.Headers.Authorization = new("Bearer", token);
                message.Headers.Add(LivePaths.ConnectionHeader, connection);
                return WorldCalls.Http.SendAsync(message, HttpCompletionOption.ResponseHeadersRead);
            }
        }

        /// <summary>Waits for this number of messages. Those of the neighbours don't count.</summary>
        public async Task HearAsync(int messages)
        {
            while (messages > 0)
            {
                if (CommonUtils.Deserialize<LiveMessage>((await lines.ReadLineAsync())!)?.Bytes is { } bytes
                    && CommonUtils.DeserializeBinary<StreamPacket>(bytes)?.ChatStreamPacket?.Message?.ChatBody?.StartsWith("The lamp on",
                        StringComparison.Ordinal) == true)
                {
                    messages--;
                }
            }
        }

        public void Dispose() => lines.Dispose();
    }
}
