namespace Duskmere;

public sealed class PhoneVerifyResponse : GameResponse;
