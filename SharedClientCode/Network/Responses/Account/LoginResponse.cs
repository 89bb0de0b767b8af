namespace Duskmere;

public sealed class LoginResponse : LoginBonusClaimResponse
{
    [Secret]
    public string? Session { get; set; }

    public List<ServerNotification>? Notifications { get; set; }
    public List<LoginPackage>? LoginNextSevenPackages { get; set; }
    public bool LoginBeginner { get; set; }
    public int LoginClaimIndex { get; set; }
    public Dictionary<string, NewsClient>? News { get; set; }
    public long ChatMinLastRead { get; set; }
    public bool Deleted { get; set; }
    public bool FullRelog { get; set; }
    public long? EraseAt { get; set; }
    public int ConsecutiveLogins { get; set; }
    public GameReviewPromptStatus? ReviewPromptStatus { get; set; }
    public string? Cluster { get; set; }

    /// <summary>The character whom the player chose on the first evening.</summary>
    public string? Companion { get; set; }
}
