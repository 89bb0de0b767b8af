using OggVorbisEncoder;

namespace Nightlore.Studio;

public static class OggFile
{
    private const int Block = 4096;

    /// <summary>The number of samples at the start that decoders leave out.</summary>
    private const int RunUp = 1024;

    /// <summary>Locked until the header is written, because all encoders share tables that change with the quality.</summary>
    private static readonly System.Threading.Lock beginning = new();

    /// <summary>Writes a sound. In a loop, the samples before the start are those of its end, so that the transition is smooth.</summary>
    public static void Write(string file, Sound sound, bool loop, bool mono, float quality)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        using var output = File.Create(file);
        float[][] channels = mono
            ? [LedIn([.. sound.Left.Zip(sound.Right, (left, right) => (left + right) / 2)], loop)]
            : [LedIn(sound.Left, loop), LedIn(sound.Right, loop)];
        // The serial number is fixed, so that the same notes give the same file.
        var stream = new OggStream(1);
        ProcessingState state;
        lock (beginning)
        {
            var info = VorbisInfo.InitVariableBitRate(channels.Length, Sound.Rate, quality);
            state = ProcessingState.Create(info);
            stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
            stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
            stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        }
        Flush(stream, output, force: true);

        var length = channels[0].Length;
        for (var at = 0; at < length; at += Block)
        {
            state.WriteData(channels, Math.Min(Block, length - at), at);
            Drain(state, stream, output);
        }
        state.WriteEndOfStream();
        Drain(state, stream, output);
        Flush(stream, output, force: true);
    }

    private static float[] LedIn(float[] samples, bool loop) =>
        loop ? [.. samples[^RunUp..], .. samples] : [.. new float[RunUp], .. samples];

    private static void Drain(ProcessingState state, OggStream stream, Stream output)
    {
        while (!stream.Finished && state.PacketOut(out var packet))
        {
            stream.PacketIn(packet);
            Flush(stream, output, force: false);
        }
    }

    private static void Flush(OggStream stream, Stream output, bool force)
    {
        while (stream.PageOut(out var page, force))
        {
            output.Write(page.Header);
            output.Write(page.Body);
        }
    }
}
