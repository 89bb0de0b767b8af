namespace Duskmere;

/// <summary>Training gives more from class to class.</summary>
public enum PotentialTrainingClass
{
    C,
    B,
    A,
    S,
}
