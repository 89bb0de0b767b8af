using System.Text.Json.Nodes;
using Duskmere;

namespace Nightlore.Server;

internal enum Telling
{
    Everything,

    /// <summary>All changes go out as one difference.</summary>
    Once,

    /// <summary>Only a gap in the versions is published, so that open screens fetch the whole state.</summary>
    Nothing,
}

/// <summary>Publishes a war's changes: each as a difference for open screens, and the whole state for those that open later.</summary>
internal sealed class WarNews
{
    private readonly string instance;
    private readonly WarBook book;
    private readonly Call call;
    private readonly Telling telling;
    private bool isChanged;
    private bool isCacheChanged;

    public WarNews(string instance, WarBook book, Call call, Telling telling)
    {
        (this.instance, this.book, this.call, this.telling) = (instance, book, call, telling);
        book.Told = telling == Telling.Nothing ? null : book.Told ?? TreeOf(book.Client);
    }

    public void Change()
    {
        isChanged = true;
        if (telling == Telling.Everything)
            Publish();
    }

    /// <summary>Notes that names, teams or scores have changed.</summary>
    public void ChangeCache() => isCacheChanged = true;

    public void Save()
    {
        if (isChanged && telling == Telling.Once)
            Publish();
        else if (isChanged && telling == Telling.Nothing)
            PublishGap();
        call.World.Store(Constants.GAME_CACHE_NAME, new LiveValue { Hit = true, Value = CommonUtils.SerializeBinary(book.Client) },
            CacheAndStreamConstants.GuildWarStateKey(instance));
        if (!isCacheChanged)
            return;
        call.World.Store(instance, new WarCache { Cosmetics = CommonUtils.SerializeBinary(book.Cosmetics), Data = CommonUtils.SerializeBinary(book.Cached) });
        call.World.Plan<WarCacheNotice>("", call.Now);
    }

    /// <summary>Skips a version, so that open screens fetch the whole state.</summary>
    private void PublishGap()
    {
        book.Client.Version += 2;
        call.Publish(CacheAndStreamConstants.GuildWarStreamKey(instance), new() { Version = book.Client.Version, WarStreamPacket = new() });
    }

    private void Publish()
    {
        book.Client.Version++;
        var now = TreeOf(book.Client);
        var difference = JsonDelta.Between(book.Told, now)!;
        call.Publish(CacheAndStreamConstants.GuildWarStreamKey(instance), new()
        {
            Version = book.Client.Version,
            WarStreamPacket = new() { DiffFromLastFinalState = TextCompression.CompressText(difference.ToJsonString()) },
        });
        book.Told = now;
    }

    private static JsonNode TreeOf(WarClient client) => JsonNode.Parse(CommonUtils.Serialize(client))!;
}

/// <summary>The data that war screens fetch besides the live state, compressed once for all.</summary>
public sealed class WarCache
{
    public byte[] Cosmetics { get; set; } = [];
    public byte[] Data { get; set; } = [];
}

/// <summary>Makes all open war screens fetch names and scores again, at most once a minute for all wars together.</summary>
internal sealed class WarCacheNotice : Job
{
    private const long SecondsBetween = 60;

    public override void Run(Call call, string subject, long due)
    {
        var last = call.World.Get<Told>(nameof(WarCacheNotice));
        if (call.Now - last.At is >= 0 and < SecondsBetween)
        {
            call.World.Plan<WarCacheNotice>(subject, last.At + SecondsBetween);
            return;
        }
        last.At = call.Now;
        call.World.Store(nameof(WarCacheNotice), last);
        call.Publish(CacheAndStreamConstants.PUBLIC_PREFIX + CacheAndStreamConstants.GLOBAL_STREAM, new() { CacheCleared = true });
    }

    public sealed class Told
    {
        public long At { get; set; }
    }
}
