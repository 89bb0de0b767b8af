namespace Nightlore.Engine;

/// <summary>How what is drawn meets what is there.</summary>
public enum Blend
{
    Normal,
    Add,
    Multiply,
    Screen,

    /// <summary>For a layer: keeps what is there only where the layer holds something.</summary>
    Mask,

    /// <summary>Takes away what is there where something is drawn.</summary>
    Erase,

    /// <summary>Shows only on what is there.</summary>
    Inside,

    /// <summary>Replaces what is there, its opacity too.</summary>
    Copy,
}
