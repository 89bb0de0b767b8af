namespace Nightlore.Server;

/// <summary>Ends a call for a reason that the player is told. Nothing that the call has changed remains.</summary>
/// <param name="key">One of the texts of <see cref="Duskmere.APIExceptionConstants"/>.</param>
public sealed class Refusal(string key, params object[] arguments) : Exception(key)
{
    public string Key { get; } = key;
    public object[] Arguments { get; } = arguments;
}
