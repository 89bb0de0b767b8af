namespace Brindle.Battle;

/// <summary>Equipment that climbs an upgrade track.</summary>
public interface IEquipableModel
{
    string Name { get; }
    string PresetTrack { get; }
}
