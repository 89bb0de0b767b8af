namespace Brindle.Battle;

public interface IShallowClonable<out T>
{
    /// <summary>A copy, member by member, that shares all objects.</summary>
    T ShallowClone();
}
