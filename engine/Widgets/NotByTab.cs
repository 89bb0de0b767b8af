namespace Nightlore.Engine;

/// <summary>Marks what Tab skips because another key does the same, such as the area beside a sheet: a click on it closes the sheet, as Escape does.</summary>
public sealed class NotByTab : Component
{
    /// <summary>True to show the hand cursor above it, because it looks like something to press.</summary>
    [Authored] private bool hasHand;

    public bool HasHand => hasHand;
}
