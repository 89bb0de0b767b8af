using System.Text;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Keeps the restore code where it outlives the game's own folder: one small file per edition, in a folder of the player's
/// that other devices may share.
/// </summary>
public sealed class CloudSaveService(ILogger logger)
{
    /// <summary>
    /// The folder may lie in a network that answers late or never; no start waits for that. Counted off the game's thread: a slow frame is no slow folder.
    /// </summary>
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(5);

    private readonly CloudFolder cloud = Host.Current.Part<CloudFolder>();
    private readonly ApplicationInfo application = Host.Current.Part<ApplicationInfo>();

    private string File => Path.Combine(cloud.Path, application.IsPremium ? "NightlorePremium" : "Nightlore");

    /// <summary>Nothing when no code was kept, or it can't be reached.</summary>
    public async Task<string?> GetCloudSaveAsync()
    {
        logger.Log("CLOUD Get Start");
        if (cloud.IsOutOfReach)
            return null;
        var file = File;
        try
        {
            return await Wait.ForWork(() => Wait.ForWork(() => System.IO.File.Exists(file) ? System.IO.File.ReadAllText(file) : null).WaitAsync(patience));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or TimeoutException)
        {
            logger.LogWarning(nameof(CloudSaveService), $"CLOUD Read failed: {e.Message}");
            cloud.IsOutOfReach = true;
            return null;
        }
    }

    /// <summary>A failure is logged, no more: the next login tries again.</summary>
    public async Task SetCloudSaveAsync(string? code)
    {
        if (string.IsNullOrEmpty(code) || cloud.IsOutOfReach)
            return;
        logger.Log("CLOUD Set Start");
        var file = File;
        try
        {
            await Wait.ForWork(() => Wait.ForWork(() => DataFolder.WriteSafely(file, Encoding.UTF8.GetBytes(code))).WaitAsync(patience));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or TimeoutException)
        {
            logger.LogWarning(nameof(CloudSaveService), $"CLOUD Set failed: {e.Message}");
        }
    }
}

/// <summary>Where saved games lie that belong to the player, not to the game.</summary>
public sealed class CloudFolder
{
    public string Path { get; set; } = System.IO.Path.Combine(DataFolder.Of(Environment.SpecialFolder.ApplicationData), "cloud");

    /// <summary>
    /// True after reading has failed. Until the program ends, the game no longer waits for this folder, nor overwrites what may be the way back to an account.
    /// </summary>
    public bool IsOutOfReach { get; set; }
}
