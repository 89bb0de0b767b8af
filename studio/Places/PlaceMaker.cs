using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Makes all places as full screens, and small for lists. Places for battles are also made in layers.</summary>
public sealed class PlaceMaker : IMaker
{
    /// <summary>How much of the ground is in the picture of the background too, so that no gap appears when the layers move apart.</summary>
    private const int Overlap = 140;

    /// <summary>All places and close-ups that fill a screen.</summary>
    public static IEnumerable<KeyValuePair<string, Action<Ink>>> All =>
        Places.All.Concat(SeasonPlaces.All).Concat(SeasonScenes.All).Concat(Closeups.All).Concat(Views.All);

    public IEnumerable<Work> Works(string content)
    {
        foreach (var (name, draw) in All)
        {
            yield return new Work($"uibg_{name}.png", name, file => Picture.Save(file, Nightscape.Width, Nightscape.Height, canvas => draw(new Ink(canvas))));
            yield return new Work($"Wide_{name}.png", name, file => PlacesAround.Save(file, draw));
            yield return new Work($"HSSBG_{name}.png", name, file => Small(file, draw)) { Aliases = name == "academy" ? ["HSSBG_default"] : [] };
        }
        foreach (var (name, (width, draw)) in SeasonPlaces.Wide)
            yield return new Work($"uibg_{name}.png", name, file => Picture.Save(file, width, Nightscape.Height, canvas => draw(new Ink(canvas))));
        foreach (var (name, field) in Battlefields.All)
        {
            yield return new Work($"Back_{name}.png", name,
                file => Picture.Save(file, Nightscape.Width, Nightscape.Height, canvas => field.Draw(new Ink(canvas), withFront: false)))
            {
                Parts = new()
                {
                    ["Far"] = [0, 0, Nightscape.Width, Battlefield.Ground + Overlap],
                    ["Ground"] = [0, Battlefield.Ground, Nightscape.Width, Nightscape.Height - Battlefield.Ground],
                },
            };
            yield return new Work($"WideBack_{name}.png", name,
                file => Picture.Save(file, Wide(Battlefield.WideRight - Battlefield.WideLeft), Wide(Nightscape.Height), canvas =>
            {
                canvas.Scale(Battlefield.WideScale);
                canvas.Translate(-Battlefield.WideLeft, 0);
                field.Draw(new Ink(canvas) { Left = Battlefield.WideLeft, Right = Battlefield.WideRight }, withFront: false);
            }))
            {
                Parts = new()
                {
                    ["Far"] = [0, 0, Wide(Battlefield.WideRight - Battlefield.WideLeft), Wide(Battlefield.Ground + Overlap)],
                    ["Ground"] = [0, Wide(Battlefield.Ground), Wide(Battlefield.WideRight - Battlefield.WideLeft),
                        Wide(Nightscape.Height - Battlefield.Ground)],
                },
            };
            yield return new Work($"Front_{name}.png", name,
                file => Picture.Save(file, Nightscape.Width, Battlefield.FrontHeight, canvas => field.DrawFront(new Ink(canvas))));
        }
    }

    private static int Wide(int length) => (int)(length * Battlefield.WideScale);

    private static void Small(string file, Action<Ink> draw)
    {
        using var place = Picture.Draw(Nightscape.Width, Nightscape.Height, canvas => draw(new Ink(canvas)));
        Picture.Save(file, 360, 540, canvas => canvas.DrawImage(place, new SKRect(0, 300, 1080, 1920), new SKRect(0, 0, 360, 540),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)));
    }
}
