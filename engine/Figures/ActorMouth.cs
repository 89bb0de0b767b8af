namespace Nightlore.Engine;

/// <summary>Opens a mouth by the loudness of a voice, or by itself in the rhythm of speech.</summary>
public sealed class ActorMouth
{
    /// <summary>Syllables in a second at the speed 1.</summary>
    private const float Syllables = 0.52f;

    private readonly float[] heard = new float[1024];
    private float gain;
    private float speed;
    private float syllable;
    private float loudness;

    /// <summary>The sound that moves the mouth, if any.</summary>
    public AudioSource? Voice { get; private set; }

    public bool IsMumbling => speed > 0;

    /// <summary>How far the mouth is open, from 0 to 1.</summary>
    public float Opening { get; private set; }

    /// <summary>Whether the mouth is round, as for an o.</summary>
    public bool IsRound { get; private set; }

    /// <summary>Whether the opening comes from this class. If not, it is left to motions.</summary>
    internal bool IsOpenedByItself => Voice is not null || IsMumbling || Opening > 0;

    public void Listen(AudioSource voice, float gain) => (Voice, this.gain, speed) = (voice, gain, 0);

    public void Mumble(float speed) => (Voice, this.speed) = (null, speed);

    public void Shut() => (Voice, speed) = (null, 0);

    internal void Update(float seconds, Random random)
    {
        var wanted = 0f;
        if (Voice is { } voice)
            wanted = voice == null ? 0 : Hear(voice);
        else if (IsMumbling)
            wanted = Speak(seconds, random);

        // Lips open faster than they close.
        Opening += (wanted - Opening) * (1 - MathF.Exp(-seconds * (wanted > Opening ? 30 : 18)));
        if (wanted == 0 && Opening < 0.02f)
            Opening = 0;
        if (Opening < 0.1f)
            IsRound = random.Next(3) == 0;
    }

    private float Hear(AudioSource voice)
    {
        voice.GetOutputData(heard);
        var sum = 0f;
        foreach (var sample in heard)
            sum += sample * sample;
        return Math.Min(MathF.Sqrt(sum / heard.Length) * gain, 1);
    }

    private float Speak(float seconds, Random random)
    {
        var before = MathF.Floor(syllable);
        syllable += seconds * speed * Syllables;
        if (MathF.Floor(syllable) > before)
            loudness = random.Next(6) == 0 ? 0.05f : 0.45f + 0.55f * random.NextSingle();
        return loudness * MathF.Abs(MathF.Sin(syllable * MathF.PI));
    }
}
