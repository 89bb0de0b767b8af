namespace Nightlore.Engine;

/// <summary>Holds rows, perhaps hundreds, through which arrows lead.</summary>
public interface IPassedByTab
{
    /// <summary>There are more rows than are seen: Tab goes on behind them.</summary>
    bool IsPassed { get; }
}
