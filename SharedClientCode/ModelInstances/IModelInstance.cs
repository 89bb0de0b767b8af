namespace Brindle.Battle;

/// <summary>Something that names its content record and keeps the record at hand.</summary>
public interface IModelInstance<T>
    where T : Model
{
    T? ModelSingleton { get; set; }

    /// <summary>Looks the record up by its name.</summary>
    void CacheSingleton(IModelContainerProvider<T> provider);

    void CacheSingleton(T? model);
}
