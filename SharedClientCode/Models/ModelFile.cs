namespace Brindle.Battle;

/// <summary>A catalogue file that is more than a plain map of names to records.</summary>
public abstract class ModelFile<T>
{
    public abstract Dictionary<string, T> BuildDictionary();
}
