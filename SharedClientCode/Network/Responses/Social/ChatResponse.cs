namespace Duskmere;

public sealed class ChatResponse : GameResponse
{
    public string? GroupName { get; set; }
    public Dictionary<string, string>? GroupMembers { get; set; }
    public string? IDCreated { get; set; }
    public HashSet<string>? BlockedUsers { get; set; }
}
