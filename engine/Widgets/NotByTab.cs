namespace Nightlore.Engine;

/// <summary>Tab passes over it, because keys have a better way to the same: the area beside a sheet closes it, and so does Escape.</summary>
public sealed class NotByTab : Component
{
    /// <summary>It looks like something to press, and so does the mouse above it.</summary>
    [Authored] private bool hasHand;

    public bool HasHand => hasHand;
}
