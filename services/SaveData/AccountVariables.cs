using Duskmere;

namespace Nightlore;

/// <summary>
/// What the server keeps for this account by name, beside the game itself: how far the tour is, whom the home screen shows. The save has a copy.
/// </summary>
public sealed class AccountVariables(PlayerSave save, PlayerProfile player, NetworkService network)
{
    private Dictionary<int, SubAccount>? subAccounts;

    public TutorialStatus TutorialStatus => TutorialChapters.Read(Get(ClientVariable.TutorialStatus, "0"));

    public bool IsInitialTutorialDone => TutorialStatus >= TutorialStatus.EndDone;

    /// <summary>The tour of the first evening has begun, and isn't over.</summary>
    public bool IsBeingShownRound => TutorialStatus is >= TutorialStatus.PrologueDone and < TutorialStatus.EndDone;

    /// <summary>True as long as the player has no name yet.</summary>
    public bool CanShowName() => TutorialStatus < TutorialStatus.NameSet && player.CustomName.Length == 0;

    public string Get(ClientVariable variable, string otherwise) => save.Data?.GetClientVariable(variable, otherwise) ?? otherwise;

    public Task<bool> SetAsync(
        ClientVariable variable, string value, bool forceSaveLocal = false,
        ResponseHandling responseHandling = ResponseHandling.BlockInput | ResponseHandling.ShowError) =>
        SetAsync(new() { [variable] = value }, forceSaveLocal, responseHandling);

    /// <summary>Changes them with the server and in the save; false when the server refused.</summary>
    /// <param name="forceSaveLocal">The save changes first, and stays changed even if the server refuses.</param>
    public async Task<bool> SetAsync(
        Dictionary<ClientVariable, string> variables, bool forceSaveLocal = false,
        ResponseHandling responseHandling = ResponseHandling.BlockInput | ResponseHandling.ShowError)
    {
        if (forceSaveLocal)
            await SaveAsync();
        var response = await network.Do(new AccountsRequest { RestoreCode = player.RCode, VariablesShard = player.Shard, Variables = variables })
            .ResponseHandling(responseHandling).FetchAsync<AccountsResponse>();
        var isAccepted = response is { IsErroredOrMaintenance: false };
        if (isAccepted && !forceSaveLocal)
            await SaveAsync();
        return isAccepted;

        Task SaveAsync()
        {
            save.Data?.SetClientVariables(variables);
            return save.WriteAsync();
        }
    }

    /// <summary>Returns the player's accounts by shard; null when the server doesn't answer.</summary>
    public async Task<Dictionary<int, SubAccount>?> GetSubAccountsAsync(ResponseHandling responseHandling = ResponseHandling.None, bool forceRefetch = false)
    {
        if (subAccounts is not null && !forceRefetch)
            return subAccounts;
        var response = await network.Do(new AccountsRequest { RestoreCode = player.RCode }).ResponseHandling(responseHandling).FetchAsync<AccountsResponse>();
        return response is { IsErroredOrMaintenance: false } ? subAccounts = response.SubAccounts : null;
    }
}
