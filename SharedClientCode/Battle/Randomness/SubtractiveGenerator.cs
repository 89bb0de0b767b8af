namespace Brindle.Battle;

/// <summary>
/// Knuth's subtractive generator with 55 lagged values. Client and server must draw the same numbers to the bit,
/// so the sequence is fixed here and not left to the runtime.
/// </summary>
public sealed class SubtractiveGenerator
{
    private const int Modulus = int.MaxValue;
    private const int SeedConstant = 161803398;

    /// <summary>The double next to 1/2147483647. Multiplying by it differs from dividing in the last bit of some samples.</summary>
    private const double UnitStep = 4.656612875245797e-10;

    /// <summary>Entry 0 is never used.</summary>
    private readonly int[] lagged = new int[56];

    private int first;
    private int second = 21;

    public SubtractiveGenerator(int seed)
    {
        unchecked
        {
            var last = SeedConstant - (seed == int.MinValue ? Modulus : Math.Abs(seed));
            lagged[55] = last;
            var next = 1;
            for (var i = 1; i < 55; i++)
            {
                var place = 21 * i % 55;
                lagged[place] = next;
                next = last - next;
                if (next < 0)
                {
                    next += Modulus;
                }

                last = lagged[place];
            }

            for (var round = 0; round < 4; round++)
            {
                for (var i = 1; i < 56; i++)
                {
                    lagged[i] -= lagged[1 + (i + 30) % 55];
                    if (lagged[i] < 0)
                    {
                        lagged[i] += Modulus;
                    }
                }
            }
        }
    }

    public int Next() => RawDraw();

    public int Next(int max)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(max);
        return (int)(NextDouble() * max);
    }

    public int Next(int min, int max)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(min, max);
        var range = (long)max - min;
        if (range <= Modulus)
        {
            return (int)(NextDouble() * range) + min;
        }

        var sample = RawDraw();
        if (RawDraw() % 2 == 0)
        {
            sample = -sample;
        }

        var unit = (sample + 2147483646.0) / 4294967293.0;
        return unchecked((int)((long)(unit * range) + min));
    }

    public double NextDouble() => RawDraw() * UnitStep;

    private int RawDraw()
    {
        first = first == 55 ? 1 : first + 1;
        second = second == 55 ? 1 : second + 1;

        var sample = unchecked(lagged[first] - lagged[second]);
        if (sample == Modulus)
        {
            sample--;
        }
        else if (sample < 0)
        {
            sample += Modulus;
        }

        lagged[first] = sample;
        return sample;
    }
}
