using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// What lets a player in. Credentials, sessions and tokens are signed for a generation, and only the newest one counts: a restore begins the next,
/// so that nobody who was in before stays in.
/// </summary>
public sealed class Access
{
    public int Generation { get; set; }

    public static string CredentialOf(string uid, Call call) => call.Key.Sign(Passes.Credential, CredentialText(uid, GenerationOf(uid, call.World)));

    public static bool IsCredential(string? credential, string uid, Call call) => call.Key.IsSigned(Passes.Credential, CredentialText(uid, GenerationOf(uid, call.World)), credential);

    public static string CreatePass(string purpose, string uid, long until, Call call) => call.Key.CreatePass(purpose, uid, until, GenerationOf(uid, call.World));

    /// <returns>Whose pass it is and until when it is good, or nothing if it lets nobody in.</returns>
    public static (string Uid, long Until)? Read(string purpose, string? pass, World world, WorldKey key) =>
        key.ReadPass(purpose, pass, CommonUtils.UnixTimeSeconds()) is var (uid, until, generation) && generation == GenerationOf(uid, world) ? (uid, until) : null;

    public static void BeginNext(string uid, World world)
    {
        var access = world.Get<Access>(uid);
        access.Generation++;
        world.Store(uid, access);
    }

    private static int GenerationOf(string uid, World world) => world.See<Access>(uid)?.Generation ?? 0;

    /// <summary>Games that were never restored hold a credential for the user id alone.</summary>
    private static string CredentialText(string uid, int generation) => generation == 0 ? uid : $"{uid}.{generation}";
}
