namespace Duskmere;

public sealed class UserCatDataRequest : GameRequest;
