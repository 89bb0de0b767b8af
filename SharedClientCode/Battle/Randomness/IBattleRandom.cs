namespace Brindle.Battle;

/// <summary>The only source of chance in a battle.</summary>
public interface IBattleRandom
{
    /// <summary>0 to 2147483646.</summary>
    int RandomNext();

    /// <summary>0 to max - 1.</summary>
    int RandomNext(int max);

    /// <summary>min to max - 1.</summary>
    int RandomNext(int min, int max);

    /// <summary>0 or more, below 1.</summary>
    double RandomNextDouble();
}
