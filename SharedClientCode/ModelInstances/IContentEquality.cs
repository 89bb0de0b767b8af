/*
 * Lets ContentEquality compare two instances by what they hold, not by reference.
 */
namespace Brindle.Battle;

public interface IContentEquality<in T>
{
    bool ContentsAreEqual(T? other);
}
