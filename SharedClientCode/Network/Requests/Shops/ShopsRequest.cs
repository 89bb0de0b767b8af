namespace Duskmere;

public sealed class ShopsRequest : GameRequest;
