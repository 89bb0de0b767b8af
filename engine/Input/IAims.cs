namespace Nightlore.Engine;

/// <summary>While <see cref="IsAiming"/> is true, the keys select something else, which has its own mark: this object has no ring.</summary>
public interface IAims
{
    bool IsAiming { get; }
}
