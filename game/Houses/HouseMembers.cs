using Duskmere;

namespace Nightlore;

/// <summary>Somebody at the door.</summary>
public sealed record GuildApplicantViewModel(UserDataIncidental UserData, long TotalPower)
{
    /// <summary>Who is answered next.</summary>
    public bool IsFirst { get; init; }

    public string Name => UserData.CustomName ?? "";
    public string Message => UserData.CustomMessage ?? "";
    public string IconAddress => UserData.IconAddress;
}
