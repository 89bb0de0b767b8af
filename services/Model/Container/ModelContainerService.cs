using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>One catalogue of the game's content: read once per start from the file that bears the name of its records.</summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
public class ModelContainerService<T>(ILogger logger, NetworkService networkService, JsonInvalidationService jsonInvalidationService)
    : IModelContainerProvider<T>, IModelContainerProviderEnumerable<T>, IGameEntryPointInitializerAsync
    where T : Model
{
    private ModelContainer<T>? modelContainer;

    public string Description => $"{nameof(ModelContainerService<T>)} : {typeof(T).Name}";

    private ModelContainer<T> Models => modelContainer ?? throw new InvalidOperationException($"The catalogue {typeof(T).Name} is not loaded yet.");

    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        logger.Log(typeof(T).Name, "Model Container initializing");
        modelContainer = new(await LoadModelDataAsync());
        logger.Log(typeof(T).Name, "Model Container initializing completed");
    }

    public virtual Task<Dictionary<string, T>> LoadModelDataAsync() => ReadAsync(CommonUtils.Deserialize<Dictionary<string, T>>);

    /// <summary>Returns null for a missing name, which is no error when a caller searches several catalogues.</summary>
    public T? Find(string name) => Models.Get(name);

    public T? Get(string type)
    {
        var model = Models.Get(type);
        if (model is null)
            logger.LogWarning(typeof(T).Name, $"Model {type} not found");
        return model;
    }

    public IEnumerable<T> AllModels() => Models.AllModels();

    public IEnumerable<string> AllModelNames() => Models.AllModelNames();

    protected async Task<Dictionary<string, T>> ReadAsync(Func<string, Dictionary<string, T>?> parse)
    {
        var file = typeof(T).Name + ".json";
        var records = await jsonInvalidationService.ReadValidatedAsync(file, parse, networkService.DoContentJsonFetchAsync)
            ?? throw new IOException($"Failed to fetch {file}");
        return records.Count > 0 ? records : throw new InvalidDataException($"{file} holds nothing. The world's content is not whole.");
    }
}

/// <summary>A catalogue whose file holds several kinds of one record, each in a section of its own.</summary>
public sealed class MultiModelContainerService<TModel, TModelFile>(
    ILogger logger, NetworkService networkService, JsonInvalidationService jsonInvalidationService)
    : ModelContainerService<TModel>(logger, networkService, jsonInvalidationService)
    where TModel : Model
    where TModelFile : ModelFile<TModel>
{
    public override Task<Dictionary<string, TModel>> LoadModelDataAsync() =>
        ReadAsync(static text => CommonUtils.Deserialize<TModelFile>(text)?.BuildDictionary());
}
