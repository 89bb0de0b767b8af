using NVorbis;

namespace Nightlore.Engine;

internal static class OggFile
{
    public static AudioClip Read(string name, Stream stream)
    {
        try
        {
            using var reader = new VorbisReader(stream, closeOnDispose: false);
            var samples = new short[Math.Max(reader.TotalSamples, 0) * reader.Channels];
            var buffer = new float[4096 * reader.Channels];
            var count = 0;
            while (reader.ReadSamples(buffer, 0, buffer.Length) is > 0 and var read)
            {
                if (count + read > samples.Length)
                    Array.Resize(ref samples, Math.Max(samples.Length * 2, count + read));
                for (var i = 0; i < read; i++)
                    samples[count++] = AudioClip.ToShort(buffer[i]);
            }
            if (count != samples.Length)
                Array.Resize(ref samples, count);
            return new(name, reader.Channels, reader.SampleRate, samples);
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            throw new InvalidDataException($"The sound '{name}' can't be decoded: {e.Message}", e);
        }
    }
}
