namespace Duskmere;

public sealed class FriendResponse : GameResponse
{
    public Dictionary<string, long>? TotalPowers { get; set; }
    public List<string>? FoundUsers { get; set; }

    /// <summary>Whom the player has asked and who hasn't answered yet.</summary>
    public HashSet<string>? Asked { get; set; }
    public Dictionary<string, string>? GidToName { get; set; }
}
