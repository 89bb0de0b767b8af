namespace Nightlore.Engine;

/// <summary>
/// Keeps loaded assets small: pictures have the size at which they are shown, and what nobody sees or hears frees its memory until it is needed again.
/// </summary>
internal sealed class AssetMemory
{
    /// <summary>The seconds after which pictures that weren't shown free their pixels. Needed because templates never release assets.</summary>
    private const double SecondsUntilUnload = 20;

    /// <summary>The same while pictures take more than <see cref="ManyBytes"/>.</summary>
    private const double SecondsAmongMany = 3;
    private const long ManyBytes = 64 << 20;
    private const double SecondsBetweenResizes = 0.1;

    private readonly Host host;
    private readonly Dictionary<AssetLibrary.AssetKey, AssetOperation> operations;
    private double unloadedAt;
    private long bytesLoaded;
    private long readBefore;
    private double resizesAt;

    public AssetMemory(Host host, Dictionary<AssetLibrary.AssetKey, AssetOperation> operations)
    {
        (this.host, this.operations) = (host, operations);
        // Runs before painting, so that pictures whose size in memory changed are painted again in the same frame.
        host.On(FrameStep.Input, ResizeTextures);
        host.On(FrameStep.Assets, UnloadUnused);
    }

    /// <summary>The picture that an asset consists of, if it has one.</summary>
    public static Texture? TextureOf(object? asset) => asset switch { Texture x => x, Actor x => x.Texture, Skeleton x => x.Texture, _ => null };

    private void ResizeTextures()
    {
        if (host.Time.UnscaledSeconds < resizesAt)
            return;
        resizesAt = host.Time.UnscaledSeconds + SecondsBetweenResizes;
        foreach (var operation in operations.Values)
            TextureOf(operation.Result)?.AdaptSize();
    }

    private void UnloadUnused()
    {
        var isMuch = bytesLoaded + Texture.BytesRead - readBefore > ManyBytes;
        if (host.Time.UnscaledSeconds < unloadedAt + (isMuch ? SecondsAmongMany : SecondsUntilUnload))
            return;
        (unloadedAt, readBefore, bytesLoaded) = (host.Time.UnscaledSeconds, Texture.BytesRead, 0);
        PaintCache.OfThisThread.ScaledImages.EvictUnused();
        host.Part<TemplateLibrary>().ForgetUnused();
        foreach (var operation in operations.Values)
        {
            var picture = TextureOf(operation.Result);
            picture?.UnloadIfUnused();
            bytesLoaded += picture?.BytesLoaded ?? 0;
            switch (operation.Result)
            {
                case Sprite sprite:
                    bytesLoaded += sprite.EvictUnused();
                    break;
                case AudioClip sound when !host.Part<Mixer>().Plays(sound):
                    sound.DropDecoded();
                    break;
            }
        }
    }
}
