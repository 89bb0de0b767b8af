namespace Nightlore.Engine;

/// <summary>
/// Keeps the textures' memory on the graphics card until the game's thread can free it. The garbage collector's own thread must not do so:
/// the memory of a texture that wasn't disposed is freed here, a little later.
/// </summary>
internal sealed class GpuMemory : IDisposable
{
    private readonly List<(WeakReference<Texture> Owner, TextureResources Resources)> entries = [];

    public int Count => entries.Count;

    public void Track(Texture owner, TextureResources resources) => entries.Add((new(owner), resources));

    public void Free(TextureResources resources)
    {
        resources.Dispose();
        entries.RemoveAll(entry => entry.Resources == resources);
    }

    public void FreeOrphaned()
    {
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            if (entries[i].Owner.TryGetTarget(out _))
                continue;
            entries[i].Resources.Dispose();
            entries.RemoveAt(i);
        }
    }

    public void Dispose()
    {
        foreach (var (_, resources) in entries)
            resources.Dispose();
        entries.Clear();
    }
}
