namespace Duskmere;

/// <summary>The rows come as <see cref="Incidentals.Mailbox"/>.</summary>
public sealed class MailboxRequest : GameRequest
{
    /// <summary>To be claimed.</summary>
    public List<string>? MailIDs { get; set; }

    public bool List { get; set; }
}
