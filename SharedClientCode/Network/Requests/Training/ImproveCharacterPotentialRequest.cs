namespace Duskmere;

public sealed class ImproveCharacterPotentialRequest : ImproveCharacterRequest
{
    public PotentialTrainingClass TrainingClass { get; set; }
    public int PotentialToAdd { get; set; } = Tables.POTENTIAL_POTION_COST;
}
