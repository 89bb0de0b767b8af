using Brindle.Battle;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>The content without one kind of component.</summary>
internal sealed class ContentWithout(ContentFolder content, Type kind) : IModelMultiContainerProvider
{
    public IBattleStatPresetProvider BattleStatsProvider => content.BattleStatsProvider;

    public RelationshipBuffs? Buffs => content.Buffs;

    public float CampusStatBonus => content.CampusStatBonus;

    public M? Get<M>(string name)
        where M : Model
    {
        return GetProvider<M>().Get(name);
    }

    public Model? Find(string? name) => content.Find(name);

    public IModelContainerProvider<M> GetProvider<M>()
        where M : Model
    {
        return new Rest<M>(content.GetProvider<M>(), kind);
    }

    public IEnumerable<M> GetAll<M>()
        where M : Model
    {
        return content.GetAll<M>().Where(model => model.GetType() != kind);
    }

    private sealed class Rest<M>(IModelContainerProvider<M> all, Type kind) : IModelContainerProvider<M>
        where M : Model
    {
        public M? Get(string type) => all.Get(type) is { } model && model.GetType() != kind ? model : null;
    }
}
