using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>A part that turns about a joint, together with all parts that are attached to it. Parts are drawn from back to front.</summary>
/// <param name="Choice">The name of the variant, for parts of which only one is shown, such as the faces of a head.</param>
public sealed record PuppetPart(string Name, string? Parent, double X, double Y, Action<Ink> Draw, string? Choice = null);

/// <summary>A small figure made of parts, 420 x 620, facing left, its feet at 580.</summary>
public sealed class Puppet(PuppetPart[] parts)
{
    public const int Width = 420;
    public const int Height = 620;

    public PuppetPart[] Parts { get; } = parts;

    public void Draw(Ink ink, string choice = "Front")
    {
        foreach (var part in Parts)
            if (part.Choice is null || part.Choice == choice) part.Draw(ink);
    }

    /// <param name="turns">The angles in degrees by which parts are turned, together with all parts that are attached to them.</param>
    public void Draw(Ink ink, Dictionary<string, float> turns)
    {
        foreach (var part in Parts)
            if (part.Choice is null or "Front") ink.Within(PlaceOf(part), () => part.Draw(ink));

        SKMatrix PlaceOf(PuppetPart part) =>
            (part.Parent is null ? SKMatrix.Identity : PlaceOf(Parts.First(p => p.Name == part.Parent)))
                .PreConcat(SKMatrix.CreateRotationDegrees(turns.GetValueOrDefault(part.Name), (float)part.X, (float)part.Y));
    }

    /// <summary>Saves the parts in one picture, with a list beside it of their places in the file and on the figure, and of their joints.</summary>
    /// <param name="scale">The scale of the picture. Figures in crowds are smaller.</param>
    /// <param name="way">The manner in which the character moves.</param>
    public void Save(string file, float scale = 1, string? way = null)
    {
        var (cuts, width, height) = LayerSheet.Cut((int)(Width * scale), (int)(Height * scale), Array.ConvertAll(Parts, p => new Action<Ink>(ink =>
        {
            ink.Canvas.Save();
            ink.Canvas.Scale(scale);
            p.Draw(ink);
            ink.Canvas.Restore();
        })));
        Picture.Save(file, width, height, canvas =>
        {
            foreach (var cut in cuts) cut?.DrawTo(canvas);
        });
        var list = Parts.Zip(cuts).Where(p => p.Second is not null).Select(p => new
        {
            p.First.Name,
            p.First.Choice,
            p.First.Parent,
            Pivot = new[] { p.First.X, p.First.Y },
            p.Second!.From,
            p.Second.To,
        });
        File.WriteAllText(Path.ChangeExtension(file, ".json"),
            JsonSerializer.Serialize(new { Size = new[] { Width, Height }, Feet = new[] { 210, 580 }, Scale = scale, Way = way, Parts = list }));
    }
}
