namespace Brindle.Battle;

public interface IModelContainerProvider<T>
    where T : Model
{
    /// <summary>The record of that name, or null.</summary>
    T? Get(string type);
}
