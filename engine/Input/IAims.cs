namespace Nightlore.Engine;

/// <summary>While it says so, the keys lead to something else, which has a mark of its own: no ring stands here.</summary>
public interface IAims
{
    bool IsAiming { get; }
}
