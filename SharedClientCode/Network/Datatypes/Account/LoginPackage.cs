namespace Duskmere;

/// <summary>A login bonus to come, and whether it belongs to the track for new players.</summary>
public readonly record struct LoginPackage(string Pkg, bool Beginner);
