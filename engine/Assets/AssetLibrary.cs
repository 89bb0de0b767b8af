using System.Text;

namespace Nightlore.Engine;

public enum MergeMode
{
    /// <summary>Whatever any of the keys leads to.</summary>
    Union,

    /// <summary>Only what all of them lead to.</summary>
    Intersection,
    UseFirst,
}

/// <summary>
/// Loads everything by address and type, once for all who ask, off the game's thread.
/// What is in memory is there at once. The last one who gives an asset back unloads it, at the end of the frame.
/// </summary>
public sealed class AssetLibrary : IDisposable
{
    private readonly Host host;
    private readonly AssetIndex index = new();
    private readonly Dictionary<Type, AssetLoader> loaders = [];
    private readonly Dictionary<(string Key, Type Type), AssetOperation> operations = [];
    private readonly Dictionary<object, AssetOperation> byResult = new(ReferenceEqualityComparer.Instance);
    private readonly List<AssetOperation> unused = [];
    private readonly List<string> folders = [];

    public AssetLibrary(Host host)
    {
        this.host = host;
        Add(new AssetLoader<Texture>(x => Texture.Decode(File.ReadAllBytes(x.File)), ".png", ".webp", ".jpg"));
        Add(new AssetLoader<AudioClip>(x => AudioClip.Load(Path.GetFileNameWithoutExtension(x.File), new MemoryStream(File.ReadAllBytes(x.File))), ".ogg", ".wav"));
        Add(new AssetLoader<VideoClip>(VideoClip.Load, ".webp"));
        Add(new AssetLoader<TextAsset>(x => new(Path.GetFileNameWithoutExtension(x.File), File.ReadAllText(x.File, Encoding.UTF8)), ".json", ".txt"));
        Add(new AssetLoader<Actor>(Actor.Read, ".json"));
        Add(new AssetLoader<Effect>(x => new(Path.GetFileNameWithoutExtension(x.File), File.ReadAllText(x.File)), ".sksl"));
        host.Part<TemplateValues>().Assets = LoadForTemplate;
        host.On(FrameStep.Assets, UnloadUnused);
    }

    /// <summary>Every name that leads to something.</summary>
    public IEnumerable<string> Names => index.Names;

    /// <summary>How many assets are in memory or on their way.</summary>
    public int Count => operations.Count;

    public void AddFolder(string folder)
    {
        folders.Add(folder);
        index.AddFolder(folder);
    }

    /// <summary>Looks for files that came since the start; tells how many names are new.</summary>
    public int Refresh()
    {
        var known = index.Names.Count();
        foreach (var folder in folders)
            index.AddFolder(folder);
        return index.Names.Count() - known;
    }

    /// <summary>Teaches the library a type of asset.</summary>
    public void Add(AssetLoader loader) => loaders[loader.AssetType] = loader;

    public AssetHandle<T> Load<T>(string? address) where T : class => Load(address, typeof(T)).As<T>();

    public AssetHandle<T> Load<T>(ResourceLocation? location) where T : class => Load<T>(location?.PrimaryKey);

    public AssetHandle<T> Load<T>(AssetReference reference) where T : class => Load<T>(reference.RuntimeKey as string);

    public AssetHandle Load(string? address, Type type)
    {
        if (string.IsNullOrEmpty(address))
            return new(Failed("nothing", new FileNotFoundException($"No address was given for a {type.Name}.")));

        if (operations.TryGetValue((address, type), out var known) && known is { Status: not AssetStatus.Failed })
        {
            // Given back in this frame, and asked for again before it was unloaded.
            known.References = Math.Max(known.References, 0) + 1;
            return new(known);
        }

        var operation = new AssetOperation(address);
        operations[(address, type)] = operation;
        operation.Unload = () => operations.Remove((address, type));
        Start(operation, address, type);
        return new(operation);
    }

    /// <summary>Takes one reference back. One that is not valid any more is ignored.</summary>
    public void Release(AssetHandle handle)
    {
        if (handle.Operation is not { IsValid: true } operation)
            return;
        if (--operation.References == 0)
            unused.Add(operation);
    }

