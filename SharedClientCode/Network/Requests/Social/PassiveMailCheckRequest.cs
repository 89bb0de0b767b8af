namespace Duskmere;

/// <summary>Asks in the background; new mail comes as <see cref="Incidentals.Mailbox"/>.</summary>
public sealed class PassiveMailCheckRequest : GameRequest;
