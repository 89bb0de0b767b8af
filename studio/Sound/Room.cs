namespace Nightlore.Studio;

/// <summary>The reverberation of a hall: eight echoes that feed each other and lose their high tones.</summary>
public sealed class Room(double seconds)
{
    private static readonly int[] lengths = [1557, 1933, 2281, 2659, 3079, 3541, 4049, 4663];
    private readonly float[][] lines = [.. lengths.Select(length => new float[length])];
    private readonly int[] places = new int[8];
    private readonly float[] dull = new float[8];
    private readonly float[] loss = [.. lengths.Select(length => (float)Math.Exp(-6.9 * length / (seconds * Sound.Rate)))];
    private readonly float[] leftBefore = new float[1100];
    private readonly float[] rightBefore = new float[1100];
    private float leftLow, rightLow;
    private int time;

    /// <summary>Adds the echoes to the sound. A loop is processed twice, so that its start contains the echoes of its end.</summary>
    public void Answer(Sound sent, Sound sound, bool ring)
    {
        if (ring) Pass(sent, null);
        Pass(sent, sound);
    }

    private void Pass(Sound sent, Sound? sound)
    {
        Span<float> read = stackalloc float[8];
        for (var i = 0; i < sent.Length; i++)
        {
            // A delay of 23 ms before the first echo makes the instruments sound nearer than the hall.
            var (left, right) = (leftBefore[time], rightBefore[time]);
            // Low tones get no echo, because they would make the sound unclear.
            leftLow += 0.035f * (sent.Left[i] - leftLow);
            rightLow += 0.035f * (sent.Right[i] - rightLow);
            (leftBefore[time], rightBefore[time]) = (sent.Left[i] - leftLow, sent.Right[i] - rightLow);
            if (++time == leftBefore.Length) time = 0;

            var sum = 0f;
            for (var n = 0; n < 8; n++)
            {
                dull[n] += 0.62f * (lines[n][places[n]] - dull[n]);
                read[n] = dull[n];
                sum += read[n];
            }
            sum *= 0.25f;
            for (var n = 0; n < 8; n++)
            {
                var input = (n & 1) == 0 ? left : right;
                lines[n][places[n]] = ((read[n] - sum) * loss[n]) + input;
                if (++places[n] == lines[n].Length) places[n] = 0;
            }
            if (sound == null) continue;
            sound.Left[i] += 0.5f * (read[0] - read[2] + read[4] - read[6]);
            sound.Right[i] += 0.5f * (read[1] - read[3] + read[5] - read[7]);
        }
    }
}
