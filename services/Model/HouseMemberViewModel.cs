/*
 * Turns a server reply about users into the rows of a house's member list. ListOf keeps the users
 * whose Uid is among the house's members, drops repeats, joins each with the member record and
 * total power, and sorts them. Login times are reckoned once, in seconds, against the moment
 * passed in, and the three ShowLastLogin flags divide them so that just one is true.
 */
using Duskmere;

namespace Nightlore;

/// <summary>A member of a house, as rows show them.</summary>
public sealed class HouseMemberViewModel(UserDataIncidental user, GuildMemberDataClient? member, long power, long now)
{
    private const long SecondsPerHour = 3600;

    public UserDataIncidental UserData { get; } = user;
    /// <summary>
    /// Without a member record the row counts as a Knight.
    /// </summary>
    public GuildMemberDataClient GuildMemberData { get; } = member ?? new() { Role = GuildRole.Knight };
    public long TotalPower { get; } = power;
    /// <summary>
    /// A login later than now gives 0. Parts of an hour are dropped: 5400 seconds give 1.
    /// </summary>
    public long LastLoginHours { get; } = Math.Max(0, now - user.LastLogin) / SecondsPerHour;
    /// <summary>
    /// Held at 7, so 7 means a week or more.
    /// </summary>
    public long LastLoginDays { get; } = Math.Min(Math.Max(0, now - user.LastLogin) / Constants.SECONDS_IN_DAY, 7);

    public bool ShowLastLoginLessThanHour => LastLoginHours < 1;
    public bool ShowLastLoginMoreThanHour => LastLoginHours >= 1 && LastLoginDays < 1;
    public bool ShowLastLoginMoreThanDay => LastLoginDays > 0;
    public string Name => UserData.CustomName ?? "";
    public string IconAddress => UserData.IconAddress;
    public GuildRole Role => GuildMemberData.Role;
    public string RoleKey => RoleKeyOf(Role);

    /// <summary>Whether the player may remove the member; set by the list.</summary>
    public bool CanBeRemoved { get; init; }

    /// <summary>An equal row, which makes its list show it anew.</summary>
    public HouseMemberViewModel Copy() => new(UserData, GuildMemberData, TotalPower, now);

    /// <summary>
    /// PendingSync reads as "HouseRoleKnight", like a plain member.
    /// </summary>
    public static string RoleKeyOf(GuildRole role) => "HouseRole" + (role == GuildRole.PendingSync ? GuildRole.Knight : role);

    /// <summary>The members with their power, the strongest first.</summary>
    public static List<HouseMemberViewModel> ListOf(
        UserDataResponse reply, GuildIncidental house, long now, Func<UserDataIncidental, bool>? canBeRemoved = null) =>
        [.. (reply.Incidentals.Users ?? []).Where(x => house.Members!.ContainsKey(x.Uid!)).DistinctBy(static x => x.Uid)
            .Select(x => new HouseMemberViewModel(x, house.Members!.GetValueOrDefault(x.Uid!), reply.TotalPowers?.GetValueOrDefault(x.Uid!) ?? 0,
                now) { CanBeRemoved = canBeRemoved?.Invoke(x) == true })
            .OrderByDescending(static x => x.TotalPower)];
}
