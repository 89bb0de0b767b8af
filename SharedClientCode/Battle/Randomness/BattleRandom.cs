namespace Brindle.Battle;

public sealed class BattleRandom(SubtractiveGenerator generator) : IBattleRandom
{
    public BattleRandom(int seed)
        : this(new SubtractiveGenerator(seed))
    {
    }

    public int RandomNext() => generator.Next();

    public int RandomNext(int max) => generator.Next(max);

    public int RandomNext(int min, int max) => generator.Next(min, max);

    public double RandomNextDouble() => generator.NextDouble();
}
