namespace Nightlore;

/// <summary>A wish of a screen. One that inherits leaves the decision to the screens below it.</summary>
public enum BooleanStack
{
    Off = 0,
    On = 1,
    Inherit = 2,
}
