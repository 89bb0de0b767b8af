namespace Duskmere;

/// <summary>Fetched with GET from the cache server, so the war travels in a header.</summary>
public sealed class WarCacheRequest : GameRequest
{
    public const string InstanceHeader = "instance";

    public string? Instance { get; set; }

    public override bool RequireValidation() => false;

    public override void PopulateFromRestRequest(Dictionary<string, string> headers, Dictionary<string, string> queryStringParams) =>
        Instance = headers.GetValueOrDefault(InstanceHeader);
}
