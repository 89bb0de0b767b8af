namespace Duskmere;

/// <summary>Who may do what in a guild.</summary>
public static class GuildRoleExtensions
{
    public static bool CanKick(this GuildRole role) => role is GuildRole.GrandMaster;

    public static bool CanUpdateIcon(this GuildRole role) => role is GuildRole.GrandMaster;

    public static bool CanUpdateChainOfCommand(this GuildRole role) => role is GuildRole.GrandMaster;

    public static bool CanPrivateChat(this GuildRole role) => role is GuildRole.GrandMaster or GuildRole.Master or GuildRole.Strategist;

    public static bool CanApprove(this GuildRole role) => role is GuildRole.GrandMaster or GuildRole.Master or GuildRole.Minister;

    public static bool CanGift(this GuildRole role) => role is GuildRole.GrandMaster or GuildRole.Master or GuildRole.Minister;

    public static bool CanWarReorder(this GuildRole role) => role is not (GuildRole.Knight or GuildRole.PendingSync);

    /// <summary>Each flag says whether this setting is changed.</summary>
    public static bool CanUpdateSettings(this GuildRole role, bool minTotalPower, bool autoAccept, bool intro, bool message) => role switch
    {
        GuildRole.GrandMaster or GuildRole.Master => true,
        GuildRole.Strategist => message,
        GuildRole.Minister => minTotalPower || autoAccept || intro,
        _ => false,
    };

    /// <summary>How many members may hold the role; -1 is without limit.</summary>
    public static int MaxOfRole(this GuildRole role) => role switch
    {
        GuildRole.Master => 2,
        GuildRole.GrandMaster or GuildRole.Strategist or GuildRole.Minister => 1,
        _ => -1,
    };
}
