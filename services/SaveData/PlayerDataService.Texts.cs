using SmartFormat.Core.Extensions;

namespace Nightlore;

/// <summary>Lets localized texts name the player: "{PlayerData.PlayerName}". The formatter keeps names from styling anything.</summary>
public sealed partial class PlayerDataService
{
    private bool DataStore_TryGetValue(ISelectorInfo selector)
    {
        object? value = selector.SelectorText == "PlayerData" ? this : selector.CurrentValue is not PlayerDataService player ? null
            : selector.SelectorText switch
            {
                "Rank" => player.Rank,
                "TotalPower" => player.TotalPower,
                "FirstName" or "PlayerName" => player.PrivateName,
                "AccountName" => player.CustomName,
                _ => null,
            };
        selector.Result = value ?? "";
        return value is not null;
    }
}
