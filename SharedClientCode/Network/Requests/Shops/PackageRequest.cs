namespace Duskmere;

/// <summary>What the packages hold comes as <see cref="Incidentals.Packages"/>.</summary>
public sealed class PackageRequest : GameRequest
{
    public List<string>? Pkgs { get; set; }
}
