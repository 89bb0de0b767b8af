/*
 * Keeps a named page of platoons in a sparse dictionary by place. The methods that take an index
 * check it with IsPlace first, and a platoon is created only when it is locked, unlocked or asked
 * for through GetOrCreatePlatoon. Copies include the platoons, so InPlaceOf can build its result
 * without touching either page.
 */
namespace Duskmere;

public sealed class PlatoonPage
{
    /// <summary>Letters in a name.</summary>
    public const int LongestName = 30;

    public string? Name { get; set; }

    /// <summary>By place, 0 to 19.</summary>
    public Dictionary<int, PlatoonDescription>? Platoons { get; set; }

    public PlatoonPage()
    {
    }

    public PlatoonPage(PlatoonPage other)
    {
        Name = other.Name;
        Platoons = other.Platoons?.ToDictionary(entry => entry.Key, entry => new PlatoonDescription(entry.Value));
    }

    /// <summary>This page's line-ups in place of another one's, which keeps its name. Line-ups that only the other one has are empty then.</summary>
    public PlatoonPage InPlaceOf(PlatoonPage other)
    {
        // The initializer runs after the copy, so the other page's name wins.
        var page = new PlatoonPage(this) { Name = other.Name };
        page.Platoons ??= [];
        // TryAdd keeps line-ups already here: with places 0 and 1 here and 1 and 2 there, only 2
        // is added empty.
        foreach (var index in (other.Platoons ?? []).Keys) page.Platoons.TryAdd(index, new PlatoonDescription { Mobs = [] });
        return page;
    }

    public void SetLock(int index, bool locked)
    {
        if (!IsPlace(index)) return;

        Platoons ??= [];
        if (!Platoons.TryGetValue(index, out var platoon)) Platoons[index] = platoon = new PlatoonDescription();
        platoon.Lock = locked;
    }

    public PlatoonDescription? GetOrCreatePlatoon(int index)
    {
        if (!IsPlace(index)) return null;

        Platoons ??= [];
        if (!Platoons.TryGetValue(index, out var platoon)) Platoons[index] = platoon = new PlatoonDescription { Mobs = [] };
        return platoon;
    }

    public PlatoonDescription? GetPlatoon(int index)
    {
        // Null means either an invalid index or a place without a platoon.
        if (!IsPlace(index)) return null;

        Platoons ??= [];
        return Platoons.GetValueOrDefault(index);
    }

    private static bool IsPlace(int index) => index is >= 0 and < Constants.PLATOONS_PER_PAGE;
}
