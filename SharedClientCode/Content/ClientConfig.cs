namespace Duskmere;

/// <summary>Settings for every client, published without a new version of the game.</summary>
public sealed class ClientConfig
{
    public List<WarSchedule>? WarSchedule { get; set; }

    /// <summary>In order of start; each period lasts until the next one begins, the last until the first.</summary>
    public List<WarSchedule>? ClusterWarSchedule { get; set; }

    /// <summary>Languages that the server speaks; players of all others get "en".</summary>
    public List<string>? AllowedLanguages { get; set; }

    public List<string>? AllowedPlatforms { get; set; }
    public int MaxPlayerRank { get; set; }
    public int MaxConquestLevel { get; set; }

    /// <summary>Who can be chosen first.</summary>
    public List<IntroCharacter>? IntroSummonChoices { get; set; }

    /// <summary>Houses offered in the prologue.</summary>
    public List<string>? IntroHouseChoices { get; set; }

    public List<string>? MenuBackgrounds { get; set; }
    public string? MinimumClientVersioniOS { get; set; }
    public string? MinimumClientVersionAndroid { get; set; }
    public string? MinimumClientVersionAndroidPremium { get; set; }
    public List<string>? GuildIcons { get; set; }

    /// <summary>A new value asks every player for consent again.</summary>
    public string? TermsOfServiceKey { get; set; }

    /// <summary>When the guild war opens.</summary>
    public long ClientVersionUTX { get; set; }
}
