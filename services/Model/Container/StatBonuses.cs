using Duskmere;

namespace Nightlore;

public interface IRelationshipBuffsProvider
{
    RelationshipBuffs? Buffs { get; }
    Action? OnBuffsChanged { get; set; }
}

/// <summary>The bonuses of all completed relationships. A class of its own, so that code that computes stats needs no more than this.</summary>
[GameService]
public sealed class RelationshipBuffsProvider : IRelationshipBuffsProvider
{
    /// <summary>Listeners are called after every assignment, even of an equal value.</summary>
    public RelationshipBuffs? Buffs
    {
        get;
        set
        {
            field = value;
            OnBuffsChanged?.Invoke();
        }
    }

    public Action? OnBuffsChanged { get; set; }
}

public interface ICampusStatBonusProvider
{
    float GetCampusStatBonus();
}

/// <summary>What the campus adds to every character. The campus provides the value, once there is one.</summary>
[GameService]
public sealed class CampusStatBonusProvider : ICampusStatBonusProvider
{
    public Func<float>? StatBonusHandler { get; set; }

    public float GetCampusStatBonus() => StatBonusHandler?.Invoke() ?? 0;
}
