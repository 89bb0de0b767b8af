using System.Text.Json.Nodes;
using Duskmere;

namespace Nightlore.Server;

internal enum Telling
{
    Everything,

    /// <summary>All that has happened, in one difference.</summary>
    Once,

    /// <summary>Who looks on sees that something is missing, and asks for the whole.</summary>
    Nothing,
}

/// <summary>Tells what happens in a war: each change as its difference, and the whole for those who come later.</summary>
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
            Tell();
    }

    /// <summary>Names, teams or scores.</summary>
    public void ChangeCache() => isCacheChanged = true;

    public void Save()
    {
        if (isChanged && telling == Telling.Once)
            Tell();
        else if (isChanged && telling == Telling.Nothing)
            TellOfGap();
        call.World.Store(Constants.GAME_CACHE_NAME, new LiveValue { Hit = true, Value = CommonUtils.SerializeBinary(book.Client) }, CacheAndStreamConstants.GuildWarStateKey(instance));
        if (!isCacheChanged)
            return;
        call.World.Store(instance, new WarCache { Cosmetics = CommonUtils.SerializeBinary(book.Cosmetics), Data = CommonUtils.SerializeBinary(book.Cached) });
        call.World.Plan<WarCacheNotice>("", call.Now);
    }

    /// <summary>A version that doesn't follow: whoever listens asks for the whole.</summary>
    private void TellOfGap()
    {
        book.Client.Version += 2;
        call.Publish(CacheAndStreamConstants.GuildWarStreamKey(instance), new() { Version = book.Client.Version, WarStreamPacket = new() });
    }

    private void Tell()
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

/// <summary>What a war's screens fetch beside the live state, ready to be handed out.</summary>
public sealed class WarCache
{
    public byte[] Cosmetics { get; set; } = [];
    public byte[] Data { get; set; } = [];
}

/// <summary>Makes every open war screen fetch its war's names and scores again. However many wars ask for it, that is once a minute.</summary>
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