    /// <summary>Takes one reference to a loaded asset back.</summary>
    public void ReleaseAsset(object asset)
    {
        if (byResult.TryGetValue(asset, out var operation))
            Release(new(operation));
    }

    /// <summary>Everything that an address leads to, as one type; the order is always the same.</summary>
    public List<ResourceLocation> FindLocations(string? address, Type type)
    {
        var found = new List<ResourceLocation>();
        if (string.IsNullOrEmpty(address))
            return found;
        if (type == typeof(SceneObject))
        {
            if (host.Part<TemplateLibrary>().Has(address))
                found.Add(new(address, type, address, ""));
            return found;
        }

        var (file, part) = AssetAddress.Parse(address);
        if (LoaderOf(type) is not { } loader || !index.HasPart(file, part))
            return found;
        foreach (var ending in loader.Endings)
        {
            foreach (var candidate in index.FilesOf(file))
            {
                if (candidate.EndsWith(ending, StringComparison.OrdinalIgnoreCase))
                    found.Add(new(address, type, candidate, part));
            }
        }
        return found;
    }

    public List<ResourceLocation> FindLocations(IEnumerable<string> addresses, MergeMode mode, Type type)
    {
        var each = addresses.Select(x => FindLocations(x, type)).ToList();
        return mode switch
        {
            MergeMode.UseFirst => each.FirstOrDefault() ?? [],
            MergeMode.Intersection when each.Count > 0 => [.. each.Aggregate((IEnumerable<ResourceLocation>)each[0], (a, b) => a.Intersect(b))],
            _ => [.. each.SelectMany(x => x).Distinct()],
        };
    }

    /// <summary>An operation whose result is there already, such as a list of locations.</summary>
    public AssetHandle<T> Done<T>(T result) where T : class
    {
        var operation = new AssetOperation(typeof(T).Name);
        operation.Succeed(result);
        return new(operation);
    }

    /// <summary>A copy of a template; giving the handle back destroys it.</summary>
    public AssetHandle<SceneObject> Instantiate(string address, InstantiationParameters place)
    {
        var template = Load<SceneObject>(address);
        if (template.Result is not { } original)
            return template;

        var copy = ObjectCopier.Copy(original, place.Parent);
        if (place.InWorldSpace)
            (copy.Transform.Position, copy.Transform.Rotation) = (place.Position ?? copy.Transform.Position, place.Rotation ?? copy.Transform.Rotation);
        else
            (copy.Transform.LocalPosition, copy.Transform.LocalRotation) = (place.Position ?? copy.Transform.LocalPosition, place.Rotation ?? copy.Transform.LocalRotation);

        var operation = new AssetOperation(address);
        operation.Unload = () =>
        {
            if (copy != null)
                copy.DestroyNow();
            Release(template);
        };
        Finish(operation, copy, null);
        return new(operation);
    }

    /// <summary>A scene made of one template; giving the handle back unloads it.</summary>
    public AssetHandle<SceneInstance> LoadScene(string address, LoadSceneMode mode, bool activates)
    {
        var template = Load<SceneObject>(address);
        if (template.Result is not { } original)
            return new(template.Operation);

        var former = mode == LoadSceneMode.Single ? host.Scenes.All.ToArray() : [];
        var scene = host.Scenes.Create(address);
        if (activates || mode == LoadSceneMode.Single)
            host.Scenes.Active = scene;
        foreach (var other in former)
            host.Scenes.Unload(other);
        scene.Add(ObjectCopier.Copy(original));

        var operation = new AssetOperation(address);
        operation.Unload = () =>
        {
            host.Scenes.Unload(scene);
            Release(template);
        };
        Finish(operation, new SceneInstance(scene), null);
        return new(operation);
    }

    public void Dispose()
    {
        foreach (var operation in operations.Values.ToArray())
        {
            operation.References = 0;
            operation.Unload?.Invoke();
        }
    }

    private AssetLoader? LoaderOf(Type type) => loaders.GetValueOrDefault(type == typeof(Sprite) ? typeof(Texture) : type);

    private void Start(AssetOperation operation, string address, Type type)
    {
        try
        {
            if (type == typeof(SceneObject))
                Finish(operation, host.Part<TemplateLibrary>().Get(address), null);
            else if (type == typeof(Sprite))
                StartSprite(operation, address);
            else if (FindLocations(address, type) is [var location, ..])
                ReadAsync(operation, loaders[type], location).Forget();
            else
                throw NotFound(address, type);
        }
        catch (Exception e)
        {
            Fail(operation, e);
        }
    }

