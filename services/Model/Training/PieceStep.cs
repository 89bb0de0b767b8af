namespace Nightlore;

/// <summary>What a player can do with a piece of equipment that a character wears.</summary>
public enum PieceStep
{
    Level,
    Rank,
    History,
    Arcane,
    Awakening,
    Gems,
}
