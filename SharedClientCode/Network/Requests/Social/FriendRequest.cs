namespace Duskmere;

/// <summary>Each member that is set is one action.</summary>
public sealed class FriendRequest : GameRequest
{
    public List<string>? Accept { get; set; }
    public List<string>? Remove { get; set; }
    public List<string>? Reject { get; set; }
    public string? Ask { get; set; }
    public bool List { get; set; }

    /// <summary>Only those who can be invited to a raid.</summary>
    public bool ListRaid { get; set; }

    public string? FindID { get; set; }
    public string? FindName { get; set; }
    public int FindShard { get; set; }
}
