using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A player's characters as recorded, with their power at that time.</summary>
[DefaultListElement(typeof(MonsterInstanceListElement))]
public sealed class MonsterInstancesContentProvider : ListModelContentProvider<MonsterInstance>
{
    /// <summary>The rank of the player who owns the characters.</summary>
    [Authored] private PropertyBindingReference<int> m_Rank = new();
    [Authored] private PropertyBindingReference<RelationshipBuffs> m_RelationshipBuffs = new();
    [Authored] private PropertyBindingReference<float> m_CampusStatBonus = new();
    [Inject] private IModelMultiContainerProvider catalogue = null!;

    public long PowerOf(MonsterInstance character) =>
        character.Power(m_Rank.GetValueNoBinding(this), catalogue.BattleStatsProvider, m_RelationshipBuffs.GetValueNoBinding(this),
            warWins: 0, m_CampusStatBonus.GetValueNoBinding(this));
}

public sealed class MonsterInstanceListElement : ListElementT<MonsterInstance>
{
    public long Power => Item is not null && ContentProvider is MonsterInstancesContentProvider characters ? characters.PowerOf(Item) : 0;

    public override void OnUpdated()
    {
        base.OnUpdated();
        OnPropertyChanged(nameof(Power));
    }
}
