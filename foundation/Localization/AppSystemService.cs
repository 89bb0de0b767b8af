using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Facts about the machine that texts and drawing ask for.</summary>
public interface IAppSystemService
{
    int MaxTextureSize { get; }
    FontAsset? CreateSystemFont(string family, string style, int size, int atlasPadding, int atlasWidth, int atlasHeight);
    FontAsset? CreateRichTextSystemFont(string family, string style, int size, int atlasPadding, int atlasWidth, int atlasHeight);
    string GetDeviceType();

    /// <summary>Always the same on one machine, and tells nothing about it.</summary>
    string GetDeviceUniqueIdentifier();
    string GetOS();

    /// <summary>One line per installed font: "Family - Style".</summary>
    IReadOnlyList<string> GetSystemFontNames();
    OSPlatform GetSystemPlatform();

    /// <summary>In megabytes.</summary>
    int GraphicsMemorySize { get; }
    bool SupportsSystemFonts { get; }

    /// <summary>In megabytes.</summary>
    int SystemMemorySize { get; }
    bool TryGetCustomFont(FontName name, out FontAsset? font);
}

/// <summary>A font by family and style; equal only when both are.</summary>
public readonly record struct FontName(string Family, string Style)
{
    public bool IsValid => !string.IsNullOrEmpty(Family) && !string.IsNullOrEmpty(Style);

    /// <summary>Reads "Family - Style".</summary>
    public static FontName Parse(string line)
    {
        var cut = line.IndexOf('-');
        return cut < 0 ? new(line.Trim(), "") : new(line[..cut].Trim(), line[(cut + 1)..].Trim());
    }

    public override string ToString() => $"{Family} - {Style}";
}

public sealed class AppSystemService : IAppSystemService, IGameEntryPointInitializerAsync
{
    private readonly FontLibrary fonts = Host.Current.Part<FontLibrary>();

    public int MaxTextureSize => 8192;
    public int GraphicsMemorySize => SystemMemorySize / 4;
    public bool SupportsSystemFonts => true;
    public int SystemMemorySize => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / (1024 * 1024));

    public Task? InitializeOnEntryAsync(CancellationToken cancel) => Task.CompletedTask;

    public FontAsset? CreateSystemFont(string family, string style, int size, int atlasPadding, int atlasWidth, int atlasHeight) => fonts.CreateInstalled(family, style);

    public FontAsset? CreateRichTextSystemFont(string family, string style, int size, int atlasPadding, int atlasWidth, int atlasHeight) => fonts.CreateInstalled(family, style);

    public string GetDeviceType() => "Desktop";

    public string GetDeviceUniqueIdentifier() =>
        Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"Nightlore {Environment.MachineName} {Environment.UserName}")))[..32];

    public string GetOS() => RuntimeInformation.OSDescription;

    public IReadOnlyList<string> GetSystemFontNames() => [.. fonts.Installed];

    public OSPlatform GetSystemPlatform() =>
        OperatingSystem.IsWindows() ? OSPlatform.Windows : OperatingSystem.IsMacOS() ? OSPlatform.OSX : OSPlatform.Linux;

    public bool TryGetCustomFont(FontName name, out FontAsset? font)
    {
        font = null;
        return false;
    }
}
