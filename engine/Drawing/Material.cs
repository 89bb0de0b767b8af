namespace Nightlore.Engine;

/// <summary>An effect with values for its properties, shared by all that is drawn with it.</summary>
public sealed class Material(Effect effect)
{
    public string Name { get; set; } = effect.Name;
    public Effect Effect { get; } = effect;
    public PropertyBlock Properties { get; } = new();

    public Material Copy()
    {
        var copy = new Material(Effect) { Name = Name };
        copy.Properties.CopyFrom(Properties);
        return copy;
    }
}
