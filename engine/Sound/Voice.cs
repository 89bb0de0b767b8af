namespace Nightlore.Engine;

/// <summary>
/// One playing clip. The head is the next sample to be mixed; the sample that is heard is a little behind it.
/// All fields except the volatile ones are used only under the mixer's lock.
/// </summary>
internal sealed class Voice(AudioClip clip, MixerGroup? output, int mixerRate, long startsAt, double position, float pitch = 1)
{
    /// <summary>The number of samples over which a stopped or paused voice fades out, because a sudden end would click.</summary>
    private const int TailSamples = 256;

    /// <summary>The number of samples after the current one that interpolation needs.</summary>
    private const int InterpolationSamples = 3;

    private readonly double step = (double)clip.SampleRate / mixerRate * pitch;
    private double head = position;
    private long headSample = startsAt;
    private double anchor = position;
    private long anchorSample = startsAt;
    private float lastGain = -1;
    private bool isPaused;
    private bool isStopped;

    public volatile float Volume = 1;
    public volatile bool Loop;
    public volatile MixerGroup? Output = output;

    public AudioClip Clip { get; } = clip;

    /// <summary>The mixer's sample at which the clip began or will begin.</summary>
    public long StartsAt { get; } = startsAt;

    /// <summary>Whether all samples were mixed; the last of them may not have been heard yet.</summary>
    public bool IsMixed { get; private set; }

    /// <summary>Whether another voice plays the same sound. This one continues silently, and is heard when the other one stops.</summary>
    public bool IsDuplicate { get; set; }

    /// <summary>Whether another voice plays the same sample of the same clip, and louder. Of equally loud ones, the first is heard.</summary>
    public bool IsDuplicateOf(Voice other, bool isLater) =>
        ReferenceEquals(Clip, other.Clip) && head == other.head && step == other.step && headSample == other.headSample && ReferenceEquals(Output, other.Output)
        && !other.isStopped && !other.isPaused && (other.Volume > Volume || isLater && other.Volume == Volume);

    public bool HasEnded(double heard) => IsMixed && heard >= headSample;

    /// <summary>The place in the clip that is heard at the mixer's given sample.</summary>
    public double PositionAt(double heard)
    {
        if (isPaused)
            return head;
        if (heard <= anchorSample)
            return anchor;
        var position = head - (headSample - heard) * step;
        if (position >= 0)
            return Math.Min(position, Clip.SampleCount);
        return Clip.SampleCount == 0 ? 0 : (position % Clip.SampleCount + Clip.SampleCount) % Clip.SampleCount;
    }

    public void Seek(double position, long nextSample)
    {
        head = anchor = position;
        headSample = anchorSample = Math.Max(nextSample, StartsAt);
        IsMixed = false;
    }

    public void Pause(long nextSample)
    {
        if (isPaused || IsMixed)
            return;
        isPaused = true;
        EndUnheard(nextSample);
    }

    public void Resume(long nextSample)
    {
        if (!isPaused)
            return;
        isPaused = false;
        anchor = head;
        headSample = anchorSample = Math.Max(nextSample, StartsAt);
    }

    public void Stop(long nextSample)
    {
        isStopped = true;
        EndUnheard(nextSample);
    }

    /// <summary>Adds the voice to a stereo block. Returns false when it has ended.</summary>
    public bool Mix(Span<float> block, long firstSample)
    {
        var frames = block.Length / 2;
        var gain = IsDuplicate ? 0 : Volume * (Output?.Gain ?? 1);
        if (lastGain < 0)
            lastGain = gain;

        if (isStopped || isPaused)
        {
            FadeAway(block, frames);
            return !isStopped;
        }
        if (headSample >= firstSample + frames)
        {
            lastGain = gain;
            return true;
        }

        var skip = (int)Math.Max(headSample - firstSample, 0);
        var mixed = Render(block[(skip * 2)..], frames - skip, lastGain, gain);
        headSample = firstSample + skip + mixed;
        lastGain = gain;
        IsMixed = mixed < frames - skip;
        return !IsMixed;
    }

    /// <summary>A voice that hasn't begun ends without a fade.</summary>
    private void EndUnheard(long nextSample)
    {
        if (nextSample <= StartsAt)
            lastGain = 0;
    }

    private void FadeAway(Span<float> block, int frames)
    {
        if (lastGain <= 0 || IsMixed)
            return;
        var here = head;
        Render(block, Math.Min(frames, TailSamples), lastGain, 0);
        head = here;
        lastGain = 0;
    }

    /// <summary>Mixes samples, and returns how many there were before the clip ended.</summary>
    private int Render(Span<float> block, int frames, float fromGain, float toGain)
    {
        var count = Clip.SampleCount;
        var done = 0;
        while (done < frames)
        {
            if (head >= count)
            {
                if (!Loop || count == 0)
                {
                    head = count;
                    return done;
                }
                head -= count;
            }

            var run = (int)Math.Min(frames - done, Math.Ceiling((count - head) / step));
            Clip.EnsureDecoded((long)head - 1, (long)(head + run * step) + InterpolationSamples);
            var slope = (toGain - fromGain) / frames;
            var gain = (fromGain + slope * done) * AudioClip.ToFloat;
            if (gain == 0 && slope == 0)
                head += run * step;
            else if (step == 1 && head == Math.Floor(head))
                RenderPlain(block.Slice(done * 2, run * 2), gain, slope * AudioClip.ToFloat);
            else
                RenderResampled(block.Slice(done * 2, run * 2), gain, slope * AudioClip.ToFloat);
            done += run;
        }
        if (Loop && head >= count)
            head -= count;
        return done;
    }

    private void RenderPlain(Span<float> block, float gain, float slope)
    {
        var channels = Clip.Channels;
        var right = channels > 1 ? 1 : 0;
        while (block.Length > 1)
        {
            var source = Clip.From((int)head);
            var frames = Math.Min(block.Length / 2, source.Length / channels);
            for (int i = 0, at = 0; i < frames * 2; i += 2, at += channels)
            {
                block[i] += source[at] * gain;
                block[i + 1] += source[at + right] * gain;
                gain += slope;
            }
            head += frames;
            block = block[(frames * 2)..];
        }
    }

    /// <summary>Interpolates between samples by a cubic curve: a straight line would sound dull and rough.</summary>
    private void RenderResampled(Span<float> block, float gain, float slope)
    {
        var right = Clip.Channels > 1 ? 1 : 0;
        for (var i = 0; i + 1 < block.Length; i += 2)
        {
            var at = (int)head;
            var t = (float)(head - at);
            block[i] += Interpolate(at, t, 0) * gain;
            block[i + 1] += (right == 0 ? Interpolate(at, t, 0) : Interpolate(at, t, 1)) * gain;
            gain += slope;
            head += step;
        }
    }

    private float Interpolate(int at, float t, int channel)
    {
        float a = Sample(at - 1, channel), b = Sample(at, channel), c = Sample(at + 1, channel), d = Sample(at + 2, channel);
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    }

    private short Sample(int at, int channel)
    {
        var count = Clip.SampleCount;
        if (at < 0)
            at = Loop ? at + count : 0;
        else if (at >= count)
            at = Loop ? at - count : count - 1;
        return Clip.At(at, channel);
    }
}
