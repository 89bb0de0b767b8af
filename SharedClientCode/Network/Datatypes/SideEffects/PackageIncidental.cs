/*
 * Hands over a single package, or null when there is none.
 */
namespace Duskmere;

public sealed class PackageIncidental : Incidental
{
    public Package? Package { get; set; }
}
