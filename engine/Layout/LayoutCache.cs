namespace Nightlore.Engine;

/// <summary>Remembered results of the layout, so that unchanged parts can be skipped.</summary>
internal struct LayoutCache
{
    /// <summary>Number of the last change in the subtree, and of the last one that a whole pass has seen.</summary>
    public int Changed, Seen;

    /// <summary>The rect's size in that pass.</summary>
    public System.Numerics.Vector2 Size;

    /// <summary>Every component that affects the subtree's layout reports its changes.</summary>
    public bool CanSkip;
}

/// <summary>
/// A component that marks its rect whenever the size that it reports would change. If all components do so, the layout skips unchanged subtrees.
/// </summary>
public interface ITellsLayoutChanges;
