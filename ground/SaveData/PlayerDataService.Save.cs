using Duskmere;

namespace Nightlore;

/// <summary>The local save, as features write and read it.</summary>
public sealed partial class PlayerDataService
{
    public const string RESTORE_CODE_PLAYERPREFS_KEY = "RestoreCode";

    /// <summary>None until the start has found or made an account.</summary>
    public LocalSaveData? LocalSaveData => save?.Data;

    public Task SaveLocalData() => save.WriteAsync();

    /// <summary>Drops what was not written. When the file can't be read, the game goes on with what it has.</summary>
    public Task ReloadLocalSaveData() => save.ReloadAsync();

    /// <summary>Keeps the restore code in three more places, each of which brings the account back when the save is lost.</summary>
    public Task SaveRestoreFailSafe() => save.KeepCodeAsync();

    public Task OverwriteSaveDataFromRestoreAsync(RestoreResponse response, string? code) =>
        OverwriteSaveDataFromRestoreAsync(response.Clid, response.Uid, code, response.ClientVariables);

    /// <summary>Goes over to another account. The former save is kept beside the new one.</summary>
    public Task OverwriteSaveDataFromRestoreAsync(string? credential, string? uid, string? code, Dictionary<ClientVariable, string>? variables) =>
        save.TakeRestoredAsync(credential, uid, code, variables);

    /// <summary>Forgets the account on this device. Its code stays in the file and the cloud.</summary>
    public void DeleteLocalData() => save.Delete();
}
