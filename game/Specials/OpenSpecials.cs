/*
 * Reports a route such as Specials?Abc as gone when no special is named exactly Abc; other routes
 * never are.
 */
namespace Nightlore;

/// <summary>Knows which specials are open tonight.</summary>
[GameService]
public sealed class OpenSpecials(SpecialsService specials) : IPassingPlaces
{
    private const string Route = "Specials?";

    public bool IsGone(string route) => route.StartsWith(Route, StringComparison.Ordinal) && !specials.Specials.Exists(x => x.Name == route[Route.Length..]);
}
