using System.Buffers.Binary;

namespace Nightlore.Engine;

internal static class WavFile
{
    private const int Pcm = 1;
    private const int IeeeFloat = 3;
    private const int Extensible = 0xFFFE;

    public static AudioClip Read(string name, ReadOnlySpan<byte> file)
    {
        ReadOnlySpan<byte> format = default;
        var at = 12;
        while (at + 8 <= file.Length)
        {
            var id = file.Slice(at, 4);
            var size = BinaryPrimitives.ReadUInt32LittleEndian(file[(at + 4)..]);
            var body = file.Slice(at + 8, (int)Math.Min(size, file.Length - at - 8));
            if (id.SequenceEqual("fmt "u8))
                format = body;
            else if (id.SequenceEqual("data"u8))
                return Decode(name, format, body);
            if (size > file.Length)
                break;
            at += 8 + (int)size + (int)(size & 1);
        }
        throw new InvalidDataException($"The sound '{name}' is a WAV file without data.");
    }

    private static AudioClip Decode(string name, ReadOnlySpan<byte> format, ReadOnlySpan<byte> data)
    {
        if (format.Length < 16)
            throw new InvalidDataException($"The sound '{name}' is a WAV file without a format before its data.");

        var kind = BinaryPrimitives.ReadUInt16LittleEndian(format);
        if (kind == Extensible && format.Length >= 26)
            kind = BinaryPrimitives.ReadUInt16LittleEndian(format[24..]);
        var channels = BinaryPrimitives.ReadUInt16LittleEndian(format[2..]);
        var rate = BinaryPrimitives.ReadInt32LittleEndian(format[4..]);
        var bits = BinaryPrimitives.ReadUInt16LittleEndian(format[14..]);
        if (channels == 0 || rate <= 0 || (kind, bits) is not ((Pcm, 8 or 16 or 24 or 32) or (IeeeFloat, 32)))
            throw new InvalidDataException(
                $"The sound '{name}' is a WAV file of kind {kind} with {channels} channels of {bits} bits at {rate}; 8 to 32 bits whole or 32 bits floating can be read.");

        var width = bits / 8;
        var samples = new short[data.Length / width / channels * channels];
        for (var i = 0; i < samples.Length; i++)
        {
            var sample = data.Slice(i * width, width);
            samples[i] = (kind, bits) switch
            {
                (IeeeFloat, _) => AudioClip.ToShort(BinaryPrimitives.ReadSingleLittleEndian(sample)),
                (_, 8) => (short)((sample[0] - 128) << 8),
                _ => BinaryPrimitives.ReadInt16LittleEndian(sample[(width - 2)..]),
            };
        }
        return new(name, channels, rate, samples);
    }
}
