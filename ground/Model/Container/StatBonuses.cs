using Duskmere;

namespace Nightlore;

public interface IRelationshipBuffsProvider
{
    RelationshipBuffs? Buffs { get; }
    Action? OnBuffsChanged { get; set; }
}

/// <summary>The bonuses of all completed relationships. It stands alone so that whoever computes stats needs no more than this.</summary>
[GameService]
public sealed class RelationshipBuffsProvider : IRelationshipBuffsProvider
{
    /// <summary>Every assignment is told, equal or not.</summary>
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

/// <summary>What the campus adds to every character. The campus itself tells it, once there is one.</summary>
[GameService]
public sealed class CampusStatBonusProvider : ICampusStatBonusProvider
{
    public Func<float>? StatBonusHandler { get; set; }

    public float GetCampusStatBonus() => StatBonusHandler?.Invoke() ?? 0;
}
