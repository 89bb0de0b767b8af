using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Duskmere;

/// <summary>Every random pick outside battles, which have a seeded source of their own. For one thread at a time.</summary>
public class CryptoRandom : RandomNumberGenerator
{
    private readonly RandomNumberGenerator r = Create();
    private readonly byte[] draw = new byte[4];

    public override void GetBytes(byte[] data) => r.GetBytes(data);

    /// <summary>At least 0 and below 1.</summary>
    public double NextDouble()
    {
        GetBytes(draw);
        return BinaryPrimitives.ReadUInt32LittleEndian(draw) / 4294967296.0;
    }

    public int Next() => Next(0, int.MaxValue);

    public int Next(int maxValue) => Next(0, maxValue);

    /// <summary>At least the first value and below the second.</summary>
    public int Next(int minValue, int maxValue) =>
        (int)(minValue + (long)Math.Floor(((long)maxValue - minValue) * NextDouble()));

    protected override void Dispose(bool disposing)
    {
        if (disposing)
        {
            r.Dispose();
        }

        base.Dispose(disposing);
    }
}
