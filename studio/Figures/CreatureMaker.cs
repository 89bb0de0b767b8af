using System.Text.Json.Nodes;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Makes the same set of pictures for creatures as for people, so that screens can show both in the same way.</summary>
public sealed class CreatureMaker : IMaker
{
    private static readonly House wild = new() { Name = "Wild", Colour = "#f4806a", Cloth = "#3a2440" };

    /// <summary>The scale of the small figures of raid monsters, which fight alone against a team and are shown larger.</summary>
    private const float LargeScale = 2;

    public IEnumerable<Work> Works(string content)
    {
        var large = JsonNode.Parse(File.ReadAllText(Path.Combine(content, "data", "Server", "Raids.json")))!["Monsters"]!.AsArray()
            .Select(static x => (string)x!).ToHashSet();
        foreach (var (name, make) in Creatures.All)
        {
            yield return new Work($"FS{name}.png", name, file => SaveWhole(file, make()))
            {
                Parts = new()
                {
                    [""] = [0, 0, 1080, 1600], ["Wide"] = [0, 420, 1080, 620], ["Square"] = [40, 420, 1000, 1000],
                    ["Whole"] = [0, Top(name), 1080, 1600 - Top(name)]
                },
            };
            var rise = Rise(name);
            yield return new Work($"{name}.png", name, file => Framed(file, make(), 320, 552, .3, .7f, 13, 64 - rise))
            {
                Parts = new() { [""] = [0, 0, 320, 552], ["Rectangle"] = [0, 0, 320, 552], ["Square"] = [8, Math.Max(0, 150 - rise), 304, 304] },
                Aliases = ["BTNInv_" + name],
            };
            yield return new Work($"W{name}.png", name, file => Framed(file, make(), 640, 300, .5, .62f, 190, -50));
            yield return new Work($"HSS{name}.png", name, file => Picture.Save(file, Puppet.Width, Puppet.Height, canvas => make().Draw(new Ink(canvas))));
            yield return new Work($"Small{name}.png", $"{name} {large.Contains(name)}", file => make().Save(file, large.Contains(name) ? LargeScale : 1));
        }
        foreach (var coats in (int[])[1, 2, 3])
            yield return new Work($"FSmonSuitOfArmourCoats{coats}.png", "", file => SaveWhole(file, Creatures.SuitOfArmour(coats)));
        yield return new Work("FSmonSuitOfArmourOneArm.png", "",
            file => SaveWhole(file, new([.. Creatures.SuitOfArmour().Parts.Where(static x => x.Name != "ArmFar")])));
        foreach (var canHear in (bool[])[false, true])
            yield return new Work($"FSmonGargoyleScarf{(canHear ? "Off" : "")}.png", "", file => SaveWhole(file, Creatures.ScarvedGargoyle(canHear)));
        foreach (var (coat, cat) in SmallCat.All)
        {
            yield return new Work($"SmallCat{coat}.png", coat, file => cat.Save(file));
            yield return new Work($"WalkerCat{coat}.png", coat, file => cat.Save(file, .4f));
        }
    }

    /// <summary>How far a creature is moved up in the tall thumbnail, in which only the upper two thirds are visible.</summary>
    private static int Rise(string name) => name switch
    {
        "monDustbunny" => 150,
        "monCandlewight" => 100,
        "monRootling" or "monCellarBoiler" => 70,
        _ => 40,
    };

    /// <summary>The height at which the creature begins in its full picture.</summary>
    private static int Top(string name) => name switch
    {
        "monDustbunny" => 600,
        "monLibraryGhost" => 420,
        "monGargoyle" or "monTeapotDragon" => 360,
        "monRootling" => 330,
        "monCellarBoiler" => 120,
        _ => 200,
    };

    /// <summary>Saves a picture as large as a person's portrait.</summary>
    private static void SaveWhole(string file, Puppet puppet) =>
        Picture.Save(file, Portrait.Width, Portrait.Height, canvas => At(canvas, puppet, 2.5f, 15, 130));

    private static void At(SKCanvas canvas, Puppet puppet, float scale, float x, float y)
    {
        canvas.Translate(x, y);
        canvas.Scale(scale);
        puppet.Draw(new Ink(canvas));
    }

    private static void Framed(string file, Puppet puppet, int width, int height, double cy, float scale, float x, float y) =>
        Picture.Save(file, width, height, canvas =>
        {
            Portrait.Backdrop(new Ink(canvas), wild, width, height, cy, Math.Min(.44, .46 * height / width));
            At(canvas, puppet, scale, x, y);
        });
}
