using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>The character in training.</summary>
public sealed partial class TrainingService
{
    public MonsterInstanceDetails? TrainingMi { get; set; }

    /// <summary>What the trained character was before its latest change.</summary>
    public MonsterInstanceDetails? PreviousMi { get; set; }

    /// <summary>The trained character at the time when its gain was last shown.</summary>
    public MonsterInstanceDetails? BaseTrainingMi { get; set; }

    /// <param name="mi">None to end the training.</param>
    public void SetCharacterForTraining(MonsterInstanceDetails? mi)
    {
        if (mi is null)
        {
            ClearTraining();
            return;
        }
        if (ReferenceEquals(mi, TrainingMi) || TrainingMi?.ContentsAreEqual(mi) == true)
            return;
        PreviousMi = TrainingMi?.DeepClone() ?? PreviousMi;
        TrainingMi = mi;
        if (BaseTrainingMi?.ModelType != mi.ModelType)
            BaseTrainingMi = mi.DeepClone();
    }

    public void ClearTraining() => TrainingMi = BaseTrainingMi = null;

    public void UpdateBaseTraining() => BaseTrainingMi = PreviousMi?.DeepClone() ?? BaseTrainingMi;

    /// <summary>The trained character as the inventory shows it now; none when the player doesn't own it.</summary>
    public MonsterInstanceDetails? CreateTrainingMonsterDetails() =>
        TrainingMi is { } trained && inventory.TryGetMonster(trained.ModelType, out var owned) ? new(player.Rank, owned, ModelProvider) : null;

    /// <summary>Asks for what the character wears.</summary>
    public static EquipRequest CreateEquipRequestForInstance(MonsterInstance character) => new()
    {
        Mob = character.ModelType,
        PostCard = character.PostCard?.ModelType,
        AccessoryID = character.MainAccessory?.ID,
        SpiritIDs = character.Spirit?.Select(static x => x?.ID!).ToArray(),
        SubAccessoriesIDs = character.SubAccessories?.Select(static x => x?.ID!).ToArray(),
    };
}
