namespace Nightlore.Engine;

/// <summary>How a drawing is mixed with the picture below it.</summary>
public enum Blend
{
    Normal,
    Add,
    Multiply,
    Screen,

    /// <summary>For a layer: keeps the picture below only where the layer contains something.</summary>
    Mask,

    /// <summary>Erases the picture below where something is drawn.</summary>
    Erase,

    /// <summary>Draws only where the picture below contains something.</summary>
    Inside,

    /// <summary>Replaces the picture below, including its opacity.</summary>
    Copy,
}
