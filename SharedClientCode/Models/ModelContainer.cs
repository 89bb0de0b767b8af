namespace Brindle.Battle;

/// <summary>A catalogue of records by name. Reading a record sets its name to its key.</summary>
public sealed class ModelContainer<T>(Dictionary<string, T> data)
    where T : Model
{
    public T? Get(string type)
    {
        if (!data.TryGetValue(type, out var model)) return null;

        // Battles look records up on every core at once: writing only what is new keeps them out of each other's way.
        if (model.Name != type) model.Name = type;
        return model;
    }

    public IEnumerable<T> AllModels()
    {
        foreach (var (name, model) in data)
        {
            model.Name = name;
            yield return model;
        }
    }

    public IEnumerable<string> AllModelNames()
    {
        foreach (var name in data.Keys) yield return name;
    }
}
