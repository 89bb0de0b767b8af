namespace Brindle.Battle;

/// <summary>
/// A part of the battle rules, with its parameters. One object serves every battle of the process, so it never keeps state:
/// that belongs in the property bag of the buff or the monster.
/// </summary>
public abstract class BaseComponent : Model
{
    protected static bool SharesFlag(List<string>? flags, List<string>? others)
    {
        if (flags == null || others == null)
        {
            return false;
        }

        foreach (var flag in flags)
        {
            if (others.Contains(flag))
            {
                return true;
            }
        }

        return false;
    }
}
