using System.Text.Json;
using System.Text.Json.Serialization;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The local save on disk, and the places from which a lost account comes back.</summary>
public sealed partial class PlayerDataService
{
    public const string RESTORE_CODE_PLAYERPREFS_KEY = "RestoreCode";

    private const string SaveFile = "save.json";
    private const string BackupFile = "save.json.backup";
    private const string BrokenFile = "save.json.broken";
    private const string RestoreFile = "restore";
    private const int RestoreCodeLength = 12;

    /// <summary>A story that divides by zero leaves a value that is no number; the save must be written all the same.</summary>
    private static readonly JsonSerializerOptions saveOptions = new(CommonUtils.CreateOption_DontIgnoreDefaultProperties())
    {
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
    };

    private readonly FrameTaskSemaphoreSlim saveLocalDataSemaphore = new();
    private string? lastReadable;
    private string? newest;
    private int saveRequests;
    private int savesWritten;

    private Preferences Preferences => host.Part<Preferences>();

    /// <summary>
    /// Writes the whole save as it is now. Calls that wait together are served by one write, that of the newest state, so that an
    /// older one never replaces it.
    /// </summary>
    public async Task SaveLocalData()
    {
        var request = ++saveRequests;
        newest = string.IsNullOrEmpty(Uid) ? null : CommonUtils.Serialize(LocalSaveData!, saveOptions);
        await saveLocalDataSemaphore.WaitAsync();
        try
        {
            if (savesWritten >= request)
                return;
            if (newest is not { } text || string.IsNullOrEmpty(Uid))
            {
                logger.LogError("Save", "Tried to save whilst LocalSaveData was empty");
                return;
            }
            var covered = saveRequests;
            if (lastReadable is { } former)
            {
                await fileService.WriteAllTextAsync(fileService.AbsolutePath(BackupFile), former);
                lastReadable = null;
            }
            await fileService.WriteAllTextAsync(fileService.AbsolutePath(SaveFile), text);
            savesWritten = covered;
        }
        finally
        {
            saveLocalDataSemaphore.Release();
        }
    }

    /// <summary>Drops what was not written. When the file can't be read, the game goes on with what it has.</summary>
    public async Task ReloadLocalSaveData()
    {
        await saveLocalDataSemaphore.WaitAsync();
        try
        {
            var path = fileService.AbsolutePath(SaveFile);
            if (fileService.Exists(path) && Read(await fileService.ReadAllTextAsync(path)) is { Uid.Length: > 0 } save)
            {
                save.AddMissingParts();
                LocalSaveData = save;
            }
            else
            {
                logger.LogError("Load", "The save can't be read again, so its state in memory stays");
            }
        }
        finally
        {
            saveLocalDataSemaphore.Release();
        }
    }

    /// <summary>Keeps the restore code in three more places, each of which brings the account back when the save is lost.</summary>
    public async Task SaveRestoreFailSafe()
    {
        if (RCode is not { } code)
            return;
        await fileService.WriteAllTextAsync(fileService.AbsolutePath(RestoreFile), code);
        Preferences.SetString(RESTORE_CODE_PLAYERPREFS_KEY, code);
        await cloudSaveService.SetCloudSaveAsync(code);
    }

    public Task OverwriteSaveDataFromRestoreAsync(RestoreResponse response, string? code) =>
        OverwriteSaveDataFromRestoreAsync(response.Clid, response.Uid, code, response.ClientVariables);

