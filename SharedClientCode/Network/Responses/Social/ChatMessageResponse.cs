namespace Duskmere;

public sealed class ChatMessageResponse;
