namespace Nightlore.Engine;

/// <summary>A list with perhaps hundreds of rows, which are reached by the arrow keys.</summary>
public interface IPassedByTab
{
    /// <summary>Whether the list has more rows than are visible: then Tab skips the rest of them.</summary>
    bool IsPassed { get; }
}
