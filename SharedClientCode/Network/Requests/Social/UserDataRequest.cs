namespace Duskmere;

/// <summary>The rows themselves come as <see cref="Incidentals.Users"/>.</summary>
public sealed class UserDataRequest : GameRequest
{
    public List<string>? IDs { get; set; }
    public bool IncludeTotalPowers { get; set; }
    public bool IncludeMobPowers { get; set; }
    public bool IncludeOwnedCharactersCount { get; set; }
}
