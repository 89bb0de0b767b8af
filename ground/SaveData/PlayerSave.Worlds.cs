using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The accounts that this device has had, and their restore codes. Each belongs to one world, and no other one is shown what opens it:
/// several worlds may answer at one address in turn. Where a world isn't known, as in files of earlier versions, the present account is tried.
/// </summary>
public sealed partial class PlayerSave
{
    private readonly WorldAddress world = Host.Current.Part<WorldAddress>();
    private readonly WorldFolders folders = Host.Current.Part<WorldFolders>();

    /// <summary>Whether the present account may be in the world that answers.</summary>
    public bool IsAtHome => Data is { } data && MayBelongHere(data.World);

    /// <summary>
    /// The ways back to an account in this world: that of the save itself, then those in the other places, and at last those of accounts that were put aside here.
    /// One wrong letter in one of them loses nothing.
    /// </summary>
    /// <param name="withUnknown">Also those of accounts that were put aside without a world, as by earlier versions. They may belong to another one, so the player decides.</param>
    public async IAsyncEnumerable<string> FindCodesAsync(bool withUnknown = false)
    {
        var former = await ReadFormerCodesAsync();
        // A code that was kept without its world may be known from a save.
        var found = former.Append(OwnCode).OfType<KeptCode>().Where(x => !MayBelongHere(x.World)).Select(static x => x.Code).ToHashSet();
        await foreach (var code in ReadCodesAsync())
        {
            if (MayBelongHere(code.World) && found.Add(code.Code))
                yield return code.Code;
        }
        foreach (var code in former)
        {
            if (world.WorldId is { } id && (code.World == id || (withUnknown && code.World is null)) && found.Add(code.Code))
                yield return code.Code;
        }
    }

