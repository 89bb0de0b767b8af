namespace Duskmere;

/// <summary>A bundle that the content names, so that rewards and prices can refer to it.</summary>
public sealed class Package : PackagePayout
{
    /// <summary>Packages that are part of this one.</summary>
    public List<string>? Include { get; set; }

    /// <summary>Whoever gets the package uses this up.</summary>
    public string? OtrId { get; set; }
}