    private FileNotFoundException NotFound(string address, Type type) =>
        new($"No {type.Name} has the address '{address}'{NearMiss.Hint(AssetAddress.Parse(address).File, index.Names)}");

    private async Task ReadAsync(AssetOperation operation, AssetLoader loader, ResourceLocation location)
    {
        object asset;
        try
        {
            asset = await Wait.ForWork(() => loader.Read(location));
        }
        catch (Exception e)
        {
            Fail(operation, new IOException($"{location.File}: {e.Message}", e));
            return;
        }
        Finish(operation, asset, loader);
    }

    /// <summary>Sprites of one picture share its texture.</summary>
    private void StartSprite(AssetOperation operation, string address)
    {
        if (FindLocations(address, typeof(Sprite)) is not [var location, ..])
            throw NotFound(address, typeof(Sprite));

        var texture = Load<Texture>(AssetAddress.Parse(address).File);
        var unload = operation.Unload;
        operation.Unload = () =>
        {
            unload!();
            Release(texture);
        };
        texture.WhenDone(x =>
        {
            if (x.Result is { } picture)
                Finish(operation, new Sprite(picture, PlaceOf(address, picture)) { Name = address }, null);
            else
                Fail(operation, x.Failure ?? new IOException($"The picture of '{address}' was given back while it was loaded."));
        });
        _ = location;
    }

    private Rect? PlaceOf(string address, Texture picture)
    {
        var (file, part) = AssetAddress.Parse(address);
        return index.PartOf(file, part) is [var x, var y, var width, var height] ? new(x, picture.Height - y - height, width, height) : null;
    }

    private void Finish(AssetOperation operation, object asset, AssetLoader? loader)
    {
        if (operation.IsDone)
            return;
        byResult[asset] = operation;
        var unload = operation.Unload;
        operation.Unload = () =>
        {
            unload!();
            byResult.Remove(asset);
            loader?.Unload(asset);
        };
        operation.Succeed(asset);
    }

    private static void Fail(AssetOperation operation, Exception reason)
    {
        Log.Error(reason.Message);
        operation.Fail(reason);
    }

    private static AssetOperation Failed(string key, Exception reason)
    {
        var operation = new AssetOperation(key);
        Fail(operation, reason);
        return operation;
    }

    private void UnloadUnused()
    {
        for (var i = 0; i < unused.Count; i++)
        {
            if (unused[i].References == 0 && unused[i].IsDone)
                unused[i].Unload?.Invoke();
        }
        // What is still being read goes when it has arrived.
        unused.RemoveAll(static x => x.References > 0 || x.IsDone);
    }

    /// <summary>Templates wait for their pictures, once, and keep them.</summary>
    private object? LoadForTemplate(Type type, string address)
    {
        if (type == typeof(SceneObject))
            return host.Part<TemplateLibrary>().Get(address);
        if (typeof(Component).IsAssignableFrom(type))
            return host.Part<TemplateLibrary>().Has(address) ? host.Part<TemplateLibrary>().Get(address).GetComponent(type) : null;
        if (LoaderOf(type) is not { } loader)
            return null;
        if (operations.TryGetValue((address, type), out var known) && known.Status == AssetStatus.Succeeded)
            return Load(address, type).Result;
        if (FindLocations(address, type) is not [var location, ..])
            throw new FormatException(NotFound(address, type).Message);

        if (type == typeof(Sprite))
        {
            var picture = (Texture)LoadForTemplate(typeof(Texture), AssetAddress.Parse(address).File)!;
            return Keep(address, type, new Sprite(picture, PlaceOf(address, picture)) { Name = address }, null);
        }
        return Keep(address, type, loader.Read(location), loader);
    }

    private object Keep(string address, Type type, object asset, AssetLoader? loader)
    {
        var operation = new AssetOperation(address) { Unload = () => operations.Remove((address, type)) };
        operations[(address, type)] = operation;
        Finish(operation, asset, loader);
        return asset;
    }
}
