namespace Duskmere;

public sealed class MaintenanceInfo
{
    public const string MAINTENANCE_S3_FILE = "Maintenance.json";
    public const string MAINTENANCE_CACHE_KEY = "Maintenance";

    public long EndUtx { get; set; }
    public string? LocKey { get; set; }

    /// <summary>Texts by language, in place of the key's.</summary>
    public Dictionary<string, string>? LanguageOverrides { get; set; }
}
