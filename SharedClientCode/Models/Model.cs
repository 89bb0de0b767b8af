namespace Brindle.Battle;

/// <summary>A piece of the game's content. It is shared by all who name it, so nobody changes it.</summary>
public abstract class Model
{
    /// <summary>The key in the catalogue, which sets it.</summary>
    public string Name { get; set; } = null!;

    public virtual string NameKey => Name + "Name";

    public override string ToString() => Name;
}
