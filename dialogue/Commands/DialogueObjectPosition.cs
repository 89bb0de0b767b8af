using Nightlore.Engine;

namespace Nightlore;

public enum DialoguePositionSlot
{
    Left = -1,
    Center = 0,
    Right = 1,
}

/// <summary>Where an object stands on the stage.</summary>
public record struct DialogueObjectPosition
{
    public static readonly DialogueObjectPosition Default = new() { Scale = -1 };
    public static readonly DialogueObjectPosition Hidden = Default with { Cleared = true };

    public bool IsCloseUp { get; set; }

    /// <summary>A negative one leaves the choice to the object's template.</summary>
    public float Scale { get; set; }

    public DialoguePositionSlot Slot { get; set; }

    /// <summary>Out of sight, beside its slot.</summary>
    public bool Cleared { get; set; }

    /// <summary>Sideways, in units of the stage.</summary>
    public float Offset { get; set; }

    public readonly bool IsPositionChange(DialogueObjectPosition lastPosition) => this != lastPosition;
}

public record struct DialogueObjectMovement
{
    public DialogueObjectPosition Destination { get; set; }

    /// <summary>In seconds.</summary>
    public float Duration { get; set; }

    /// <summary>Applied one after the other.</summary>
    public List<Maths.Easing.EasingFunction>? Easing { get; set; }
}
