namespace Duskmere;

public sealed class FriendResponse : GameResponse
{
    public Dictionary<string, long>? TotalPowers { get; set; }
    public List<string>? FoundUsers { get; set; }
    public Dictionary<string, string>? GidToName { get; set; }
}
