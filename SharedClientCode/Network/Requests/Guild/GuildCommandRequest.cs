/*
 * Gathers the guild commands in one request, from applying and joining to gifts and settings. A
 * null text or object and a false flag mean that the command isn't given, so a flag can't express
 * a wish to switch something off.
 */
namespace Duskmere;

/// <summary>Each member that is set is one command.</summary>
public sealed class GuildCommandRequest : GameRequest
{
    public string? GuildApply { get; set; }
    public bool GuildApplicationList { get; set; }
    public string? GuildApplicationApprove { get; set; }
    public string? GuildApplicationReject { get; set; }
    public string? GuildCreateName { get; set; }
    public bool GuildGiftDetails { get; set; }
    public bool GuildGiftSend { get; set; }
    public string? GuildJoin { get; set; }
    public string? GuildKick { get; set; }
    public bool GuildQuit { get; set; }
    public bool GuildLogin { get; set; }

    /// <summary>A guild's name or id.</summary>
    public string? GuildNameSearch { get; set; }

    public bool GuildAutoSearch { get; set; }
    public bool GuildFishAndCatsCheck { get; set; }
    public string? FishCharacter { get; set; }
    public bool GiftsList { get; set; }
    public bool ClaimGifts { get; set; }
    public string? SpotCat { get; set; }
    /// <summary>
    /// Being set makes it a command; inside it, null members keep their present values.
    /// </summary>
    public GuildUpdateSettings? GuildUpdateSettings { get; set; }
    public bool GuildOverthrow { get; set; }
    public bool GuildOverthrowCheck { get; set; }
}
