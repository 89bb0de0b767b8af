namespace Nightlore.Engine;

/// <summary>Turns files into assets of one type.</summary>
public abstract class AssetLoader
{
    public abstract Type AssetType { get; }

    /// <summary>File extensions that it reads, with the dot, the preferred first.</summary>
    public abstract IReadOnlyList<string> Extensions { get; }

    /// <summary>Reads a file. May be called on any thread.</summary>
    public abstract object Read(ResourceLocation location);

    /// <summary>Called when all references to the asset are released.</summary>
    public virtual void Unload(object asset) => (asset as IDisposable)?.Dispose();
}

/// <summary>A loader that reads files with the given function.</summary>
public sealed class AssetLoader<T>(Func<ResourceLocation, T> read, params string[] extensions) : AssetLoader where T : class
{
    public override Type AssetType => typeof(T);
    public override IReadOnlyList<string> Extensions { get; } = extensions;

    public override object Read(ResourceLocation location) => read(location);
}