    /// <summary>Keeps the restore code in three more places, each of which brings the account back when the save is lost. One that can't be written is only logged.</summary>
    public async Task KeepCodeAsync()
    {
        if (OwnCode is not { } code)
            return;
        try
        {
            await files.WriteAllTextAsync(files.AbsolutePath(RestoreFile), code.Text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.LogError("Save", $"The restore code can't be kept: {e.Message}");
        }
        preferences.SetString(RestoreCodeKey, code.Text);
        await KeepCodeInCloudAsync();
    }

    public Task KeepCodeInCloudAsync() => cloud.SetCloudSaveAsync(OwnCode?.Text);

    /// <summary>The save of an earlier version learns its world once that has let the player in.</summary>
    public async Task SettleAsync()
    {
        if (Data is not { World: null } data || world.WorldId is null)
            return;
        try
        {
            data.World = world.WorldId;
            await KeepOtherCodesAsync(data);
            await KeepCodeAsync();
            await WriteAsync();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            data.World = null;
            logger.LogError("Save", $"The save doesn't know its world yet: {e.Message}");
        }
    }

    /// <summary>Brings back the account that this device last had in the world that answers. False if it had none.</summary>
    public async Task<bool> ReturnAsync()
    {
        if ((await ReadFormerAsync(OwnFolder)).Find(x => x.Save.World == world.WorldId).Save is not { } former)
            return false;
        await MoveToAsync(former);
        return true;
    }

    /// <summary>An account in this world that the player has used at another address only.</summary>
    public async Task<LocalSaveData?> FindElsewhereAsync()
    {
        if (world.WorldId is not { } id)
            return null;
        var here = (await ReadFormerAsync(OwnFolder)).Select(static x => x.Save.Uid).Append(Data?.Uid).ToHashSet();
        foreach (var folder in folders.Others.OrderByDescending(static x => File.GetLastWriteTimeUtc(Path.Combine(x, SaveFile))))
        {
            var saves = (await ReadFormerAsync(folder)).Select(static x => x.Save).Prepend(await ReadSaveAsync(Path.Combine(folder, SaveFile)));
            if (saves.FirstOrDefault(x => x?.World == id && !here.Contains(x.Uid)) is { } known)
                return known;
        }
        return null;
    }

    /// <summary>Takes over an account as this device has kept it.</summary>
    public async Task MoveToAsync(LocalSaveData kept)
    {
        await MoveToAsync(kept, isNew: false);
        await KeepCodeAsync();
    }

    private KeptCode? OwnCode => KeptCode.Read(Data?.Rcode) is { } code ? code with { World = Data?.World } : null;

    private string OwnFolder => Path.GetDirectoryName(files.AbsolutePath(SaveFile))!;

    private bool MayBelongHere(string? home) => IsSame(home, world.WorldId);

    /// <summary>Also where one of them isn't known.</summary>
    private static bool IsSame(string? world, string? other) => world is null || other is null || world == other;

    /// <summary>Keeps copies of the former save and of every other restore code, because their files are about to be overwritten and may open an account.</summary>
    private async Task KeepFormerAsync(LocalSaveData next)
    {
        if (Data is { } former)
        {
            former.LeftAt = Clock.Current.GetUtcNow().ToUnixTimeMilliseconds();
            await KeepAsync((await FindFormerAsync(former.Uid, former.World)).Path, CommonUtils.Serialize(former, format));
        }
        await KeepOtherCodesAsync(next);
    }

    private async Task KeepOtherCodesAsync(LocalSaveData next)
    {
        var kept = (await ReadFormerCodesAsync()).Select(static x => x.Code).Append(next.Rcode).Append(Data?.Rcode).ToHashSet();
        await foreach (var code in ReadCodesAsync())
        {
            if (kept.Add(code.Code))
                await KeepAsync(FreePath(RestoreFile), code.Text);
        }
    }

    private async Task KeepAsync(string path, string text)
    {
        await files.WriteAllTextAsync(path, text);
        logger.Log("Save", $"The former account is kept as {Path.GetFileName(path)}");
    }

    /// <summary>Of the present account, whatever world they belong to.</summary>
    private async IAsyncEnumerable<KeptCode> ReadCodesAsync()
    {
        Func<Task<string?>>[] places = [() => ReadTextAsync(files.AbsolutePath(RestoreFile)), () => Task.FromResult<string?>(preferences.GetString(RestoreCodeKey)), cloud.GetCloudSaveAsync];
        if (OwnCode is { } own)
            yield return own;
        foreach (var read in places)
        {
            if (KeptCode.Read(await read()) is { } code)
                yield return code;
        }
    }

    private async Task<List<KeptCode>> ReadFormerCodesAsync()
    {
        var codes = (await ReadFormerAsync(OwnFolder)).Select(static x => KeptCode.Read(x.Save.Rcode) is { } code ? code with { World = x.Save.World } : null).ToList();
        foreach (var path in FormerFiles(OwnFolder, RestoreFile))
            codes.Add(KeptCode.Read(await ReadTextAsync(path)));
        return [.. codes.OfType<KeptCode>()];
    }

    /// <summary>What this device keeps of an account that had been here, and where; else the first free place.</summary>
    private async Task<(string Path, LocalSaveData? Save)> FindFormerAsync(string? uid, string? home) =>
        (await ReadFormerAsync(OwnFolder)).Find(x => x.Save.Uid == uid && IsSame(x.Save.World, home)) is { Save: not null } found ? found : (FreePath(SaveFile), null);

    /// <summary>The saves that were put aside in a folder, the last one first.</summary>
    private async Task<List<(string Path, LocalSaveData Save)>> ReadFormerAsync(string folder)
    {
        var found = new List<(string, LocalSaveData Save)>();
        foreach (var path in FormerFiles(folder, SaveFile))
        {
            if (await ReadSaveAsync(path) is { } save)
                found.Add((path, save));
        }
        return [.. found.OrderByDescending(static x => x.Save.LeftAt)];
    }

    /// <summary>Some may be missing in between: people have renamed them.</summary>
    private static IEnumerable<string> FormerFiles(string folder, string file) =>
        Directory.Exists(folder) ? Directory.GetFiles(folder, file + ".former*").Where(static x => Path.GetExtension(x).StartsWith(".former", StringComparison.Ordinal)) : [];

    private string FreePath(string file)
    {
        var number = 1;
        while (files.Exists(files.AbsolutePath($"{file}.former{number}")))
            number++;
        return files.AbsolutePath($"{file}.former{number}");
    }

    private async Task<LocalSaveData?> ReadSaveAsync(string path) => await ReadTextAsync(path) is { } text ? Read(text) : null;

    private async Task<string?> ReadTextAsync(string path)
    {
        try
        {
            return files.Exists(path) ? await files.ReadAllTextAsync(path) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.LogError("Load", $"{path} can't be read: {e.Message}");
            return null;
        }
    }
}
