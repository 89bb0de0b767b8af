using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>
/// Somebody from the hips up, on a stage of 1080 x 1600 with nothing behind them. The lower edge belongs on the stage's lower edge.
/// </summary>
public sealed class Portrait
{
    public const int Width = 1080;
    public const int Height = 1600;

    /// <summary>Where the head turns. Every layer but the body moves with it.</summary>
    public static readonly int[] Neck = [540, 700];

    private readonly Character who;
    private readonly Head head;
    private readonly Body body;

    public Portrait(Character who, House house)
    {
        this.who = who;
        head = new Head(who, house);
        body = new Body(who, house);
    }

    /// <summary>The parts back to front. Of the parts that bear the name of a look or a mouth, one is shown at a time.</summary>
    public IEnumerable<Layer> Layers()
    {
        yield return new("HairBack", AsHead(head.HairBack));
        yield return new("Body", AsBody);
        yield return new("Face", AsHead(head.Face));
        foreach (var look in Look.All) yield return new("Eyes", AsHead(ink => head.Eyes(ink, look)), look.Name);
        foreach (var look in Look.All) yield return new("Mouth", AsHead(ink => head.Mouth(ink, look.Mouth, look.Corner)), look.Name);
        foreach (var mouth in Look.SpeakingMouths) yield return new("Mouth", AsHead(ink => head.Mouth(ink, mouth, 3)), "Say " + mouth);
        yield return new("HairFront", AsHead(ink =>
        {
            head.Behind(ink);
            head.HairFront(ink);
        }));
        foreach (var look in Look.All) yield return new("Brows", AsHead(ink => head.Brows(ink, look)), look.Name);
        if (who.Wears.Length > 0) yield return new("Worn", AsHead(head.Worn));
    }

    public void Draw(Ink ink, Look? look = null)
    {
        var name = (look ?? Look.Neutral).Name;
        foreach (var layer in Layers())
            if (layer.Choice is null || layer.Choice == name) layer.Draw(ink);
    }

    private Action<Ink> AsHead(Action<Ink> draw) => ink =>
    {
        ink.Canvas.Save();
        ink.Canvas.Translate(540, (float)(468 + 2 * who.Square));
        ink.Canvas.Scale((float)(1.24 - .04 * who.Square));
        ink.Canvas.RotateDegrees((float)(who.Lean ?? (who.Turn > 0 ? -3 : 3)), 0, 150);
        draw(ink);
        ink.Canvas.Restore();
    };

    private void AsBody(Ink ink)
    {
        ink.Canvas.Save();
        ink.Canvas.Translate(540, 790);
        ink.Canvas.Scale(1.13f);
        ink.Warp = body.Stance;
        body.ArmsBehind(ink);
        body.Coat(ink);
        body.UpperArms(ink);
        ink.Unwarped(() => body.Neck(ink));
        body.Front(ink);
        body.ArmsBefore(ink);
        body.Scarf(ink);
        ink.Warp = null;
        ink.Canvas.Restore();
    }

    /// <summary>A dark ground with one pale disc behind the head: the silhouette reads first.</summary>
    public static void Backdrop(Ink ink, House house, double width, double height, double cy = .34, double r = .42)
    {
        var colour = house.Backdrop;
        ink.Box(0, 0, width, height, Brush.Down(Shade.Mix(colour, Shade.Ink, .68), Shade.Mix(colour, Shade.Ink, .9)));
        ink.Disc(width * .5, height * cy, width * r, Brush.Down(Shade.Mix(colour, "#ffd9a0", .22), Shade.Mix(colour, Shade.Night, .62)), .85);
        ink.Oval(0, height * .3, width * .7, height * .5, Brush.Glow(Shade.Lamp, .35));
        ink.Oval(width, height * .2, width * .6, height * .5, Brush.Glow(Shade.Moon, .22));
    }
}

/// <param name="Choice">Set where only one of several is shown: the look, or the mouth of a sound.</param>
public sealed record Layer(string Name, Action<Ink> Draw, string? Choice = null);
