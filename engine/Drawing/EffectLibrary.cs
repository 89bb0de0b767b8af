namespace Nightlore.Engine;

/// <summary>The effects of the content folders by name: `Rain` is the file `Rain.sksl`.</summary>
public sealed class EffectLibrary : IDisposable
{
    private readonly List<string> folders = [];
    private readonly Dictionary<string, string> files = [];
    private readonly Dictionary<string, Effect> effects = [];

    public void AddFolder(string folder)
    {
        folders.Add(folder);
        Scan(folder);
    }

    /// <summary>Reads the files again. Existing materials keep their effect.</summary>
    public void Reload()
    {
        effects.Clear();
        files.Clear();
        folders.ForEach(Scan);
    }

    public bool Has(string name) => files.ContainsKey(name);

    /// <exception cref="FormatException">There is no such effect, or it has a mistake.</exception>
    public Effect Find(string name)
    {
        if (effects.TryGetValue(name, out var effect))
            return effect;
        if (!files.TryGetValue(name, out var file))
            throw new FormatException($"There is no effect '{name}'{NearMiss.Hint(name, files.Keys)}");
        effect = new(name, File.ReadAllText(file));
        effects.Add(name, effect);
        return effect;
    }

    /// <summary>A new material with the effect's defaults.</summary>
    public Material Make(string name) => new(Find(name));

    public void Dispose()
    {
        foreach (var effect in effects.Values)
            effect.Dispose();
        effects.Clear();
    }

    private void Scan(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        foreach (var file in Directory.EnumerateFiles(folder, "*.sksl", SearchOption.AllDirectories))
            files[Path.GetFileNameWithoutExtension(file)] = file;
    }
}
