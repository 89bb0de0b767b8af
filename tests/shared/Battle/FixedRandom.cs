using Brindle.Battle;

namespace Nightlore.Tests;

/// <summary>Gives out the chosen numbers in their order, and counts the draws.</summary>
internal sealed class FixedRandom(params double[] units) : IBattleRandom
{
    public int Draws { get; private set; }

    public int RandomNext() => (int)(RandomNextDouble() * int.MaxValue);

    public int RandomNext(int max) => (int)(RandomNextDouble() * max);

    public int RandomNext(int min, int max) => min + RandomNext(max - min);

    public double RandomNextDouble() => units[Draws++ % units.Length];
}
