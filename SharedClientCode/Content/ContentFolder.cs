using System.Collections.Concurrent;
using Brindle.Battle;

namespace Duskmere;

/// <summary>
/// All catalogues of a folder, each read when it is first needed: records of type X are in "X.json".
/// </summary>
public sealed class ContentFolder : IModelMultiContainerProvider
{
    private readonly Func<string, string> readText;
    private readonly ConcurrentDictionary<Type, object> catalogues = new();
    private readonly Lazy<IBattleStatPresetProvider> presets;

    public ContentFolder(string folder)
        : this(file => ReadText(folder, file))
    {
    }

    /// <param name="readText">Returns the text of a file.</param>
    public ContentFolder(Func<string, string> readText)
    {
        this.readText = readText;
        presets = new(() => new BattleStatPresetProvider(Read<BattleStatPresets>("BattleStatPresets.json")));
    }

    public IBattleStatPresetProvider BattleStatsProvider => presets.Value;

    /// <summary>Bonuses belong to a player, not to the content.</summary>
    public RelationshipBuffs? Buffs => null;

    public float CampusStatBonus => 0f;

    public T Read<T>(string file) => ContentFile.Read<T>(file, readText(file));

    public M? Get<M>(string name)
        where M : Model =>
        CatalogueOf<M>().Get(name);

    public IModelContainerProvider<M> GetProvider<M>()
        where M : Model =>
        CatalogueOf<M>();

    public IEnumerable<M> GetAll<M>()
        where M : Model =>
        CatalogueOf<M>().AllModels();

    /// <summary>Anything that a player can own.</summary>
    public Model? Find(string? name)
    {
        if (name == null) return null;

        return Get<Monster>(name)
            ?? Get<PostCard>(name)
            ?? Get<Accessory>(name)
            ?? Get<SubAccessory>(name)
            ?? Get<Gem>(name)
            ?? (Model?)Get<Spirit>(name);
    }

    private ModelContainerProvider<M> CatalogueOf<M>()
        where M : Model =>
        (ModelContainerProvider<M>)catalogues.GetOrAdd(typeof(M), static (type, self) => self.ReadCatalogue<M>(type.Name + ".json"), this);

    /// <summary>Components of battles are grouped by kind.</summary>
    private ModelContainerProvider<M> ReadCatalogue<M>(string file)
        where M : Model
    {
        object records = typeof(M) == typeof(AbilityComponent)
            ? ContentFile.ReadModelFile<AbilityComponentFile, AbilityComponent>(file, readText(file))
            : typeof(M) == typeof(BuffComponent)
                ? ContentFile.ReadModelFile<BuffComponentFile, BuffComponent>(file, readText(file))
                : ContentFile.ReadCatalogue<M>(file, readText(file));
        return new((Dictionary<string, M>)records);
    }

    private static string ReadText(string folder, string file)
    {
        var path = Path.Combine(folder, file);
        return File.Exists(path) ? SpreadFile.Read(path) : throw new ContentException($"There is no {file} in {folder}.");
    }
}
