using Duskmere;

namespace Brindle.Battle;

/// <summary>All catalogues, and what else a player's characters draw their strength from.</summary>
public interface IModelMultiContainerProvider
{
    IBattleStatPresetProvider BattleStatsProvider { get; }
    RelationshipBuffs? Buffs { get; }
    float CampusStatBonus { get; }

    M? Get<M>(string name)
        where M : Model;

    /// <summary>A record of any kind.</summary>
    Model? Find(string? name);

    IModelContainerProvider<M> GetProvider<M>()
        where M : Model;

    IEnumerable<M> GetAll<M>()
        where M : Model;
}
