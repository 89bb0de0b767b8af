namespace Duskmere;

public sealed class UserCatDataResponse : GameResponse;
