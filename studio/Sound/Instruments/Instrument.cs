using System.Text.Json.Serialization;

namespace Nightlore.Studio;

/// <summary>An instrument, which can play one note at a time. The numbers for each instrument are in <c>content/music/instruments.json</c>.</summary>
[JsonPolymorphic(TypeDiscriminatorPropertyName = "kind")]
[JsonDerivedType(typeof(Struck), "struck")]
[JsonDerivedType(typeof(Plucked), "plucked")]
[JsonDerivedType(typeof(Bowed), "bowed")]
[JsonDerivedType(typeof(Blown), "blown")]
[JsonDerivedType(typeof(Rustled), "rustled")]
public abstract record Instrument
{
    /// <summary>Returns how long a note of this length sounds, including its end.</summary>
    public abstract double Sounding(double frequency, double seconds);

    /// <summary>Writes one note into cleared samples.</summary>
    public abstract void Play(double frequency, double seconds, double force, Sound sound, int count, Random chance);
}
