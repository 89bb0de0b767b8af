namespace Duskmere;

public sealed class PlatoonDescription
{
    public bool Lock { get; set; }

    /// <summary>In the order of their slots.</summary>
    public List<string>? Mobs { get; set; }

    public int Count => Mobs?.Count ?? 0;

    public PlatoonDescription()
    {
    }

    public PlatoonDescription(PlatoonDescription other)
    {
        Lock = other.Lock;
        Mobs = [.. other.Mobs ?? []];
    }

    public void ClearAndAddMobs(IEnumerable<string>? mobs)
    {
        // The names may come from this very list.
        List<string> names = [.. mobs ?? []];
        Mobs ??= [];
        Mobs.Clear();
        Mobs.AddRange(names);
    }

    public void ClearMobs() => Mobs?.Clear();
}
