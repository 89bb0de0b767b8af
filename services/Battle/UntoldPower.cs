using Brindle;
using Brindle.Battle;

namespace Nightlore;

/// <summary>Stands in for a power that the server leaves out; always the same for the same player.</summary>
public static class UntoldPower
{
    public static ulong Of(string name) => Of(Hashing.FNV1a(name), 4000, 8000);

    public static ulong Of(int seed, int min, int max) => (ulong)new SubtractiveGenerator(seed).Next(min, max);
}
