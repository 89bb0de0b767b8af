using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One effect that a skill's description speaks of.</summary>
public sealed class BattleSkillBuffDetails : ObservableComponent
{
    private BattleSkillBuffDetailsModel? model;

    public BattleSkillBuffDetailsModel? BattleSkillBuffDetailsModel { get => model; set => SetProperty(ref model, value); }

    public void UpdateToBuff(Buff? buff) => BattleSkillBuffDetailsModel = Nightlore.BattleSkillBuffDetailsModel.CreateFromBuff(buff);
}

/// <summary>A panel that explains a skill or a lasting effect, with a row for everything its description speaks of.</summary>
public sealed class BattleSkillDetails : ObservableComponent
{
    private const string Wheel = "Icon_battleWheel";

    /// <summary>The first row; the others are copies of it.</summary>
    [Authored] private BattleSkillBuffDetails buffDetailTemplate = null!;
    [Inject] private InjectableInstantiator instantiator = null!;
    private List<BattleSkillBuffDetails>? rows;
    private BattleSkillDetailsModel? currentSkillDetails;

    public BattleSkillDetailsModel? CurrentSkillDetails { get => currentSkillDetails; set => SetProperty(ref currentSkillDetails, value); }

    /// <param name="time">The time that the ability costs the character who uses it now, if it differs from the usual.</param>
    public void UpdateToAbility(Ability ability, IModelContainerProvider<Buff> buffs, int? time = null) => Show(
        new()
        {
            Name = ability.NameKey, Description = ability.DescriptionKey, Tu = time ?? ability.TUCost, Spirit = ability.SpiritCost,
            TeamSpirit = ability.TeamSpiritCost, SkillIcon = Wheel, TargetIcon = Wheel,
        },
        ability.BuffDescriptions, buffs);

    public void UpdateToBuff(Buff buff, IModelContainerProvider<Buff> buffs) =>
        Show(new() { Name = buff.NameKey, Description = buff.DescriptionKey, SkillIcon = buff.BuffIcon }, buff.BuffDescriptions, buffs);

    /// <summary>An effect that the catalogue lacks has no row.</summary>
    private void Show(BattleSkillDetailsModel skill, List<string>? described, IModelContainerProvider<Buff> buffs)
    {
        CurrentSkillDetails = skill;
        rows ??= [buffDetailTemplate];
        var found = (described ?? []).Select(buffs.Get).OfType<Buff>().ToList();
        while (rows.Count < found.Count)
            rows.Add(instantiator.Builder(buffDetailTemplate).SetParent(buffDetailTemplate.Transform.Parent).Instantiate()!);
        for (var i = 0; i < rows.Count; i++)
        {
            rows[i].SceneObject.SetActive(i < found.Count);
            if (i < found.Count)
                rows[i].UpdateToBuff(found[i]);
        }
    }
}
