namespace Nightlore.Studio;

/// <summary>
/// A person from the hips up, on a transparent stage of 1080 x 1600. The lower edge of the body is at the lower edge of the stage.
/// </summary>
public sealed class Portrait
{
    public const int Width = 1080;
    public const int Height = 1600;

    /// <summary>The point about which the head turns.</summary>
    public static readonly int[] Neck = [540, 700];

    private readonly Character who;
    private readonly Manner manner;
    private readonly Head head;
    private readonly Body body;

    public Portrait(Character who, House house)
    {
        this.who = who;
        manner = Manner.Of(who.Manner);
        head = new Head(who, house);
        body = new Body(who, house);
    }

    public Character Who => who;

    /// <summary>The middle of the line between the eyes, and the scale of the head.</summary>
    public (double X, double Y, double Scale) Face => (540, 468 + 2 * who.Square, 1.24 - .04 * who.Square);

    /// <summary>
    /// The layers from back to front. Of the layers with the same name, only the one of the current look or mouth is shown.
    /// The irises are complete: they are shown only where they cover the whites of the eyes.
    /// </summary>
    public IEnumerable<Layer> Layers()
    {
        Look[] looks = [.. Look.All.Append(Look.Half).Select(manner.On)];
        yield return new("HairBack", AsHead(head.HairBack));
        yield return new("Body", AsBody(Torso));
        yield return new("ArmLeft", AsBody(ink => body.ArmBefore(ink, -1))) { Pivot = body.Rest(-1) ? null : OnStage(body.Joint(-1)) };
        yield return new("ArmRight", AsBody(ink => body.ArmBefore(ink, 1))) { Pivot = body.Rest(1) ? null : OnStage(body.Joint(1)) };
        yield return new("Scarf", AsBody(body.Scarf));
        yield return new("Face", AsHead(head.Face));
        yield return new("Whiskers", AsHead(head.Whiskers));
        yield return new("Nose", AsHead(head.Nose));
        yield return new("Blush", AsHead(ink => head.Blush(ink)));
        foreach (var side in (int[])[-1, 1])
        {
            var name = side < 0 ? "Left" : "Right";
            foreach (var look in looks) yield return new("White" + name, AsHead(ink => head.White(ink, look, side)), look.Name);
            yield return new("Iris" + name, AsHead(ink => head.Iris(ink, looks[0] with { Gaze = 0 }, side))) { Inside = true };
            foreach (var look in looks) yield return new("Lids" + name, AsHead(ink => head.Lids(ink, look, side)), look.Name);
        }
        foreach (var look in Look.All.Select(manner.On)) yield return new("Mouth", AsHead(ink => head.Mouth(ink, look.Mouth, look.Corner)), look.Name);
        foreach (var (name, mouth, corner) in Look.SpeakingMouths) yield return new("Mouth", AsHead(ink => head.Mouth(ink, mouth, corner)), name);
        yield return new("HairFront", AsHead(HairFront));
        foreach (var side in (int[])[-1, 1]) yield return new(side < 0 ? "BrowLeft" : "BrowRight", AsHead(ink => head.Brow(ink, looks[0], side)));
        if (who.Wears.Length > 0) yield return new("Worn", AsHead(head.Worn));
    }

    public void Draw(Ink ink, Look? look = null)
    {
        var shown = manner.On(look ?? Look.Neutral);
        AsHead(head.HairBack)(ink);
        AsBody(Torso)(ink);
        AsBody(ink =>
        {
            body.ArmBefore(ink, -1);
            body.ArmBefore(ink, 1);
            body.Scarf(ink);
        })(ink);
        AsHead(ink =>
        {
            head.Face(ink);
            head.Whiskers(ink);
            head.Nose(ink);
            head.Eyes(ink, shown);
            head.Mouth(ink, shown.Mouth, shown.Corner);
            HairFront(ink);
            head.Brows(ink, shown);
            head.Worn(ink);
        })(ink);
    }

    private void HairFront(Ink ink)
    {
        head.Behind(ink);
        head.HairFront(ink);
    }

    private void Torso(Ink ink)
    {
        body.ArmsBehind(ink);
        body.Coat(ink);
        body.UpperArms(ink);
        ink.Unwarped(() => body.Neck(ink));
        body.Front(ink);
    }

    private Action<Ink> AsHead(Action<Ink> draw) => ink =>
    {
        var (x, y, scale) = Face;
        ink.Canvas.Save();
        ink.Canvas.Translate((float)x, (float)y);
        ink.Canvas.Scale((float)scale);
        ink.Canvas.RotateDegrees((float)(who.Lean ?? (who.Turn > 0 ? -3 : 3)), 0, 150);
        Softly(ink, draw);
        ink.Canvas.Restore();
    };

    private static void Softly(Ink ink, Action<Ink> draw)
    {
        ink.IsSoft = true;
        draw(ink);
        ink.IsSoft = false;
    }

    private const double BodyX = 540;
    private const double BodyY = 790;
    private const double BodyScale = 1.13;

    private Action<Ink> AsBody(Action<Ink> draw) => ink =>
    {
        ink.Canvas.Save();
        ink.Canvas.Translate((float)BodyX, (float)BodyY);
        ink.Canvas.Scale((float)BodyScale);
        ink.Warp = body.Stance;
        Softly(ink, draw);
        ink.Warp = null;
        ink.Canvas.Restore();
    };

    private static int[] OnStage((double X, double Y) joint) => [(int)(BodyX + BodyScale * joint.X), (int)(BodyY + BodyScale * joint.Y)];

    /// <summary>Draws a dark ground with a pale disc behind the head, so that its outline is clear.</summary>
    public static void Backdrop(Ink ink, House house, double width, double height, double cy = .34, double r = .42)
    {
        var colour = house.Backdrop;
        ink.Box(0, 0, width, height, Brush.Down(Shade.Mix(colour, Shade.Ink, .68), Shade.Mix(colour, Shade.Ink, .9)));
        ink.Disc(width * .5, height * cy, width * r, Brush.Down(Shade.Mix(colour, "#ffd9a0", .22), Shade.Mix(colour, Shade.Night, .62)), .85);
        ink.Oval(0, height * .3, width * .7, height * .5, Brush.Glow(Shade.Lamp, .35));
        ink.Oval(width, height * .2, width * .6, height * .5, Brush.Glow(Shade.Moon, .22));
    }
}

/// <param name="Choice">The look or the mouth for which the layer is shown; null for layers that are always visible.</param>
public sealed record Layer(string Name, Action<Ink> Draw, string? Choice = null)
{
    /// <summary>The point about which the layer turns independently, if it does.</summary>
    public int[]? Pivot { get; init; }

    /// <summary>Whether the layer is visible only where it covers the one before it.</summary>
    public bool Inside { get; init; }
}
