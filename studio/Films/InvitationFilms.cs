/*
 * Produces the films and still pictures of the invitation scenes. Works offers each file as a
 * piece of work whose callback draws it. A film is made frame by frame: Save lays a still
 * background from Ground beneath and calls one of the drawing methods with a time from 0 to just
 * below 1. SaveSides uses the same Ground for the picture around the film, so the two fit
 * together. Scenes are drawn in units of half a pixel, 1080 x 2340 for a film.
 */
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Makes the short films between an invitation and its guests: a letter waits, flies to the moon, and a door opens.</summary>
public sealed class InvitationFilms : IMaker
{
    /// <summary>
    /// In pixels. The scenes use twice these numbers, so the middle of a film is at 540 in the
    /// drawing methods.
    /// </summary>
    private const int Width = 540;
    private const int Height = 1170;
    private const int FramesPerSecond = 20;

    /// <summary>The additional width of the background, enough for the widest window.</summary>
    private const int Beside = 1760;

    /// <summary>The part of a film's width in which each of its sides fades into the background.</summary>
    private const float Soft = 0.18f;

    /// <summary>
    /// The number of frames sets the duration: 40 frames at 20 a second last two seconds. The doors
    /// differ in their light and in the number of sparks, from none to 40.
    /// </summary>
    private static readonly (string Name, int Frames, Action<Nightscape, double> Draw)[] films =
    [
        ("SummonWaiting", 40, Waiting),
        ("SummonOpening", 22, Opening),
        ("SummonDoorR", 26, (scene, t) => Door(scene, t, Shade.Of("#84bdeb"), 0)),
        ("SummonDoorSR", 28, (scene, t) => Door(scene, t, Shade.Of("#b79bf5"), 14)),
        ("SummonDoorSSR", 32, (scene, t) => Door(scene, t, Shade.Of("#f7b75f"), 40)),
    ];

    public IEnumerable<Work> Works(string content)
    {
        // The beginning of the name chooses the background, so a film that plays in front of the
        // wall has to be called SummonDoor and something more.
        foreach (var (name, frames, draw) in films)
            yield return new Work($"{name}.webp", $"{frames} frames", file => Save(file, name.StartsWith("SummonDoor"), frames, draw));
        yield return new Work("SummonOpeningSides.png", "1", file => SaveSides(file, isIndoors: false));
        yield return new Work("SummonDoorSides.png", "1", file => SaveSides(file, isIndoors: true));
        yield return new Work("SummonLetter.png", "1", file => Picture.Save(file, 984, 396, canvas => Letter(new Ink(canvas))));
        yield return new Work("SummonStamp.png", "1", file => Picture.Save(file, 300, 240, canvas => Stamp(new Ink(canvas))));
    }

    private static void Save(string file, bool isIndoors, int frames, Action<Nightscape, double> draw)
    {
        // The background is drawn once and reused for all frames, since nothing in it moves.
        using var ground = Ground(isIndoors);
        var pictures = new SKImage[frames];
        try
        {
            for (var i = 0; i < frames; i++)
            {
                // The time never reaches 1. For a film that repeats, the frame at 1 would be the
                // same as the first and would make it stall for a moment.
                var t = i / (double)frames;
                pictures[i] = Picture.Draw(Width, Height, canvas =>
                {
                    // Half of the additional width lies on each side, so the background is shifted
                    // by 880 pixels to bring its middle into the film.
                    canvas.DrawImage(ground, -Beside / 2, 0, SKSamplingOptions.Default);
                    canvas.Scale(.5f);
                    // Each frame gets a new scene with the same arguments, so Pick gives the same
                    // numbers again and the lights keep their places. With one scene for all
                    // frames, they would jump about.
                    draw(new Nightscape(new Ink(canvas), 11, "#24505c"), t);
                });
            }
            Picture.SaveFilm(file, pictures, FramesPerSecond, 97);
        }
        finally
        {
            // When drawing fails halfway, the rest of the array is still null, hence the check.
            foreach (var picture in pictures) picture?.Dispose();
        }
    }

    /// <summary>The still background, as wide as the widest window.</summary>
    private static SKImage Ground(bool isIndoors) => Picture.Draw(Width + Beside, Height, canvas =>
    {
        canvas.Scale(.5f);
        // The shift happens after the scaling, so 1760 units are 880 pixels. That is the same
        // distance by which Save moves the picture back.
        canvas.Translate(Beside, 0);
        var scene = new Nightscape(new Ink(canvas) { Left = -Beside, Right = Nightscape.Width + Beside }, 7, "#24505c");
        if (isIndoors) Wall(scene);
        else Outside(scene);
    });

