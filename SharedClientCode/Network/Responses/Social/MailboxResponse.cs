namespace Duskmere;

public sealed class MailboxResponse : GameResponse;
