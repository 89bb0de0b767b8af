using Brindle.Battle;

namespace Nightlore;

/// <summary>Everybody of one kind who stands on a floor.</summary>
public sealed record TowerGuest(Monster Monster, int Count)
{
    public bool IsCrowd => Count > 1;
}
