/*
 * Estimates tempo by testing each whole BPM against the song's rises in loudness. AnalyzeBpm reads
 * the clip's samples, CreateVolumeArray condenses them into one loudness value per short stretch,
 * and SearchBpm picks the tempo whose beat lines up best with the rises. A song without any sound
 * skips the search and gets a fixed tempo.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds a song's tempo: the one that fits best to the moments at which the song gets louder.</summary>
public static class RhythmGameUtils
{
    public const int MIN_BPM = 60;
    public const int MAX_BPM = 400;

    private const int BASE_FREQUENCY = 44100;
    private const int BASE_CHANNELS = 2;
    private const int BASE_SPLIT_SAMPLE_SIZE = 2205;
    private const int SilentBpm = 120;

    /// <returns>Beats per minute, the lowest of equally good ones; -1 without a clip.</returns>
    public static int AnalyzeBpm(AudioClip? clip)
    {
        if (clip is null)
            return -1;
        var samples = new float[clip.SampleCount * clip.Channels];
        clip.GetData(samples);
        // Counts interleaved values, so rate and channels both scale it and a stretch lasts about
        // 1/40 second: 2205 values at 44100 Hz stereo, 551 at 22050 Hz mono.
        var split = (int)((float)clip.SampleRate / BASE_FREQUENCY * ((float)clip.Channels / BASE_CHANNELS) * BASE_SPLIT_SAMPLE_SIZE);
        var volumes = CreateVolumeArray(samples, split);
        return volumes.Max() > 0 ? SearchBpm(volumes, (float)clip.SampleRate * clip.Channels / split) : SilentBpm;
    }

    /// <summary>Loudness of each stretch of the song, relative to the loudest one.</summary>
    private static float[] CreateVolumeArray(float[] samples, int split)
    {
        // Rounds up so that a partial last stretch has a slot; the minimum of 1 keeps Max from
        // throwing on an empty clip.
        var volumes = new float[Math.Max(1, (samples.Length + split - 1) / split)];
        for (var i = 0; i < samples.Length; i++)
            volumes[i / split] += samples[i] * samples[i];
        for (var i = 0; i < volumes.Length; i++)
            volumes[i] = MathF.Sqrt(volumes[i] / split);
        var loudest = volumes.Max();
        return loudest > 0 ? Array.ConvertAll(volumes, x => x / loudest) : volumes;
    }

    private static int SearchBpm(float[] volumes, float volumesPerSecond)
    {
        var (found, best) = (MIN_BPM, 0f);
        for (var bpm = MIN_BPM; bpm <= MAX_BPM; bpm++)
        {
            var (across, up) = (0f, 0f);
            for (var i = 0; i < volumes.Length - 1; i++)
            {
                // Each rise becomes an arrow turning once per beat. At 120 BPM and 40 volumes per
                // second, rises 20 volumes apart point the same way and add up, while rises off
                // the beat cancel out.
                var (sin, cos) = MathF.SinCos(bpm / 60f * i * MathF.Tau / volumesPerSecond);
                var louder = Math.Max(volumes[i + 1] - volumes[i], 0);
                (across, up) = (across + louder * cos, up + louder * sin);
            }
            var match = MathF.Sqrt(across * across + up * up);
            if (match > best)
                (found, best) = (bpm, match);
        }
        return found;
    }
}
