namespace Nightlore.Studio;

/// <summary>One note: start and length in beats, pitch as a semitone (60 = middle C), force from 0 to 1.</summary>
public readonly record struct Note(double Start, double Length, double Pitch, double Force)
{
    public double Frequency => 440 * Math.Pow(2, (Pitch - 69) / 12);
}
