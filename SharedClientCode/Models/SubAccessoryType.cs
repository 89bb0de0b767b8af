namespace Brindle.Battle;

public enum SubAccessoryType
{
    /// <summary>A perfume.</summary>
    Perf,

    /// <summary>A brooch.</summary>
    Broc,
}
