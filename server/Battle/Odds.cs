namespace Nightlore.Server;

/// <summary>How likely a team wins, as far as it can be told from what its characters are worth: good enough to find opponents among thousands.</summary>
internal static class Odds
{
    // Both were fitted to fights of players, who train six or fifty, against neighbours just as strong. The strong decide a fight: twice as many of half the worth lose it.
    private const int WeightOfTheStrong = 3;
    private const int Sharpness = 24;

    /// <summary>Of two teams the stronger one mostly wins, however many they are.</summary>
    /// <param name="team">What each character is worth.</param>
    public static double StrengthOf(IEnumerable<long> team) => Math.Pow(team.Sum(static x => Math.Pow(x, WeightOfTheStrong)), 1.0 / WeightOfTheStrong);

    public static double StrengthOf(IEnumerable<KeyValuePair<string, long>> team) => StrengthOf(team.Select(static x => x.Value));

    /// <summary>How strong those are against whom somebody has this chance, above 0 and below 1.</summary>
    public static double StrengthFor(double chance, double own) => own * Math.Pow((1 - chance) / chance, 1.0 / Sharpness);
}
