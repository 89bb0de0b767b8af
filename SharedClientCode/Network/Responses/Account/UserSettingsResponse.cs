namespace Duskmere;

public sealed class UserSettingsResponse : GameResponse
{
    public PackagePayout? Payout { get; set; }
    public HashSet<string>? OwnedFavorites { get; set; }
}
