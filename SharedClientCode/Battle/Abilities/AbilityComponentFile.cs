/*
 * Gathers the ability components, which are held in one dictionary for each concrete type, into a
 * single dictionary typed by their base class. BuildDictionary passes the groups one after another
 * through a ComponentMerge and returns its Components, so code that knows only a component's name
 * needn't know its kind.
 */
namespace Brindle.Battle;

/// <summary>The catalogue of ability components, grouped by kind. Every kind must be there, if only empty.</summary>
public sealed class AbilityComponentFile : ModelFile<AbilityComponent>
{
    public Dictionary<string, ApplyBuffAbilityComponent>? ApplyBuffAbilityComponent { get; set; }
    public Dictionary<string, AddSpiritAbilityComponent>? AddSpiritAbilityComponent { get; set; }
    public Dictionary<string, ChanceToDieAbilityComponent>? ChanceToDieAbilityComponent { get; set; }
    public Dictionary<string, DamageAbilityComponent>? DamageAbilityComponent { get; set; }
    public Dictionary<string, HealAbilityComponent>? HealAbilityComponent { get; set; }
    public Dictionary<string, SacrificeAbilityComponent>? SacrificeAbilityComponent { get; set; }
    public Dictionary<string, BossSalvoAbilityComponent>? BossSalvoAbilityComponent { get; set; }

    public override Dictionary<string, AbilityComponent> BuildDictionary()
    {
        // A new kind of component needs a property above and an Add here; with the property alone,
        // its entries would never reach the merged dictionary.
        return new ComponentMerge<AbilityComponent>("AbilityComponent.json")
            .Add(ApplyBuffAbilityComponent)
            .Add(AddSpiritAbilityComponent)
            .Add(ChanceToDieAbilityComponent)
            .Add(DamageAbilityComponent)
            .Add(HealAbilityComponent)
            .Add(SacrificeAbilityComponent)
            .Add(BossSalvoAbilityComponent)
            .Components;
    }
}
