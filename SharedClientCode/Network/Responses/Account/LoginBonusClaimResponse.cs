namespace Duskmere;

public class LoginBonusClaimResponse : GameResponse
{
    public PackagePayout? LoginPayout { get; set; }
    public int ConsecutiveLoginBonuses { get; set; }
}
