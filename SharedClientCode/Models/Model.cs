namespace Brindle.Battle;

/// <summary>A record of the game's content. All parts of the program share it, so it must not be changed.</summary>
public abstract class Model
{
    /// <summary>The key in the catalogue, which sets it.</summary>
    public string Name { get; set; } = null!;

    public virtual string NameKey => Name + "Name";

    public override string ToString() => Name;
}
