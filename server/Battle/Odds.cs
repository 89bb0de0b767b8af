namespace Nightlore.Server;

/// <summary>How likely a team wins, told from what its characters are worth: to fight on trial for everybody who looks would be most of the server's work.</summary>
internal static class Odds
{
    // Both were fitted to some 8,000 fights between neighbours. The strong decide a fight: twice as many of half the worth lose it.
    private const int WeightOfTheStrong = 4;
    private const int Sharpness = 14;

    /// <param name="own">What each character is worth.</param>
    /// <returns>0 for whoever has nobody to fight with.</returns>
    public static float Of(IReadOnlyCollection<KeyValuePair<string, long>> own, IReadOnlyCollection<KeyValuePair<string, long>> theirs) =>
        own.Count == 0 || theirs.Count == 0 ? 0 : (float)(1 / (1 + Math.Pow(StrengthOf(theirs) / StrengthOf(own), Sharpness)));

    private static double StrengthOf(IEnumerable<KeyValuePair<string, long>> team) => Math.Pow(team.Sum(static x => Math.Pow(x.Value, WeightOfTheStrong)), 1.0 / WeightOfTheStrong);
}
