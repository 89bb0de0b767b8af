using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Mixes the colours of the pictures: shadows contain the colour of the night, lights that of the lamp. Pure black and grey are avoided.</summary>
public static class Shade
{
    public static readonly SKColor Night = SKColor.Parse("1c1440");
    public static readonly SKColor Ink = SKColor.Parse("120d30");
    public static readonly SKColor Lamp = SKColor.Parse("ffc07a");
    public static readonly SKColor Moon = SKColor.Parse("a9c4ff");
    public static readonly SKColor Cream = SKColor.Parse("ffe2b8");

    public static SKColor Of(string hex) => SKColor.Parse(hex);

    public static SKColor Mix(SKColor a, SKColor b, double t)
    {
        t = Math.Clamp(t, 0, 1);
        byte Part(byte x, byte y) => (byte)Math.Round(x + (y - x) * t);
        return new SKColor(Part(a.Red, b.Red), Part(a.Green, b.Green), Part(a.Blue, b.Blue), Part(a.Alpha, b.Alpha));
    }

    public static SKColor Mix(SKColor a, string b, double t) => Mix(a, Of(b), t);

    public static SKColor Dark(SKColor c, double t = .3) => Mix(c, Night, t);

    public static SKColor Lit(SKColor c, double t = .2) => Mix(c, Cream, t);

    public static SKColor Faded(this SKColor c, double opacity) => c.WithAlpha((byte)Math.Round(c.Alpha * Math.Clamp(opacity, 0, 1)));
}
