using System.Collections.Concurrent;
using System.Diagnostics;
using System.Reflection;

namespace Nightlore.Engine;

/// <summary>All gallery pages of all projects, by name.</summary>
public sealed class GalleryPages : IDisposable
{
    /// <summary>Files are read again only after no change for this long, because one save is reported several times.</summary>
    private static readonly TimeSpan writeTime = TimeSpan.FromMilliseconds(100);

    private readonly SortedDictionary<string, (Func<GalleryPage> Create, string Group)> pages = new(StringComparer.OrdinalIgnoreCase);
    private readonly Host host;
    private readonly ConcurrentQueue<string> written = [];
    private FileSystemWatcher? watcher;
    private long lastWrite;
    private SceneObject? shown;

    public GalleryPages(Host host)
    {
        this.host = host;
        var types = TypeRegistry.Assemblies.SelectMany(x => x.GetTypes()).Where(static x => x is { IsClass: true, IsAbstract: false }).ToArray();
        foreach (var type in types)
        {
            if (type.GetCustomAttribute<GalleryAttribute>() is { } page)
                pages.Add(page.Name, (() => (GalleryPage)Activator.CreateInstance(type)!, page.Group));
        }
        foreach (var source in types.Where(typeof(IGallerySource).IsAssignableFrom))
        {
            foreach (var (name, group, create) in ((IGallerySource)Activator.CreateInstance(source)!).Find())
                pages.TryAdd(name, (create, group));
        }
        host.Part<EventSystem>().Back += () =>
        {
            if (LeavesOnBack && Current is not null)
                Open("Gallery");
        };
    }

    public IReadOnlyCollection<string> Names => pages.Keys;

    public string? Current { get; private set; }

    /// <summary>The words after the page's name. The page may change them: after a reload, it opens with the new ones.</summary>
    public string[] Words { get; set; } = [];

    /// <summary>Completes when the page is ready; set by pages that take some time to open.</summary>
    public Task Opening { get; set; } = Task.CompletedTask;

    /// <summary>Raised before the open page is closed.</summary>
    public event Action? Closing;

    /// <summary>Raised during a reload, while no page is open, for parts of the program that have read these files and must do so again.</summary>
    public event Action<IReadOnlySet<string>>? FilesWritten;

    /// <summary>The exception that stopped the open page from being built; null if there was none.</summary>
    public Exception? Failure { get; private set; }

    /// <summary>Whether Back returns to the gallery's overview. Off while a page uses Back itself.</summary>
    public bool LeavesOnBack { get; set; } = true;

    public string GroupOf(string name) => pages[name].Group;

    public GalleryPage Create(string name) => pages[name].Create();

    /// <summary>Closes the open page and builds another. If that fails, the page shows the error.</summary>
    public SceneObject Open(string name, params string[] words)
    {
        if (!pages.TryGetValue(name, out var known))
            throw new ArgumentException($"The gallery has no page '{name}'{NearMiss.Hint(name, pages.Keys)}");
        var page = known.Create();
        if (words.Length > page.MaxWords)
            throw new ArgumentException($"'{words[page.MaxWords]}' is one word too many for the page '{name}'.");

        Close();
        (Current, Words, LeavesOnBack) = (name, words, true);
        shown = new SceneObject("Gallery") { Layer = Layers.UI };
        shown.AddComponent<RectTransform>();
        shown.AddComponent<Canvas>();
        shown.AddComponent<GraphicRaycaster>();
        var backdrop = new SceneObject("Backdrop", shown.Transform) { Layer = Layers.UI };
        backdrop.Rect.Stretch();
        backdrop.AddComponent<Panel>().Style = "screen";
        var root = new SceneObject(name, shown.Transform) { Layer = Layers.UI };
        root.Rect.Stretch();
        try
        {
            page.Build(root);
        }
        catch (Exception e)
        {
            Failure = e;
            ShowFailure(root, e);
        }
        return root;
    }

    public void Close()
    {
        Closing?.Invoke();
        Opening = Task.CompletedTask;
        if (shown != null)
            shown.DestroyNow();
        shown = null;
        (Current, Failure) = (null, null);
    }

    /// <summary>Reloads the open page whenever a file in this folder, or in one below it, changes.</summary>
    public void WatchFiles(string folder)
    {
        watcher = new(folder) { IncludeSubdirectories = true, EnableRaisingEvents = true };
        watcher.Changed += (_, e) => Note(e.FullPath);
        watcher.Created += (_, e) => Note(e.FullPath);
        watcher.Deleted += (_, e) => Note(e.FullPath);
        watcher.Renamed += (_, e) => Note(e.FullPath);
        host.On(FrameStep.Input, () =>
        {
            if (written.IsEmpty || Stopwatch.GetElapsedTime(lastWrite) < writeTime)
                return;
            var files = new HashSet<string>();
            while (written.TryDequeue(out var file))
                files.Add(file);
            Reload(files);
        });
    }

    public void Dispose() => watcher?.Dispose();

    /// <summary>Reads these files again and rebuilds the page.</summary>
    public void Reload(IReadOnlySet<string> files)
    {
        var (name, words) = (Current, Words);
        Close();
        FilesWritten?.Invoke(files);
        host.Part<Theme>().Reload();
        host.Part<EffectLibrary>().Reload();
        host.Part<AnimationLibrary>().Reload();
        host.Part<TemplateLibrary>().Reload();
        host.Part<AssetLibrary>().Reload(files);
        host.Part<StringTables>().Reload();
        if (name is not null)
            Open(name, words);
    }

    /// <summary>Ignores the temporary files that editors write beside those that they save.</summary>
    private void Note(string file)
    {
        if (Path.GetFileName(file) is ['.', ..] or [.., '~'])
            return;
        lastWrite = Stopwatch.GetTimestamp();
        written.Enqueue(file);
    }

    private static void ShowFailure(SceneObject root, Exception failure)
    {
        Log.Exception(failure, $"The gallery's page '{root.Name}'");
        var text = new SceneObject("Failure", root.Transform);
        text.Rect.Stretch(48, 48, 48, 48);
        var label = text.AddComponent<Label>();
        (label.Style, label.VerticalAlign, label.Text) = ("error", TextVerticalAlign.Top, failure.Message);
    }
}
