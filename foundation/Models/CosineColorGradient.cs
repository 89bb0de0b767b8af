using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Colour palettes whose channels follow cosines.</summary>
public static class CosineColorGradient
{
    private const float Third = 0.33333334f;
    private const float TwoThirds = 0.6666667f;

    public static readonly CosineGradientParams RainbowSawtooth = new(new(0.5f), new(1), new(1), new(0, Third, TwoThirds));
    public static readonly CosineGradientParams YellowGreenBlue = new(new(0.65f, 0.5f, 0.31f), new(0.35f), new(0.35f), new(0.35f));
    public static readonly CosineGradientParams BlueWhiteRed = new(new(0.66f, 0.56f, 0.68f), new(0.718f, 0.438f, 0.72f),
        new(0.52f, 0.8f, 0.52f), new(-0.43f, -0.397f, -0.083f));
    public static readonly CosineGradientParams BlueMagentaOrange = new(new(0.938f, 0.328f, 0.718f), new(0.0659f, 0.438f, 0.328f),
        new(0.388f, 0.388f, 0.296f), new(2.538f, 2.478f, 0.168f));

    public readonly record struct CosineGradientParams(Vector3 Offset, Vector3 Amplitude, Vector3 Freq, Vector3 Phase)
    {
        public Color Blend(float t) => CosineColorGradient.Blend(t, Offset, Amplitude, Freq, Phase);
    }

    public static CosineGradientParams Rainbow => new(new(0.5f), new(0.5f), new(1), new(0, Third, TwoThirds));
    public static CosineGradientParams Rainbow2 => new(new(0.5f), new(TwoThirds), new(1), new(0, Third, TwoThirds));
    public static CosineGradientParams Rainbow3 => new(new(0.5f), new(0.75f), new(1), new(0, Third, TwoThirds));
    public static CosineGradientParams BlueCyan => new(new(0, 1, 1), new(0, 0.5f, 0.5f), new(1, 0.5f, Third), new(0, 0.5f, TwoThirds));
    public static CosineGradientParams OrangeBlue => new(new(0.5f), new(0.5f), new(0.8f, 0.8f, 0.5f), new(0, 0.2f, 0.5f));
    public static CosineGradientParams GreenMagenta =>
        new(new(TwoThirds, 0.5f, 0.5f), new(0.5f, TwoThirds, 0.5f), new(TwoThirds, TwoThirds, 0.5f), new(0.2f, 0, 0.5f));
    public static CosineGradientParams GreenRed => new(new(0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(0.5f, 0, 0));
    public static CosineGradientParams GreenCyan => new(new(0, 0.5f, 0.5f), new(0, 0.5f, 0.5f), new(0, Third, 0.5f), new(0, TwoThirds, 0.5f));
    public static CosineGradientParams YellowRed => new(new(0.5f, 0.5f, 0), new(0.5f, 0.5f, 0), new(1, 0.5f, 0), Vector3.Zero);
    public static CosineGradientParams RedBlue => new(new(0.5f, 0, 0.5f), new(0.5f, 0, 0.5f), new(0.5f, 0, 0.5f), new(0, 0, 0.5f));
    public static CosineGradientParams CyanMagenta =>
        new(new(0.61f, 0.498f, 0.65f), new(0.388f, 0.498f, 0.35f), new(0.53f, 0.498f, 0.62f), new(3.438f, 3.012f, 4.025f));
    public static CosineGradientParams MagentaGreen =>
        new(new(0.59f, 0.811f, 0.12f), new(0.41f, 0.392f, 0.59f), new(0.94f, 0.548f, 0.278f), new(-4.242f, -6.611f, -4.045f));

    /// <summary>Returns the colour of a palette. Its alpha is 2, which is clamped when the colour is drawn.</summary>
    public static Color Blend(float t, Vector3 offset, Vector3 amplitude, Vector3 freq, Vector3 phase) =>
        new(Channel(t, offset.X, amplitude.X, freq.X, phase.X), Channel(t, offset.Y, amplitude.Y, freq.Y, phase.Y),
            Channel(t, offset.Z, amplitude.Z, freq.Z, phase.Z), 2);

    private static float Channel(float t, float offset, float amplitude, float freq, float phase) =>
        offset + amplitude * MathF.Cos(6.2831855f * (freq * t + phase));
}
