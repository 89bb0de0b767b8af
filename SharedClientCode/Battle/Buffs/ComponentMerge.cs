namespace Brindle.Battle;

/// <summary>Gathers the kinds of a component file. A name that several kinds use belongs to the last of them.</summary>
internal sealed class ComponentMerge<TBase>(string file)
    where TBase : BaseComponent
{
    public Dictionary<string, TBase> Components { get; } = [];

    public ComponentMerge<TBase> Add<T>(Dictionary<string, T>? components)
        where T : TBase
    {
        if (components == null)
        {
            throw new InvalidDataException($"{file} lacks \"{typeof(T).Name}\"; a kind without components needs an empty object");
        }

        foreach (var (name, component) in components)
        {
            Components[name] = component;
        }

        return this;
    }
}
