/*
 * Places a map section relative to the player's next floor, and passes a press on its list element
 * to the tower view above it.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A section in the strip at the side of the screen.</summary>
public sealed record TowerSection(ConquestTowerMapConfig Config, long NextFloor)
{
    public long EndFloor => Config.EndFloor;
    /// <summary>
    /// With floors 11 to 20, a next floor of 10 means locked, 20 still current, and 21 done.
    /// </summary>
    public bool IsDone => NextFloor > Config.EndFloor;
    public bool IsCurrent => !IsDone && !IsLocked;
    public bool IsLocked => NextFloor < Config.StartFloor;
}

[DefaultListElement(typeof(TowerSectionElement))]
public sealed class TowerSectionContentProvider : ListModelContentProvider<TowerSection>;

public sealed class TowerSectionElement : ListElementT<TowerSection>
{
    [Wired]
    public void Press() => GetComponentInParent<ConquestTowerView>()?.ShowSection(Item!);
}
