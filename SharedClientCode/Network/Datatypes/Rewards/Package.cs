namespace Duskmere;

/// <summary>A bundle that the content names, so that rewards and prices can refer to it.</summary>
public sealed class Package : PackagePayout
{
    /// <summary>Packages that are part of this one.</summary>
    public List<string>? Include { get; set; }

    /// <summary>An id that is used up when a player gets the package.</summary>
    public string? OtrId { get; set; }
}
