/*
 * Gathers the actions around a raid, from creating and joining to starting and claiming.
 */
namespace Duskmere;

/// <summary>Each member that is set is one action.</summary>
public sealed class RaidRequest : GameRequest
{
    public RaidCreateValues? Create { get; set; }
    /// <summary>
    /// Has the same type as Create, so only the member used tells the two apart.
    /// </summary>
    public RaidCreateValues? UpdateSettings { get; set; }
    public string? JoinName { get; set; }
    public string? JoinID { get; set; }

    /// <summary>
    /// A number, so leading zeros are lost: 0042 becomes 42.
    /// </summary>
    [Secret]
    public int? JoinPassword { get; set; }

    [Secret]
    public string? InvitePassword { get; set; }

    public bool Leave { get; set; }
    public string? Kick { get; set; }
    /// <summary>
    /// Null leaves the state alone, while false takes readiness back.
    /// </summary>
    public bool? Ready { get; set; }
    public bool Start { get; set; }
    public bool Claim { get; set; }
    public bool GetRaids { get; set; }
    public bool Refresh { get; set; }
    public string? Invite { get; set; }
}
