namespace Nightlore;

/// <summary>What this copy of the game is.</summary>
public sealed class ApplicationInfo
{
    public string Version { get; set; } = "1.0.0";

    /// <summary>Tells the editions apart.</summary>
    public string Identifier { get; set; } = "nightlore";
    public string PremiumIdentifier { get; init; } = "nightlore.premium";

    /// <summary>False in what "dotnet publish" makes for others.</summary>
    public bool IsDevelopment { get; init; } =
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>False keeps the log silent from the first step of the start on.</summary>
    public bool WritesLog { get; set; } = true;
    public bool IsPremium => Identifier == PremiumIdentifier;

    /// <summary>Where a newer version is found; empty where the game comes without a store.</summary>
    public string StorePage { get; set; } = "";

    public void OpenStorePage() => Contacts.Open(StorePage);
}
