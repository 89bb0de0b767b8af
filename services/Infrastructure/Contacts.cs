using System.Diagnostics;
using Duskmere;

namespace Nightlore;

/// <summary>The contact data of the game's operator, from "legal/Contacts.json". What is empty there isn't offered.</summary>
public sealed record Contacts
{
    private const string Japanese = "ja";

    /// <summary>For questions about an account.</summary>
    public string Email { get; init; } = "";

    /// <summary>Of the profile, up to the name.</summary>
    public string SocialUrl { get; init; } = "";
    public string SocialUsername { get; init; } = "";
    public string SocialJapaneseUsername { get; init; } = "";

    /// <summary>The folder in which the legal texts lie under their names; without it they are read in the game.</summary>
    public string LegalDocuments { get; init; } = "";

    public static Contacts Read() =>
        CommonUtils.Deserialize<Contacts>(File.ReadAllText(Path.Combine(Engine.ContentFolder.Find(), "legal", "Contacts.json"))) ?? new();

    /// <param name="locale">The player's language.</param>
    public string SocialProfileFor(string locale) =>
        SocialUrl.Length == 0 ? "" : SocialUrl + (locale == Japanese && SocialJapaneseUsername.Length > 0 ? SocialJapaneseUsername : SocialUsername);

    public string LegalDocumentFor(string document, string locale) =>
        LegalDocuments.Length == 0 ? "" : $"{LegalDocuments}{document}_{(locale == Japanese ? Japanese : "en")}.txt";

    /// <summary>In the system's browser.</summary>
    public static void Open(string page)
    {
        if (page.StartsWith("https://", StringComparison.Ordinal))
            Process.Start(new ProcessStartInfo(page) { UseShellExecute = true })?.Dispose();
    }
}
