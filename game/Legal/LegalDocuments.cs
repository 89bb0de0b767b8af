namespace Nightlore;

/// <summary>The texts in "content/legal", in the player's language where there is a translation.</summary>
public static class LegalDocuments
{
    public const string TermsOfService = "TOS";
    public const string PrivacyPolicy = "Privacy";
    public const string License = nameof(License);
    public const string Credits = nameof(Credits);

    private const string English = "en";

    public static string Read(string document, string locale)
    {
        var folder = Path.Combine(Engine.ContentFolder.Find(), "legal");
        var own = Path.Combine(folder, $"{document}_{locale}.txt");
        return File.ReadAllText(File.Exists(own) ? own : Path.Combine(folder, $"{document}_{English}.txt")).TrimEnd();
    }
}
