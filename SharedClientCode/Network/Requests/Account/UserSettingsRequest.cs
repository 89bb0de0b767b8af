namespace Duskmere;

/// <summary>Each member that is set is one change.</summary>
public sealed class UserSettingsRequest : GameRequest
{
    public string? NewName { get; set; }
    public string? NewMessage { get; set; }
    public int BirthMonth { get; set; }
    public int BirthDay { get; set; }

    /// <summary>What the characters in the stories call the player.</summary>
    [Secret]
    public string? PrivateName { get; set; }

    public string? ClaimStarter { get; set; }
    public string? NewFavorite { get; set; }
    public bool ListFavorites { get; set; }
    public string? BuyFavorite { get; set; }

    /// <summary>User id of a player.</summary>
    public string? Report { get; set; }

    [Secret]
    public string? SetPhoneNumber { get; set; }

    [Secret]
    public string? ValidatePhoneNumber { get; set; }

    [Secret]
    public string? PushToken { get; set; }

    public string? PushLang { get; set; }
    public bool? BlockEarthquake { get; set; }
    public bool? BlockSSRGet { get; set; }
    public Dictionary<NotificationType, bool>? PushSettings { get; set; }
}
