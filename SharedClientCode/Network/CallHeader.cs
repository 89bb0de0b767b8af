namespace Duskmere;

/// <summary>
/// Names one call on all its tries, so that the server answers a repetition without doing the work again. Without it nothing is remembered.
/// </summary>
public static class CallHeader
{
    public const string Name = "Call";
}
