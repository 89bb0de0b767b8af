/*
 * Brings nine catalogues together, so that callers can fetch a record by type and name, or by name
 * alone. The constructor passes each catalogue to Track, which files it by record type for Get,
 * GetProvider and GetAll, and adds a lookup to the search list for Find. The order of the Track
 * calls matters, since Find addresses the first two by position. The stat bonuses are read from
 * their services on each access.
 */
using System.Diagnostics.CodeAnalysis;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>The catalogues of what a player can own or fight with, and the bonuses that all of the player's characters have.</summary>
[GameService]
public sealed class NLMultiModelContainerProvider : IModelMultiContainerProvider
{
    /// <summary>
    /// Position 0 must be the monsters and position 1 the post cards, because Find picks them by
    /// these numbers.
    /// </summary>
    private readonly List<Func<string, Model?>> search = [];
    private readonly Dictionary<Type, object> providers = [];
    private readonly IRelationshipBuffsProvider relationshipService;
    private readonly ICampusStatBonusProvider campusStatBonusProvider;

    public NLMultiModelContainerProvider(
        IModelContainerProvider<Monster> monsters, IModelContainerProvider<PostCard> postCards, IModelContainerProvider<Accessory> accessories,
        IModelContainerProvider<SubAccessory> subAccessories, IModelContainerProvider<Spirit> spirits, IModelContainerProvider<Ability> abilities,
        IModelContainerProvider<Buff> buffs, IModelContainerProvider<BattleTargeting> battleTargetings, IModelContainerProvider<Gem> gems,
        IBattleStatPresetProvider battleStats, IRelationshipBuffsProvider relationshipService, ICampusStatBonusProvider campusStatBonusProvider)
    {
        (BattleStatsProvider, this.relationshipService, this.campusStatBonusProvider) = (battleStats, relationshipService, campusStatBonusProvider);
        // Monsters and post cards have to stay the first two; the order of the rest only decides
        // which catalogue wins when a name occurs in several.
        Track(monsters);
        Track(postCards);
        Track(accessories);
        Track(spirits);
        Track(subAccessories);
        Track(abilities);
        Track(buffs);
        Track(battleTargetings);
        Track(gems);
    }

    public IBattleStatPresetProvider BattleStatsProvider { get; }
    public RelationshipBuffs? Buffs => relationshipService.Buffs;
    public float CampusStatBonus => campusStatBonusProvider.GetCampusStatBonus();

    /// <summary>
    /// Null can mean either that no catalogue holds this type or that the name is missing;
    /// GetProvider throws in the first case.
    /// </summary>
    public M? Get<M>(string name) where M : Model => TryGetProvider<M>(out var provider) ? provider.Get(name) : null;

    public IModelContainerProvider<M> GetProvider<M>() where M : Model =>
        TryGetProvider<M>(out var provider) ? provider : throw new ArgumentException($"There is no catalogue of {typeof(M).Name} here.");

    /// <summary>
    /// The cast demands that the catalogue can also be enumerated, and throws InvalidCastException
    /// for one that cannot.
    /// </summary>
    public IEnumerable<M> GetAll<M>() where M : Model => ((IModelContainerProviderEnumerable<M>)GetProvider<M>()).AllModels();

    /// <summary>Searches all catalogues. The start of the name decides which one is searched first.</summary>
    public Model? Find(string? name)
    {
        if (name is null)
            return null;
        // Case does not matter: "pc12" gives 1, "Monk" gives 0, and "Gem5" gives -1, for no
        // preference.
        var first = name.StartsWith("Char", StringComparison.OrdinalIgnoreCase) || name.StartsWith("mon", StringComparison.OrdinalIgnoreCase) ? 0
            : name.StartsWith("PC", StringComparison.OrdinalIgnoreCase) ? 1 : -1;
        // The prefix is only a guess to save work; a miss falls through to the other catalogues.
        if (first >= 0 && search[first](name) is { } likely)
            return likely;
        for (var i = 0; i < search.Count; i++)
        {
            // Skips the catalogue already searched above; with -1 none is skipped.
            if (i != first && search[i](name) is { } model)
                return model;
        }
        return null;
    }

    private bool TryGetProvider<M>([NotNullWhen(true)] out IModelContainerProvider<M>? provider) where M : Model
    {
        provider = providers.GetValueOrDefault(typeof(M)) as IModelContainerProvider<M>;
        return provider is not null;
    }

    private void Track<M>(IModelContainerProvider<M> provider) where M : Model
    {
        // Add throws if a second catalogue of the same type is tracked.
        providers.Add(typeof(M), provider);
        // Prefers Find, because Get of ModelContainerService logs a warning for each missing name,
        // and a search normally misses in several catalogues before it hits.
        search.Add(provider is ModelContainerService<M> catalogue ? catalogue.Find : provider.Get);
    }
}
