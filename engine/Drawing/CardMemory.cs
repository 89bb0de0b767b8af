namespace Nightlore.Engine;

/// <summary>
/// Keeps the textures' memory on the graphics card until the game's thread can free it. The garbage collector's own thread must not do so:
/// the memory of a texture that wasn't disposed is freed here, a little later.
/// </summary>
internal sealed class CardMemory : IDisposable
{
    private readonly List<(WeakReference<Texture> Owner, TextureMemory Memory)> held = [];

    public int Count => held.Count;

    public void Hold(Texture owner, TextureMemory memory) => held.Add((new(owner), memory));

    public void Free(TextureMemory memory)
    {
        memory.Dispose();
        held.RemoveAll(entry => entry.Memory == memory);
    }

    public void FreeForgotten()
    {
        for (var i = held.Count - 1; i >= 0; i--)
        {
            if (held[i].Owner.TryGetTarget(out _))
                continue;
            held[i].Memory.Dispose();
            held.RemoveAt(i);
        }
    }

    public void Dispose()
    {
        foreach (var (_, memory) in held)
            memory.Dispose();
        held.Clear();
    }
}
