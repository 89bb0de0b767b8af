namespace Duskmere;

/// <summary>
/// General stocks that replace a specific one: a general hammer for any hammer, a general brush for any postcard's.
/// The specific one is always used up first.
/// </summary>
public static class SharedStock
{
    public const string MaestroBrush = nameof(ImproveItemName.MaestroBrush);

    public static bool IsSpecificHammer(string? ticket) => ticket is Constants.HAMMER_BROC_SSR or Constants.HAMMER_PERF_SSR
        or Constants.HAMMER_EAR_SSR or Constants.HAMMER_NECK_SSR or Constants.HAMMER_RING_SSR;
}
