namespace Nightlore;

/// <summary>A setting of a screen. "Inherit" takes the setting of the screens below.</summary>
public enum BooleanStack
{
    Off = 0,
    On = 1,
    Inherit = 2,
}
