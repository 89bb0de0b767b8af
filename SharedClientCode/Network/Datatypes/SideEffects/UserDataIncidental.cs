/*
 * Holds a player's profile and settings as plain values, and derives the portrait from them.
 * IconAddress builds on Icon, which builds on Favorite, so a new Favorite shows in both at once.
 */
using System.Text.Json.Serialization;

namespace Duskmere;

/// <summary>A player's profile.</summary>
public sealed class UserDataIncidental : Incidental
{
    public string? Uid { get; set; }
    public long Exp { get; set; }
    public string? CustomName { get; set; }
    public string? CustomMessage { get; set; }
    public long NextFish { get; set; }
    public string? Gid { get; set; }
    public int BirthMonth { get; set; }
    public int BirthDay { get; set; }

    /// <summary>What the characters in the stories call the player.</summary>
    public string? PrivateName { get; set; }

    /// <summary>The character on the player's portrait.</summary>
    public string? Favorite { get; set; }

    public float XpBonus { get; set; }
    public long LastLogin { get; set; }
    public int Shard { get; set; }
    public bool BlockEarthquakes { get; set; }
    public bool BlockSSRGet { get; set; }
    public Dictionary<NotificationType, bool>? PushBlocks { get; set; }
    public long Created { get; set; }

    /// <summary>
    /// Computed on each read and kept out of the JSON. Only null falls back to the default; an
    /// empty Favorite is used as it is.
    /// </summary>
    [JsonIgnore]
    public string Icon => Favorite ?? Constants.DEFAULT_FAVORITE;

    /// <summary>
    /// A Favorite of "Mika" gives "Thumbnails/Mika.png[Square]".
    /// </summary>
    [JsonIgnore]
    public string IconAddress => $"Thumbnails/{Icon}.png[Square]";
}