    /// <summary>Goes over to another account. What belongs to the device stays: settings, language, and what was seen.</summary>
    public async Task OverwriteSaveDataFromRestoreAsync(string? credential, string? uid, string? code, Dictionary<ClientVariable, string>? variables)
    {
        var former = LocalSaveData ?? throw new InvalidOperationException("Only a loaded save can be given to another account.");
        if (uid != former.Uid)
            ForgetBackup();
        var save = LocalSaveData = new()
        {
            Uid = uid,
            Clid = credential,
            Rcode = code,
            GameSettings = former.GameSettings,
            SummonSeenStopUTX = former.SummonSeenStopUTX,
            StorySeenStopUTX = former.StorySeenStopUTX,
            ClusterInvitation = former.ClusterInvitation,
            CW_Bracket = former.CW_Bracket,
        };
        save.AddMissingParts();
        save.GameSettings!.AskAgain();
        save.SetClientVariables(variables);
        ForgetPreferences();
        await SaveLocalData();
    }

    /// <summary>Forgets the account on this device. Its code stays in the file and the cloud.</summary>
    public void DeleteLocalData()
    {
        ForgetBackup();
        DeleteFile(SaveFile);
        DeleteFile(BrokenFile);
        LocalSaveData = null;
        Preferences.DeleteAll();
    }

    private async Task SaveNewAccountAsync(LocalSaveData save)
    {
        ForgetBackup();
        LocalSaveData = save;
        await SaveLocalData();
        await SaveRestoreFailSafe();
    }

    /// <summary>When the account changes: a damaged save must not bring the former one back.</summary>
    private void ForgetBackup()
    {
        lastReadable = null;
        DeleteFile(BackupFile);
    }

    private void DeleteFile(string name)
    {
        var path = fileService.AbsolutePath(name);
        if (fileService.Exists(path))
            fileService.Delete(path);
    }

    /// <summary>None without account: such a save is as good as a damaged one.</summary>
    private async Task<LocalSaveData?> LoadLocalSaveData()
    {
        var path = fileService.AbsolutePath(SaveFile);
        if (!fileService.Exists(path))
            return null;
        var text = await fileService.ReadAllTextAsync(path);
        if (Read(text) is { Uid.Length: > 0 } save)
        {
            lastReadable = text;
            return save;
        }

        // Kept aside before anything is written in its place: a person may still read what the game can't.
        if (!string.IsNullOrEmpty(text))
            await fileService.WriteAllTextAsync(fileService.AbsolutePath(BrokenFile), text);
        var backup = fileService.AbsolutePath(BackupFile);
        if (!fileService.Exists(backup) || Read(text = await fileService.ReadAllTextAsync(backup)) is not { Uid.Length: > 0 } former)
            return null;
        await fileService.WriteAllTextAsync(path, text);
        return former;
    }

    private LocalSaveData? Read(string text)
    {
        if (string.IsNullOrEmpty(text))
        {
            logger.LogError("Load", "Save data was null or length of 0 despite the file existing");
            return null;
        }
        try
        {
            return CommonUtils.Deserialize<LocalSaveData>(text, saveOptions);
        }
        catch (JsonException e)
        {
            logger.LogError("Load", $"Failed to deserialize save data {e.Message}");
            return null;
        }
    }

    private async Task<string?> LoadRestoreFailSafe()
    {
        var path = fileService.AbsolutePath(RestoreFile);
        var code = fileService.Exists(path) ? await fileService.ReadAllTextAsync(path) : null;
        if (code?.Length != RestoreCodeLength)
            code = Preferences.GetString(RESTORE_CODE_PLAYERPREFS_KEY);
        if (code.Length != RestoreCodeLength)
            code = await cloudSaveService.GetCloudSaveAsync();
        return code?.Length == RestoreCodeLength ? code : null;
    }

    private void ForgetPreferences()
    {
        const string Locale = "selected-locale", Prompt = "NotificationPromptInitial";
        var (locale, wasPrompted) = (Preferences.GetString(Locale), Preferences.HasKey(Prompt));
        Preferences.DeleteAll();
        Preferences.SetInt(jsonInvalidationService.ClientConfig.TermsOfServiceKey ?? "tos", 1);
        if (locale.Length > 0)
            Preferences.SetString(Locale, locale);
        if (wasPrompted)
            Preferences.SetInt(Prompt, 1);
    }
}
