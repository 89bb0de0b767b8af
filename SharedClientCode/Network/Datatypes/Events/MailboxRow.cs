namespace Duskmere;

/// <summary>One mail; also a row in lists of rewards.</summary>
public sealed class MailboxRow
{
    public PackagePayout? Payout { get; set; }

    /// <summary>Key of the mail's text.</summary>
    public string? Description { get; set; }

    public List<string>? DescriptionArgs { get; set; }

    /// <summary>The numbers of those arguments that are keys of texts, or several keys with spaces between them. Older mails don't say it.</summary>
    public List<int>? DescriptionKeys { get; set; }
    public string Id { get; set; } = null!;
    public long Utx { get; set; }
}
