/*
 * Reports a guild's data after a call and derives a few values from it for the client. The derived
 * properties are computed at each read from Xp, GuildType and Icon, and are kept out of JSON.
 */
using System.Text.Json.Serialization;
using Brindle;

namespace Duskmere;

public sealed class GuildIncidental : Incidental
{
    public string? Gid { get; set; }
    public string? Name { get; set; }
    public string? LeaderName { get; set; }

    /// <summary>User id of the next leader.</summary>
    public string? Heir { get; set; }

    /// <summary>By user id.</summary>
    public Dictionary<string, GuildMemberDataClient>? Members { get; set; }

    public GuildType GuildType { get; set; }
    public long TotalPowerMin { get; set; }
    public string? Message { get; set; }
    public long MessageLastChange { get; set; }
    public string? Intro { get; set; }
    public string? Icon { get; set; }
    public int MemberCount { get; set; }

    /// <summary>Only sent when asked for.</summary>
    public long? Xp { get; set; }

    /// <summary>
    /// Null when no role is given, which keeps that apart from the role numbered 0.
    /// </summary>
    public GuildRole? OverthrowRole { get; set; }

    /// <summary>
    /// Without Xp this is the limit for 0 experience, so it only fits the guild if Xp was asked
    /// for.
    /// </summary>
    [JsonIgnore]
    public int GuildMaxMembers => Tables.GuildMemberLimitForXp(Xp ?? 0);

    /// <summary>
    /// Follows from the type alone: Closed needs approval, other types don't.
    /// </summary>
    [JsonIgnore]
    public bool ApprovalNeeded => GuildType == GuildType.Closed;

    /// <summary>
    /// Goes through GetIcon, so a guild without an icon gets the address of the default one.
    /// </summary>
    [JsonIgnore]
    public string IconAddress => ModelIconExtensions.GuildIconAddress(GetIcon());

    /// <summary>
    /// Only null falls back to the default; an empty text is returned as it is. Being a method, it
    /// needs no JsonIgnore.
    /// </summary>
    public string GetIcon() => Icon ?? Constants.GUILD_DEFAULT_ICON;
}
