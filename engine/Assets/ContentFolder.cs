namespace Nightlore.Engine;

/// <summary>The game's data on disk: theme, templates, strings, pictures.</summary>
public static class ContentFolder
{
    /// <summary>Returns the `content` folder beside the program, or that of the repository from which it was built.</summary>
    public static string Find()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at is not null; at = at.Parent)
        {
            var folder = Path.Combine(at.FullName, "content");
            if (Directory.Exists(Path.Combine(folder, "theme")))
                return folder;
        }
        throw new DirectoryNotFoundException($"No folder 'content' with the game's data lies beside or above {AppContext.BaseDirectory}.");
    }

    /// <summary>Makes a host load its theme, templates and assets from this folder.</summary>
    public static void Use(Host host, string folder) => UseLater(host, folder).GetAwaiter().GetResult();

    /// <summary>Does the same on other threads, while the game opens its window. Until the task is done, the host must load nothing.</summary>
    public static Task UseLater(Host host, string folder)
    {
        var (theme, assets) = (host.Part<Theme>(), host.Part<AssetLibrary>());
        var reading = Task.WhenAll(
            Task.Run(() => theme.AddFolder(Path.Combine(folder, "theme"))),
            Task.Run(() =>
            {
                // Files that the studio generated come second, so that a file of the same name in the content folder is used instead.
                assets.AddFolder(folder);
                assets.AddFolder(Path.Combine(Path.GetDirectoryName(folder)!, "artifacts", "world"));
            }));
        host.Part<EffectLibrary>().AddFolder(Path.Combine(folder, "effects"));
        host.Part<StringTables>().AddFolder(Path.Combine(folder, "strings"));
        host.Part<TemplateLibrary>().AddFolder(Path.Combine(folder, "templates"));
        host.Part<AnimationLibrary>().AddFolder(Path.Combine(folder, "animations"));
        return reading;
    }
}
