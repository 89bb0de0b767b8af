namespace Duskmere;

/// <summary>Found by the client and shown like a refusal of the server.</summary>
public sealed class APIClientException(string code, string messageKey, List<object>? args = null) : Exception(code)
{
    public string Code { get; } = code;

    public string MessageKey { get; } = messageKey;

    public List<object>? Args { get; } = args;
}
