namespace Nightlore.Engine;

/// <summary>Keeps loaded assets small: pictures have the size at which they are shown, and what nobody sees or hears frees its memory until it is needed again.</summary>
internal sealed class AssetMemory
{
    /// <summary>The seconds after which pictures that weren't shown free their pixels. Needed because templates never release assets.</summary>
    private const double SecondsUntilRest = 20;

    /// <summary>The same while pictures take more than <see cref="ManyBytes"/>.</summary>
    private const double SecondsAmongMany = 3;
    private const long ManyBytes = 64 << 20;
    private const double SecondsBetweenFits = 0.1;

    private readonly Host host;
    private readonly Dictionary<AssetLibrary.AssetKey, AssetOperation> operations;
    private double restedAt;
    private long awake;
    private long readBefore;
    private double fitsAt;

    public AssetMemory(Host host, Dictionary<AssetLibrary.AssetKey, AssetOperation> operations)
    {
        (this.host, this.operations) = (host, operations);
        // Runs before painting, so that pictures whose size in memory changed are painted again in the same frame.
        host.On(FrameStep.Input, FitPictures);
        host.On(FrameStep.Assets, RestUnused);
    }

    /// <summary>The picture that an asset consists of, if it has one.</summary>
    public static Texture? PictureOf(object? asset) => asset switch { Texture x => x, Actor x => x.Texture, Skeleton x => x.Texture, _ => null };

    private void FitPictures()
    {
        if (host.Time.UnscaledSeconds < fitsAt)
            return;
        fitsAt = host.Time.UnscaledSeconds + SecondsBetweenFits;
        foreach (var operation in operations.Values)
            PictureOf(operation.Result)?.Fit();
    }

    private void RestUnused()
    {
        var isMuch = awake + Texture.BytesRead - readBefore > ManyBytes;
        if (host.Time.UnscaledSeconds < restedAt + (isMuch ? SecondsAmongMany : SecondsUntilRest))
            return;
        (restedAt, readBefore, awake) = (host.Time.UnscaledSeconds, Texture.BytesRead, 0);
        PaintCache.OfThisThread.Pictures.ForgetUnused();
        host.Part<TemplateLibrary>().ForgetUnused();
        foreach (var operation in operations.Values)
        {
            var picture = PictureOf(operation.Result);
            picture?.RestUnlessUsed();
            awake += picture?.BytesAwake ?? 0;
            switch (operation.Result)
            {
                case Sprite sprite:
                    awake += sprite.ForgetUnused();
                    break;
                case AudioClip sound when !host.Part<Mixer>().Plays(sound):
                    sound.Rest();
                    break;
            }
        }
    }
}