    /// <summary>Saves the background with a hole for the film.</summary>
    private static void SaveSides(string file, bool isIndoors) => Picture.Save(file, Width + Beside, Height, canvas =>
    {
        using var ground = Ground(isIndoors);
        canvas.DrawImage(ground, 0, 0, SKSamplingOptions.Default);
        // Only the opacity of this gradient matters, because DstOut removes as much of the
        // background as the paint is opaque. The background stays whole at the film's edges,
        // vanishes over 97 pixels and is gone in the middle.
        using var hole = SKShader.CreateLinearGradient(new(Beside / 2, 0), new(Beside / 2 + Width, 0),
            [SKColors.Transparent, SKColors.Black, SKColors.Black, SKColors.Transparent], [0, Soft, 1 - Soft, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = hole, BlendMode = SKBlendMode.DstOut };
        canvas.DrawRect(SKRect.Create(Beside / 2, 0, Width, Height), paint);
    });

    /// <summary>
    /// Paints from the far to the near: sky, moon, clouds, then hills and firs that become darker,
    /// with haze between them.
    /// </summary>
    private static void Outside(Nightscape scene)
    {
        scene.Sky("#081420", "#123040", "#2c5a66", 1900, 220);
        // Waiting puts its glow at this place and Opening ends its flight there, so the three
        // positions must change together.
        scene.Moon(540, 560, 190, .8);
        scene.Cloud(240, 900, 620, 90, "#3f6a78", .5);
        scene.Cloud(880, 1060, 560, 80, "#3f6a78", .4);
        scene.Hills(1790, 110, "#17343f", .35);
        scene.Firs(1900, 330, "#12303a", .3);
        scene.Hills(1880, 40, "#14323d", .26);
        scene.Wash(1500, 2100, (0, scene.Air.WithAlpha(0)), (.6, scene.Air.Faded(.2)), (1, scene.Air.WithAlpha(0)));
        scene.Firs(2120, 520, "#0c222c", .1);
        scene.Hills(2105, 35, "#0b202a", .08);
        scene.Wash(2000, 2340, (0, Shade.Of("#081420").WithAlpha(0)), (1, Shade.Of("#060f18")));
    }

    /// <summary>The film that repeats while the game waits. It ends as it begins.</summary>
    private static void Waiting(Nightscape scene, double t)
    {
        // Everything that moves depends on the sine of this angle, which makes one full turn per
        // film. A new movement needs a whole number of turns too, or the film jumps when it starts
        // again.
        var round = t * Math.Tau;
        scene.Light(540, 560, 620, 620, Shade.Of("#dcebe6"), .12 + .06 * Math.Sin(round));
        for (var i = 0; i < 16; i++)
        {
            // Three numbers are picked for each light in every frame. Their order and count
            // mustn't depend on the time, or the lights would change places.
            double x = scene.Pick(60, 1020), y = scene.Pick(120, 1500), phase = scene.Pick(0, Math.Tau);
            scene.Light(x, y, 26, 26, Shade.Of("#e8f2f4"), .35 + .35 * Math.Sin(round + phase));
        }
        Envelope(scene, 540, 1400 + 26 * Math.Sin(round), 1, 3 * Math.Sin(round + 1), .5 + .2 * Math.Sin(round));
    }

    private static void Opening(Nightscape scene, double t)
    {
        // Starts and ends the flight gently. Halfway, at .5, the letter is at 780, 980: furthest
        // to the side and in the middle between 1400 and the moon at 560.
        var far = t * t * (3 - 2 * t);
        var (x, y) = (540 + 240 * Math.Sin(far * Math.PI), 1400 - 840 * far);
        for (var i = 1; i < 9; i++)
        {
            // The trail follows the same curve, each light .03 further behind and 8 smaller. At
            // the start all eight lie on one spot, so their strength grows over the first sixth of
            // the film instead of flashing up.
            var before = Math.Max(far - i * .03, 0);
            scene.Light(540 + 240 * Math.Sin(before * Math.PI), 1400 - 840 * before, 90 - i * 8,
                90 - i * 8, Shade.Lamp, .3 * (1 - before) * Math.Min(t * 6, 1));
        }
        Envelope(scene, x, y, 1 - .93 * far, 50 * Math.Sin(far * Math.PI), .6);
        // The light of the arrival begins at .62, while the letter is still shrinking to .07 of
        // its size.
        var arrived = Math.Clamp((t - .62) / .38, 0, 1);
        // The light fades towards the sides, because the background beside the film doesn't show it.
        scene.Light(540, 560, 300 + 300 * arrived, 300 + 1900 * arrived, Shade.Of("#f3f6ea"), arrived);
        // The square holds the white core back: when the first light is at half its strength, this
        // one is at a quarter.
        scene.Light(540, 560, 200 + 400 * arrived * arrived, 200 + 1900 * arrived * arrived, Shade.Of("#ffffff"), arrived * arrived);
    }

    private static void Envelope(Nightscape scene, double x, double y, double size, double turn, double glow)
    {
        // The glow lies outside the placement below, so it has to be scaled by hand.
        scene.Light(x, y, 470 * size, 380 * size, Shade.Lamp, glow * .6);
        // The letter is drawn around its own middle, then scaled, turned and moved, in this order.
        // If it were moved before it is turned, it would swing around the corner of the scene.
        var place = SKMatrix.CreateScale((float)size, (float)size).PostConcat(SKMatrix.CreateRotationDegrees((float)turn))
            .PostConcat(SKMatrix.CreateTranslation((float)x, (float)y));
        scene.Ink.Within(place, () =>
        {
            var ink = scene.Ink;
            ink.Blurred(18, () => ink.Box(-230, -130, 460, 310, "#040c12", .5, 10));
            ink.Box(-230, -155, 460, 310, Brush.Down(Shade.Of("#eef3f0"), Shade.Of("#c3d0d1")), 1, 10);
            ink.FillPath("M-226 151 0 -10 226 151z", Brush.Down(Shade.Of("#dfe8e7"), Shade.Of("#b3c3c7")));
            ink.FillPath("M-230 -150Q-230 -155 -225 -155L225 -155Q230 -155 230 -150L14 32Q0 42 -14 32z", Brush.Down(Shade.Of("#f8faf6"), Shade.Of("#d3dedd")));
            ink.Line("M-228 -150-14 32Q0 42 14 32L228 -150", Shade.Of("#93a9b0"), 3, .7);
            // The seal comes after the flaps, because it covers the tip of the upper one.
            ink.Disc(0, 30, 48, Brush.Down(Shade.Of("#f3ac50"), Shade.Of("#b8651f")));
            ink.Disc(0, 30, 36, Shade.Of("#d98836"));
            ink.FillPath("M9 8a26 26 0 1 0 16 33A21 21 0 0 1 9 8z", "#ffe7bd");
        });
    }

    private static void Wall(Nightscape scene)
    {
        scene.Wash(0, 2340, (0, Shade.Of("#0b1a25")), (.6, Shade.Of("#12293a")), (1, Shade.Of("#08131b")));
        var ink = scene.Ink;
        // 26 rows of 92 make 2392 and cover the height of 2340. Every second row is shifted by
        // half a stone, and each stone is 8 smaller than its cell, which leaves the joints.
        for (var row = 0; row < 26; row++)
        {
            foreach (var x in scene.Every(180, row % 2 * -90))
                ink.Box(x + 4, row * 92 + 4, 172, 84, Shade.Mix(Shade.Of("#16303f"), "#0d202c", scene.Pick(0, 1)), .55, 12);
        }
        // The frame's line is 70 wide, so its inner edge is 283 from the middle. The door's arch
        // in Door reaches to 286 and so overlaps it without a gap.
        using var frame = Arch(540, 1640, 318, 1080);
        ink.Line(frame, Shade.Of("#274557"), 70);
        ink.Line(frame, Shade.Of("#3d6074"), 8, .7);
        // Each step is 70 wider on both sides and begins 120 lower than the last. At a height of
        // 122, they overlap by 2.
        for (var i = 0; i < 5; i++)
            ink.Box(250 - i * 70, 1700 + i * 120, 580 + i * 140, 122, Brush.Down(Shade.Of("#2a4a5b"), Shade.Of("#132a37")), 1, 8);
        scene.Wash(0, 700, (0, Shade.Of("#050d13").Faded(.8)), (1, Shade.Of("#050d13").WithAlpha(0)));
    }

    /// <summary>The door opens. The colour of its light shows the rarity of the guest behind it.</summary>
    private static void Door(Nightscape scene, double t, SKColor light, int sparks)
    {
        var ink = scene.Ink;
        // The door stays shut until .12 while light gathers at its seam, opens until .72, and the
        // flood sets in at .62, before the wings come to rest.
        var open = Math.Clamp((t - .12) / .6, 0, 1);
        open = open * open * (3 - 2 * open);
        var flood = Math.Clamp((t - .62) / .38, 0, 1);
        using var arch = Arch(540, 1640, 286, 1050);
        ink.Clipped(arch, () =>
        {
            ink.Box(240, 500, 600, 1200, Brush.Down(Shade.Mix(light, SKColors.White, .75), Shade.Mix(light, SKColors.White, .3)));
            ink.Disc(540, 1050, 520, Brush.Glow(SKColors.White, .9));
            foreach (var side in (int[])[-1, 1])
            {
                // An opening wing of the door becomes narrower towards its hinge.
                var width = 290 * (1 - open * .93);
                // The hinges are at 250 and 830. Closed wings are 290 wide and meet at 540, and
                // open ones keep 7 percent of their width.
                var hinge = 540 + side * 290;
                ink.Box(Math.Min(hinge, hinge - side * width), 500, width, 1160, Brush.Across(Shade.Of("#1b3441"), Shade.Of("#274a5a")));
                for (var plank = 1; plank < 4; plank++)
                    ink.Box(hinge - side * width * plank / 4 - 2, 500, 4, 1160, Shade.Of("#0d1c27"), .8);
                ink.Disc(hinge - side * width * .86, 1200, 16 * (1 - open * .6), "#f3ac50", 1 - open);
            }
        });
        var seam = Math.Min(t / .12, 1);
        scene.Light(540, 1080, 60 + 520 * open, 760, light, .75 * seam);
        scene.Light(540, 1660, 300 + 500 * open, 330 + 500 * open, light, .8 * open);
        for (var i = 0; i < sparks; i++)
        {
            // A spark keeps its direction and reach in all frames, and only the opening of the
            // door carries it outwards.
            double way = scene.Pick(0, Math.Tau), reach = scene.Pick(300, 1300) * open, size = scene.Pick(12, 40);
            scene.Light(540 + Math.Cos(way) * reach * .6, 1050 + Math.Sin(way) * reach, size, size,
                Shade.Mix(light, SKColors.White, .5), open * (1 - flood * .5));
        }
        // The flood grows mostly upwards and downwards, from 900 to 3100, but hardly sideways,
        // because the background beside the film doesn't show it. Both layers keep some of the
        // guest's colour.
        foreach (var colour in (SKColor[])[Shade.Mix(light, SKColors.White, .35), Shade.Mix(light, SKColors.White, .6)])
            scene.Light(540, 1080, 500 + 120 * flood, 900 + 2200 * flood, colour, flood);
    }

    /// <summary>
    /// Half is also the radius of the round top, so the straight sides end at foot - height + half:
    /// for the door 1640 - 1050 + 286 = 876. The numbers are written invariantly, because a decimal
    /// comma would spoil the path. The caller disposes of the path.
    /// </summary>
    private static SKPath Arch(double x, double foot, double half, double height) =>
        SKPath.ParseSvgPathData(
            FormattableString.Invariant($"M{x - half} {foot}V{foot - height + half}A{half} {half} 0 0 1 {x + half} {foot - height + half}V{foot}z"));

    /// <summary>The paper that an invitation's texts are written on.</summary>
    private static void Letter(Ink ink)
    {
        using var paper = SKPath.ParseSvgPathData("M24 0H960Q984 0 984 24V372Q984 396 960 396H24Q0 396 0 372V24Q0 0 24 0z");
        ink.Clipped(paper, () =>
        {
            ink.Box(0, 0, 984, 396, Brush.Down(Shade.Of("#eef3f0"), Shade.Of("#c3d0d1")));
            // The stripes start at -28 and go on past the right edge, so the border has no gaps at
            // its ends. The clipping cuts off what is too much.
            for (var i = -1; i < 26; i++)
                ink.FillPath(FormattableString.Invariant($"M{i * 40 + 12} 382h20l-12 14h-20z"), i % 2 == 0 ? "#5b7f95" : "#3d7a5a");
            foreach (var dy in (int[])[0, 22, 44])
                ink.Line(FormattableString.Invariant($"M552 {252 + dy}q12 -14 24 0t24 0t24 0t22 0"), Shade.Of("#3d5a68"), 4, .75);
        });
    }

    /// <summary>A stamp. The game shows the crest of the guest's house in its middle.</summary>
    private static void Stamp(Ink ink)
    {
        ink.Moved(120, 0, () =>
        {
            ink.Box(10, 10, 160, 200, "#f8faf6");
            // Discs in the colour of the paper stick out over its edges and make them look
            // perforated.
            for (var i = 0; i < 9; i++)
            {
                ink.Disc(18 + i * 18, 10, 6, "#f8faf6");
                ink.Disc(18 + i * 18, 210, 6, "#f8faf6");
            }
            for (var i = 0; i < 11; i++)
            {
                ink.Disc(10, 20 + i * 18, 6, "#f8faf6");
                ink.Disc(170, 20 + i * 18, 6, "#f8faf6");
            }
            ink.Box(20, 20, 140, 180, Brush.Down(Shade.Of("#1e3848"), Shade.Of("#0d1c27")), 1, 4);
        });
        // The postmark is drawn last, around 80, 162, so that its right side runs over the stamp.
        foreach (var radius in (int[])[74, 50])
            ink.Line(FormattableString.Invariant($"M{80 - radius} 162a{radius} {radius} 0 1 0 {2 * radius} 0a{radius} {radius} 0 1 0 {-2 * radius} 0z"),
                Shade.Of("#3d5a68"), 4, .8);
        ink.Line("M88 138a27 27 0 1 0 16 35A22 22 0 0 1 88 138z", Shade.Of("#3d5a68"), 4, .8);
    }
}
