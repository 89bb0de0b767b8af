using Autofac;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the training screens need to open: the first of the sample player's characters.</summary>
internal static class SampleTraining
{
    public static object?[] Own(IComponentContext services) => [services.Resolve<PlayerProfile>().Uid, Details(services).ModelType, null];

    public static object?[] Shown(IComponentContext services) => [Details(services)];

    public static MonsterInstanceDetails Details(IComponentContext services)
    {
        var (player, catalogue) = (services.Resolve<PlayerProfile>(), services.Resolve<IModelMultiContainerProvider>());
        return services.Resolve<INLInventoryProvider>().GetMonsters().Select(x => new MonsterInstanceDetails(player.Rank, x, catalogue))
            .First(static x => x.ModelType == "CharDukAcademy");
    }
}

[Gallery("LevelUp", "Screens")]
public sealed class LevelUpPage() : ScreenPage("LevelUp", SampleTraining.Own);

[Gallery("Awakening", "Screens")]
public sealed class AwakeningPage() : ScreenPage("Awakening", SampleTraining.Own);

[Gallery("Potential", "Screens")]
public sealed class PotentialPage() : ScreenPage("Potential", SampleTraining.Own);

[Gallery("CharacterDetails", "Screens")]
public sealed class CharacterDetailsPage() : ScreenPage("CharacterDetails", SampleTraining.Shown);

[Gallery("CharacterSkills", "Screens")]
public sealed class CharacterSkillsPage() : ScreenPage("CharacterSkills", SampleTraining.Shown);

[Gallery("SetBonusInfo", "Screens")]
public sealed class SetBonusInfoPage() : ScreenPage("SetBonusInfo", static _ => [new SetModel("Dragon", 3)]);

[Gallery("TrainingViewOnly", "Screens")]
public sealed class TrainingViewOnlyPage() : ScreenPage("TrainingViewOnly", SampleTraining.Own);

[Gallery("TrainingViewOnlyOthers", "Screens")]
public sealed class TrainingViewOnlyOthersPage() : ScreenPage("TrainingViewOnlyOthers", SampleTraining.Own);

[Gallery("TrainingReadOnly", "Screens")]
public sealed class TrainingReadOnlyPage() : ScreenPage("TrainingReadOnly", SampleTraining.Own);

[Gallery("PowerUp", "Screens")]
public sealed class PowerUpPage() : ScreenPage("PowerUp", static x => [SampleTraining.Details(x), 1_234L, false]);
