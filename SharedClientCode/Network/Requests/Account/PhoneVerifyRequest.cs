/*
 * Carries a phone number, its code or a wish to delete.
 */
namespace Duskmere;

public sealed class PhoneVerifyRequest : GameRequest
{
    [Secret]
    public string? PhoneNumber { get; set; }

    [Secret]
    public string? VerifyCode { get; set; }

    public bool Delete { get; set; }
}
