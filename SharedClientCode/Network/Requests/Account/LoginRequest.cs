/*
 * Identifies the player and device at login. It is throttled, but keeps the base rule that a valid
 * session is required.
 */
namespace Duskmere;

public sealed class LoginRequest : GameRequest
{
    [Secret]
    public string? Clid { get; set; }

    public string? Uid { get; set; }

    [Secret]
    public string? Adid { get; set; }

    public string? Lang { get; set; }
    public string? Bundle { get; set; }
    public string? Version { get; set; }

    public override bool IsThrottled() => true;
}
