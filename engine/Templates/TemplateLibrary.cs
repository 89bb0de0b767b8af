namespace Nightlore.Engine;

/// <summary>
/// The game's templates by name, one XML file each in the folders given. A loaded template is a tree of objects that is in no scene and gets copied.
/// A file such as `Actor{}.xml` is used for every name of that form without a file of its own; the part of the name in place of `{}` also replaces `{}` in its
/// text. In a folder called `{}`, it is used for names whose folder has the name of that part, as in `Ada/Ada_Battle`.
/// </summary>
public sealed class TemplateLibrary(Host host)
{
    /// <summary>Unused templates are dropped after this time: most screens aren't opened again soon, and reading a file is quick.</summary>
    private const double SecondsUntilForgotten = 240;

    private readonly Dictionary<string, SceneObject> loaded = [];
    private readonly Dictionary<string, double> lastUsed = [];
    private readonly Dictionary<string, string> files = new(StringComparer.Ordinal);
    private readonly Dictionary<string, string> folderless = new(StringComparer.Ordinal);
    private readonly List<(bool HasFolder, string Start, string End, string File)> patterns = [];
    private readonly HashSet<string> loading = [];
    private readonly Dictionary<string, TemplateException> failed = [];
    private readonly List<string> folders = [];

    /// <summary>The names of all templates that have a file of their own.</summary>
    public IEnumerable<string> Names => files.Keys;

    /// <summary>Adds the templates in a folder. Where two folders contain the same name, the folder added first counts.</summary>
    public void AddFolder(string folder)
    {
        folders.Add(Path.GetFullPath(folder));
        Scan(folders[^1]);
    }

    /// <summary>True if there is a template of this name. The folder may be left out, as in the addresses in the game's content.</summary>
    public bool Has(string name) => loaded.ContainsKey(name) || files.ContainsKey(name) || folderless.ContainsKey(name) || FindPattern(name) is not null;

    public bool IsRead(string name) => loaded.ContainsKey(name);

    /// <summary>Adds a template made by code.</summary>
    public void Add(string name, SceneObject template) => loaded[name] = template;

    /// <exception cref="FileNotFoundException">No template has this name; the message suggests the closest one.</exception>
    /// <exception cref="TemplateException">The file has mistakes; the message lists each with its line.</exception>
    public SceneObject Get(string name)
    {
        lastUsed[name] = host.Time.UnscaledSeconds;
        if (loaded.TryGetValue(name, out var known) && known != null)
            return known;
        if (!files.ContainsKey(name) && folderless.TryGetValue(name, out var full))
            return Get(full);
        var part = "";
        if (!files.TryGetValue(name, out var file))
            (file, part) = FindPattern(name) ?? throw new FileNotFoundException($"No template is called '{name}'{NearMiss.Hint(name, files.Keys)}");
        if (failed.TryGetValue(name, out var fault))
            throw fault;
        if (!loading.Add(name))
            throw new InvalidOperationException($"The template '{name}' uses itself.");

        try
        {
            var template = new TemplateLoader(this, host.Part<TemplateValueParser>(), file).Load(File.ReadAllText(file).Replace("{}", part));
            loaded[name] = template;
            return template;
        }
        catch (TemplateException e)
        {
            failed.Add(name, e);
            throw;
        }
        finally
        {
            loading.Remove(name);
        }
    }

    /// <summary>Builds a template from text, for tests and tools.</summary>
    public SceneObject Parse(string text, string name = "text") => new TemplateLoader(this, host.Part<TemplateValueParser>(), name).Load(text);

    /// <summary>Drops templates that weren't used for a while; they are read again when needed. Code that still has one can go on using it.</summary>
    public void ForgetUnused()
    {
        foreach (var (name, at) in lastUsed)
        {
            if (host.Time.UnscaledSeconds > at + SecondsUntilForgotten && lastUsed.Remove(name) && IsFile(name))
                loaded.Remove(name);
        }
    }

    /// <summary>Drops all loaded templates and looks for new files, so that the next copies are made from the files as they are now.</summary>
    public void Reload()
    {
        foreach (var name in loaded.Keys.Where(IsFile).ToArray())
            loaded.Remove(name);
        failed.Clear();
        files.Clear();
        folderless.Clear();
        patterns.Clear();
        foreach (var folder in folders)
            Scan(folder);
    }

    private bool IsFile(string name) => files.ContainsKey(name) || FindPattern(name) is not null;

    private void Scan(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        foreach (var file in Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories))
        {
            var name = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
            if (Path.GetFileName(name).Split("{}") is [var start, var end])
            {
                patterns.Add((Path.GetFileName(Path.GetDirectoryName(name)) == "{}", start, end, file));
                continue;
            }
            files.TryAdd(name, file);
            folderless.TryAdd(Path.GetFileNameWithoutExtension(file), name);
        }
    }

    private (string File, string Part)? FindPattern(string name)
    {
        var slash = name.LastIndexOf('/');
        var (folder, own) = slash < 0 ? ("", name) : (name[..slash], name[(slash + 1)..]);
        foreach (var (hasFolder, start, end, file) in patterns)
        {
            if (own.Length <= start.Length + end.Length || !own.StartsWith(start, StringComparison.Ordinal) || !own.EndsWith(end, StringComparison.Ordinal))
                continue;
            var part = own[start.Length..^end.Length];
            if (folder == (hasFolder ? part : ""))
                return (file, part);
        }
        return null;
    }
}
