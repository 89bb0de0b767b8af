using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Facts about the machine that are needed for texts and drawing.</summary>
public interface IAppSystemService
{
    int MaxTextureSize { get; }

    /// <summary>Returns null when there is no such font.</summary>
    FontAsset? CreateSystemFont(string family, string style);
    string GetDeviceType();

    /// <summary>Returns a text that is always the same on one machine, and reveals nothing about it.</summary>
    string GetDeviceUniqueIdentifier();
    string GetOS();

    /// <summary>One line per installed font: "Family - Style".</summary>
    IReadOnlyList<string> GetSystemFontNames();
    OSPlatform GetSystemPlatform();
    bool SupportsSystemFonts { get; }

    /// <summary>In megabytes.</summary>
    int SystemMemorySize { get; }
}

public sealed class AppSystemService : IAppSystemService, IGameEntryPointInitializerAsync
{
    private readonly FontLibrary fonts = Host.Current.Part<FontLibrary>();
    private readonly Display display = Host.Current.Part<Display>();

    public int MaxTextureSize => display.MaxTextureSize;
    public bool SupportsSystemFonts => true;
    public int SystemMemorySize => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / (1024 * 1024));

    public Task? InitializeOnEntryAsync(CancellationToken cancel) => Task.CompletedTask;

    public FontAsset? CreateSystemFont(string family, string style) => fonts.CreateInstalled(family, style);

    public string GetDeviceType() => "Desktop";

    public string GetDeviceUniqueIdentifier() =>
        Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"Nightlore {Environment.MachineName} {Environment.UserName}")))[..32];

    public string GetOS() => RuntimeInformation.OSDescription;

    public IReadOnlyList<string> GetSystemFontNames() => [.. fonts.Installed];

    public OSPlatform GetSystemPlatform() =>
        OperatingSystem.IsWindows() ? OSPlatform.Windows : OperatingSystem.IsMacOS() ? OSPlatform.OSX : OSPlatform.Linux;
}
