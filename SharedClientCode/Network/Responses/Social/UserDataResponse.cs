namespace Duskmere;

/// <summary>Everything by user id.</summary>
public sealed class UserDataResponse : GameResponse
{
    public Dictionary<string, long>? TotalPowers { get; set; }

    /// <summary>Then by character.</summary>
    public Dictionary<string, Dictionary<string, long>>? MobPowers { get; set; }

    public Dictionary<string, int>? OwnedCharactersCount { get; set; }
}
