namespace Nightlore;

/// <summary>Knows places that come and go.</summary>
public interface IPassingPlaces
{
    /// <returns>Whether the route leads to one that isn't there now. Nobody is sent there.</returns>
    bool IsGone(string route);
}
