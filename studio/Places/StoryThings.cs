/*
 * Holds two tables of drawing routines, looked up by name; nothing is painted until a caller takes
 * an action out and runs it with an Ink. Each routine paints from back to front with fixed
 * coordinates, so the order of its statements decides what covers what, and moving one shape
 * usually means moving its neighbours. The small pictures are laid out on a field about 200 units
 * wide with their feet near y = 200, while the large one uses coordinates up to about 1000.
 * Pictures that share a design call a common private method, and some place a finished thing,
 * scaled and shifted, between the parts of a hand.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>Things that appear only once in the stories.</summary>
public static class StoryThings
{
    /// <summary>Small things. Each stands on the lower edge of its picture, as the things of <see cref="PropMaker"/> do.</summary>
    public static readonly Dictionary<string, Action<Ink>> Small = new()
    {
        ["PaleHand"] = static ink =>
        {
            // A long sleeve. The rest of the person is below the picture.
            ink.Form([(84, 92, 1), (116, 92, 1), (136, 200, 1), (64, 200, 1)], Brush.Across(Shade.Of("#3a7a5c"), Shade.Of("#173a30")),
                () => ink.Box(60, 96, 80, 6, "#e0c070"));
            var skin = Brush.Across(Shade.Of("#f2ecf4"), Shade.Of("#b8a8c4"));
            // The scale applies first and the shift second, so a point (x, y) lands on (.56x + 44,
            // .56y + 2). The middle, x = 100, stays where it is, and the bottom of the palm at y =
            // 168 lands near 96, just below the sleeve's upper edge at 92. With the two swapped,
            // the shift would shrink as well and the hand would leave its sleeve.
            ink.Within(SKMatrix.CreateScale(.56f, .56f).PostConcat(SKMatrix.CreateTranslation(44, 2)), () =>
            {
                // Each tuple is a finger from its root to its tip. The roots lie within the palm,
                // which is filled afterwards in the same skin and hides the joints.
                foreach (var (fromX, fromY, toX, toY) in ((double, double, double, double)[])[(78, 120, 48, 96), (82, 96, 66, 44), (96, 90, 92, 26),
                    (110, 90, 116, 30), (122, 98, 138, 52)])
                {
                    ink.Fill(Limb(fromX, fromY, 11, toX, toY, 8), skin);
                }
                ink.Fill([(72, 100), (100, 84), (130, 100), (128, 140), (118, 168), (86, 168), (76, 140)], skin);
            });
        },
        // The hand of the player's character, with an orange cuff as in the comic.
        ["OfferedLetter"] = static ink =>
        {
            var skin = Brush.Down(Shade.Of("#e0aa86"), Shade.Of("#a8694f"));
            ink.Form([(76, 152, 1), (128, 152, 1), (146, 200, 1), (62, 200, 1)], Brush.Across(Shade.Of("#34506a"), Shade.Of("#16243a")));
            // The palm goes down before the letter and the thumb after it, which makes the hand
            // grip the sheet.
            ink.Form([(78, 150), (70, 122), (80, 104), (124, 102), (134, 122), (126, 150)], skin);
            // Shadow, sheet and writing share one rotation about (100, 60), so they tilt together.
            // A negative angle turns counter-clockwise here, as y grows downwards.
            ink.Within(SKMatrix.CreateRotationDegrees(-5, 100, 60), () =>
            {
                // The shadow has the size of the sheet, 114 by 122, but starts 4 further right and
                // down, so a strip 4 wide shows at the right and the bottom.
                ink.Box(46, 6, 114, 122, "#0a1018", .3, 2);
                ink.Form([(42, 2, 1), (156, 2, 1), (156, 124, 1), (42, 124, 1)], Brush.Down(Shade.Of("#fbf6e8"), Shade.Of("#b4c6ca")), () =>
                {
                    ink.Oval(92, 44, 60, 15, "#8fc4d4", .45);
                    // Each t mirrors the curve before it, so a single q starts a whole wavy line
                    // of writing with steps of 9. The first line has seven steps and runs from 56
                    // to 119; the second has five and ends at 101.
                    ink.Line("M56 30q5 -10 9 0t9 0t9 0t9 0t9 0t9 0t9 0M56 50q5 -10 9 0t9 0t9 0t9 0t9 0", Shade.Of("#2c4a78"), 4);
                    ink.Box(42, 70, 114, 2, "#8a9a98", .5);
                });
                ink.Fill([(150, 122, 1), (157, 136), (150, 144), (143, 136)], "#8fd0e4");
            });
            // A darker copy of the thumb, 3 to the right and 2 lower, must come before the thumb
            // to be its shadow on the letter.
            ink.Fill(Limb(122, 138, 11, 106, 106, 9), Shade.Of("#7a4438"), .35);
            ink.Fill(Limb(120, 136, 11, 103, 104, 9), skin);
            // The cuff comes last because it has to cover the root of the thumb as well as the
            // seam between palm and sleeve.
            ink.Form([(72, 140, 1), (132, 140, 1), (136, 158, 1), (69, 158, 1)], Brush.Down(Shade.Of("#f09a54"), Shade.Of("#b85c2c")));
        },
        ["Trunk"] = static ink =>
        {
            ink.Oval(100, 194, 96, 7, "#0a060c", .5);
            // Both ends of the handle stop at y = 82, the top of the trunk, and the body painted
            // next covers the lower part of the stroke.
            ink.Line("M78 82Q78 62 100 62Q122 62 122 82", Shade.Of("#c99a5c"), 8);
            ink.Form([(8, 82, 1), (192, 82, 1), (192, 194, 1), (8, 194, 1)], Brush.Down(Shade.Of("#a06c4a"), Shade.Of("#4a2c30")), () =>
            {
                ink.Box(8, 112, 184, 5, "#2a1820", .7);
                // The straps lie 26 from either side: 34 - 8 on the left and 192 - 166 on the
                // right. Their buckles start at x - 3 and are 26 wide, so they stick out 3 on both
                // sides of a strap 20 wide.
                foreach (var x in (int[])[34, 146])
                {
                    ink.Box(x, 82, 20, 112, Brush.Across(Shade.Of("#5a3832"), Shade.Of("#3a2228")));
                    ink.Box(x - 3, 120, 26, 20, Brush.Down(Shade.Of("#f0c878"), Shade.Of("#9a6c3c")), 1, 4);
                }
                // The four metal corners fit the body exactly: 180 + 12 gives its right side, 192,
                // and 182 + 12 its bottom, 194. A change to the body's outline needs the same
                // change here.
                foreach (var x in (int[])[8, 180]) foreach (var y in (int[])[82, 182]) ink.Box(x, y, 12, 12, "#d8b070");
            }, Rim.Both(4, new(8, 40, 160, 192)));
        },
        ["Soup"] = static ink =>
        {
            foreach (var x in (int[])[82, 104, 124]) ink.Fill(Leaf([(x, 124), (x - 9, 100), (x + 8, 78), (x, 52)], 9), "#f2f6f4", .45);
            ink.Form([(42, 140, 1), (158, 140, 1), (138, 186), (120, 198, 1), (80, 198, 1), (62, 186)], Brush.Across(Shade.Of("#f2f0e8"), Shade.Of("#7a94a4")));
            ink.Oval(100, 140, 58, 13, Brush.Down(Shade.Of("#c9d4d2"), Shade.Of("#f6fbfa")));
            // The broth is smaller than the rim's oval and sits 1 lower, so the visible rim is 4
            // deep at the back (127 to 131) but only 2 at the front (151 to 153), as if seen from
            // slightly above.
            ink.Oval(100, 141, 50, 10, Brush.Down(Shade.Of("#e8a458"), Shade.Of("#b06a34")));
            foreach (var (x, y) in ((double, double)[])[(78, 140), (104, 144), (124, 138)]) ink.Oval(x, y, 6, 2.6, "#5f9a54");
        },
        ["OfferedSoup"] = static ink =>
        {
            // The character holds the bowl in one hand, because the other one opens the door.
            var skin = Brush.Down(Shade.Of("#e0aa86"), Shade.Of("#a8694f"));
            ink.Fill([(146, 152, 1), (172, 134, 1), (212, 200, 1), (158, 200, 1)], Brush.Across(Shade.Of("#34506a"), Shade.Of("#16243a")));
            // These fingers go behind the bowl, so they are painted before it; the thumb follows
            // after the bowl and lies over its side.
            foreach (var (x, y) in ((int, int)[])[(92, 150), (104, 158), (120, 162)]) ink.Fill(Limb(148, 142, 14, x, y, 9), skin);
            // The bowl is looked up when the picture is drawn, not while the table is being built,
            // when Small is still null. The key is plain text: renaming "Soup" would still
            // compile, but this picture would then throw. The scaling keeps x = 100 in place and
            // lifts the foot of the bowl from 198 to about 142, into the hand.
            ink.Within(SKMatrix.CreateScaleTranslation(.86f, .86f, 14, -28), () => Small!["Soup"](ink));
            ink.Fill(Limb(158, 134, 10, 145, 106, 8), skin);
            ink.Fill([(146, 148, 1), (172, 132, 1), (184, 150, 1), (157, 168, 1)], Brush.Down(Shade.Of("#f09a54"), Shade.Of("#b85c2c")));
        },
        ["OfferedCup"] = static ink => OfferCup(ink, "Cup"),
        ["OfferedOtherCup"] = static ink => OfferCup(ink, "OtherCup"),
        ["OfferedCups"] = OfferCups,
        // The sleeper who holds the spoon is below the picture.
        ["RaisedSpoon"] = static ink =>
        {
            // The spoon is painted first so that the fist closes over it. The scaling keeps x =
            // 100 and moves the lower edge from 200 to 166, which is inside the glove's span of
            // 114 to 176.
            ink.Within(SKMatrix.CreateScaleTranslation(.9f, .9f, 10, -14), () => PropMaker.Draw(ink, "Spoon"));
            Brush glove = Brush.Across(Shade.Of("#f4ece6"), Shade.Of("#b4aac0"));
            ink.Form([(74, 170, 1), (126, 170, 1), (134, 200, 1), (66, 200, 1)], Brush.Across(Shade.Of("#34506a"), Shade.Of("#16243a")));
            ink.Form([(72, 128), (80, 116), (122, 114), (132, 128), (128, 176, 1), (74, 176, 1)], glove);
            // Four fingers lie one below another, 13 apart, each after its own shadow 2 lower. The
            // last one starts at y = 123 + 39 = 162. The thumb must follow the loop, as it crosses
            // over them.
            for (var i = 0; i < 4; i++)
            {
                ink.Fill(Limb(80, 125 + i * 13, 8, 116, 123 + i * 13, 7.5), Shade.Of("#8a7a94"), .5);
                ink.Fill(Limb(80, 123 + i * 13, 8, 116, 121 + i * 13, 7.5), glove);
            }
            ink.Fill(Limb(128, 150, 9, 104, 114, 8), Shade.Of("#8a7a94"), .5);
            ink.Fill(Limb(128, 147, 9, 104, 111, 8), glove);
        },
        // A light below the water.
        ["SunkLight"] = static ink =>
        {
            ink.Oval(100, 120, 98, 46, Brush.Glow(Shade.Of("#ffb860"), .6));
            ink.Oval(100, 120, 44, 17, Brush.Glow(Shade.Of("#fff0c0"), .95));
            // The dark ripples go over both glows, which puts the light under the surface. Here x
            // is the left end of a ripple, so the first one runs from 58 to 118.
            foreach (var (x, y, w) in ((double, double, double)[])[(58, 108, 60), (96, 119, 88), (70, 131, 66)])
                ink.Fill(Leaf([(x, y), (x + w / 2, y + 1), (x + w, y)], 4), "#12324a", .55);
        },
        // An old camera on a tripod.
        ["Camera"] = static ink =>
        {
            // Each leg is given by the middle of its top and of its foot, and narrows from 10 to
            // 8. The tops begin at y = 112, behind the plate that is painted next and reaches from
            // 104 to 116.
            foreach (var (x, to) in ((double, double)[])[(84, 48), (116, 152), (100, 100)])
                ink.Fill([(x - 5, 112, 1), (x + 5, 112, 1), (to + 4, 200, 1), (to - 4, 200, 1)], Brush.Down(Shade.Of("#c08a5c"), Shade.Of("#5a3834")));
            ink.Box(78, 104, 44, 12, "#e0c080", 1, 3);
            ink.Form([(44, 26, 1), (156, 26, 1), (156, 106, 1), (44, 106, 1)], Brush.Down(Shade.Of("#a8704c"), Shade.Of("#54322f")), () =>
            {
                ink.Box(44, 26, 112, 5, "#e0b080", .7);
                foreach (var x in (int[])[50, 144]) ink.Box(x, 26, 6, 80, "#e0c080", .8);
            });
            // The bellows are four nested boxes, each 3 further in on all sides and in alternating
            // shades. They shrink from 72 by 60 to 54 by 42 around the same middle, (100, 66),
            // which is also the centre of the lens. Moving one means moving the other.
            for (var i = 0; i < 4; i++) ink.Box(64 + i * 3, 36 + i * 3, 72 - i * 6, 60 - i * 6, i % 2 == 0 ? "#2c2230" : "#4a3a48", 1, 4);
            ink.Disc(100, 66, 25, Brush.Down(Shade.Of("#f4d898"), Shade.Of("#946a3c")));
            ink.Disc(100, 66, 19, Brush.Glow(Shade.Of("#5c8cac"), Shade.Of("#0c1626")));
            ink.Oval(92, 58, 6, 4, "#e8f6fc", .9);
            ink.Box(88, 14, 24, 12, "#e0c080", 1, 3);
        },
        // The arm disappears under a cape.
        ["WatchBook"] = static ink =>
        {
            Brush glove = Brush.Down(Shade.Of("#f0e4d4"), Shade.Of("#a898ac"));
            // The second colour is faded to 0, so the sleeve has no hard end where the cape would
            // begin.
            ink.Form([(134, 158, 1), (200, 156, 1), (200, 200, 1), (122, 188, 1)], Brush.Across(Shade.Of("#3c4768"), Shade.Of("#4a567a").Faded(0)));
            ink.Form([(84, 146), (118, 142), (136, 156), (130, 184), (102, 184), (84, 168)], glove);
            ink.Form([(126, 152, 1), (142, 154, 1), (134, 192, 1), (116, 186, 1)], Brush.Down(Shade.Of("#f0d8a0"), Shade.Of("#a8845c")));
            // The book goes between palm and thumb. Lifting it by 44 brings a lower edge at 200 up
            // to 156, so that it rests in the palm, which spans 142 to 184.
            ink.Within(SKMatrix.CreateTranslation(0, -44), () => PropMaker.Draw(ink, "Book"));
            ink.Fill(Limb(113, 160, 10, 102, 132, 8), Shade.Of("#7a6a80"), .45);
            ink.Fill(Limb(111, 159, 10, 100, 130, 8), glove);
        },
        ["HingeBook"] = static ink =>
        {
            // Both halves come from one set of numbers, mirrored about the spine at x = 100: the
            // upper outer corner of the cover is at 12 for side -1 and at 188 for side 1. The
            // pages are painted first and begin 8 higher than the cover, so a strip of paper shows
            // above it.
            foreach (var side in (int[])[-1, 1])
            {
                ink.Fill([(100, 70, 1), (100 + side * 80, 60, 1), (100 + side * 82, 178, 1), (100, 190, 1)], "#f6ecd4");
                ink.Form([(100, 78, 1), (100 + side * 88, 68, 1), (100 + side * 90, 186, 1), (100, 198, 1)],
                    Brush.Across(Shade.Of("#9a4a48"), Shade.Of("#5a2838")));
            }
            // The spine hides the seam at x = 100 where the two halves meet, so it has to follow
            // the loop.
            ink.Box(95, 76, 10, 122, "#4a2030");
            // The door on the book's cover is upside down.
            ink.FillPath("M120 86L172 82V132A26 28 0 0 1 120 134Z", "#f0cc88");
            foreach (var x in (int[])[136, 153]) ink.Box(x, 88, 3, 66, "#a8703c", .8);
            ink.Disc(164, 112, 5, "#5a2838");
            // The two bars differ in start and width but share nearly the same middle: 120 + 25 =
            // 145 for the upper and 132 + 14 = 146 for the lower.
            foreach (var y in (int[])[168, 178]) ink.Box(y == 168 ? 120 : 132, y, y == 168 ? 50 : 28, 5, "#f0cc88");
        },
        ["Penny"] = static ink =>
        {
            ink.Disc(100, 168, 28, Brush.Down(Shade.Of("#f6c090"), Shade.Of("#9a5634")));
            // The ring is made of two half circles, from x = 80 to 120 and back, because an arc
            // that ends where it starts draws nothing. Its centre is that of the coin, (100, 168).
            ink.Line("M80 168a20 20 0 1 0 40 0a20 20 0 1 0 -40 0", Shade.Of("#7a4028"), 3, .7);
            ink.Box(95, 156, 10, 22, "#fbe2b8", 1, 3);
        },
        ["Number413"] = static ink => ink.Digits("413", 24, 110, 40, Shade.Of("#d8f0f8")),
        ["Stamp"] = static ink =>
        {
            // Every step puts one disc on each of the four sides. The discs run from 64 to 136
            // across and from 114 to 195 down, so they straddle the edges of the paper. The box
            // painted next in the same colour fills the inside, and only the outer halves remain
            // as a perforated edge; a new paper colour must be set in both places.
            for (var i = 0; i < 7; i++)
                foreach (var (x, y) in ((double, double)[])[(64 + i * 12, 112), (64 + i * 12, 196), (62, 114 + i * 13.5), (138, 114 + i * 13.5)])
                    ink.Disc(x, y, 5, "#fbf6ea");
            ink.Box(62, 112, 76, 84, "#fbf6ea");
            ink.Box(70, 120, 60, 68, Brush.Down(Shade.Of("#5f9aa8"), Shade.Of("#2c5068")));
            ink.Fill([(80, 158), (92, 140), (108, 142), (126, 166, 1), (104, 172), (86, 170)], "#f6ecd4");
            ink.Disc(88, 142, 8, "#f6ecd4");
        },
        ["Knot"] = static ink =>
        {
            // All three strokes must follow the same path, hence the constant. The 22 wide stroke
            // leaves a dark border of (22 - 14) / 2 = 4 on both sides of the 14 wide one, and the
            // thin highlight is shifted up and left by less than half the rope's width, so it
            // stays on the rope.
            const string way = "M4 168C50 172 84 160 108 132S120 84 92 88S70 128 96 152S160 172 196 162M60 190C84 150 128 124 150 96";
            ink.Line(way, Shade.Of("#5a4434"), 22);
            ink.Line(way, Shade.Of("#d8b888"), 14);
            ink.Moved(-2, -4, () => ink.Line(way, Shade.Of("#f6e2b8"), 3, .7));
        },
        ["Tin"] = static ink => Tin(ink, isOpen: true),
        ["ShutTin"] = static ink => Tin(ink, isOpen: false),
        ["Question"] = static ink =>
            OnString(ink, static x => x.Line("M84 134Q84 116 101 116Q118 116 116 132Q114 142 101 148V158M101 170V172", Shade.Of("#1c4a78"), 8)),
        ["Note"] = static ink =>
            OnString(ink, static x => x.Line("M78 122q5 -9 9 0t9 0t9 0t9 0t9 -1M78 142q5 -9 9 0t9 0t9 0M78 162q5 -9 9 0t9 0t9 0t9 0", Shade.Of("#1c4a78"), 4)),
        ["Buoy"] = static ink =>
        {
            ink.Box(96, 40, 7, 120, "#5a3a38");
            // A chequered flag of 4 columns and 3 rows, where i % 4 is the column and i / 4, a
            // whole-number division, the row. A field is light when both are even or both odd: i =
            // 5 is column 1, row 1 and light, while i = 4 is column 0, row 1 and dark.
            for (var i = 0; i < 12; i++) ink.Box(103 + i % 4 * 18, 42 + i / 4 * 16, 18, 16, i % 4 % 2 == i / 4 % 2 ? "#fbf6ea" : "#2c3850");
            ink.Form([(70, 156, 1), (130, 156, 1), (144, 190), (100, 198), (56, 190)], Brush.Across(Shade.Of("#e8785c"), Shade.Of("#8a3438")),
                () => ink.Box(50, 168, 100, 10, "#fbf6ea"));
            // Foam at the waterline, painted last so that it lies across the foot of the buoy.
            ink.Oval(100, 193, 62, 5, "#dff0f4", .6);
        },
        ["Wool"] = static ink =>
        {
            // The loose end starts inside the ball's radius, about 37 from its centre against 46,
            // so the ball painted next hides where it begins.
            ink.Line("M128 176Q170 200 196 170", Shade.Of("#3a8a9c"), 6);
            ink.Disc(100, 152, 46, Brush.Glow(Shade.Of("#8fd8e0"), Shade.Of("#2c6a80")));
            foreach (var way in (string[])["M62 130Q100 110 138 134", "M56 150Q100 128 145 156", "M62 174Q96 146 138 178", "M84 110Q70 150 92 196",
                "M112 108Q96 150 118 195"])
            {
                ink.Line(way, Shade.Of("#1e5468"), 4, .6);
            }
        },
        ["Bun"] = static ink =>
            ink.Form([(40, 178), (52, 142), (100, 122), (148, 142), (160, 178), (132, 197), (68, 197)],
                Brush.Down(Shade.Of("#f0bc78"), Shade.Of("#9a5c38")), () =>
            {
                ink.Fill(Leaf([(64, 150), (96, 134), (132, 142)], 12), "#ffe6b4", .7);
                foreach (var (x, y) in ((double, double)[])[(84, 152), (106, 146), (122, 158), (96, 166)]) ink.Oval(x, y, 4, 2.4, "#fff6dc");
            }),
        ["DryLetter"] = static ink =>
            ink.Form([(52, 60, 1), (152, 66, 1), (146, 198, 1), (46, 194, 1)], Brush.Down(Shade.Of("#fbf4e4"), Shade.Of("#c8c0a8")), () =>
        {
            foreach (var y in (int[])[92, 112, 132]) ink.Box(66, y, 66 - y % 20, 5, "#3a4a68", .7);
        }),
        ["SealedLetter"] =
            static ink => ink.Form([(18, 78, 1), (176, 66, 1), (186, 178, 1), (26, 192, 1)], Brush.Down(Shade.Of("#f2e4c0"), Shade.Of("#b8a078")), () =>
        {
            // The flap's fold starts and ends on the upper corners of the envelope, (18, 78) and
            // (176, 66), so it must change with them. The wax seal covers the point where its two
            // lines meet.
            ink.Line("M18 78L106 142L176 66", Shade.Of("#8a7050"), 4, .8);
            ink.Disc(106, 138, 17, Brush.Glow(Shade.Of("#d8485a"), Shade.Of("#7a1c34")));
            ink.Disc(106, 138, 9, "#a82c44");
            ink.Box(146, 84, 24, 30, "#fbf6ea");
            ink.Box(149, 87, 18, 24, "#5a8ca0");
        }),
        // A list with two columns: those who heard twelve strokes of the bell, and those who heard thirteen.
        ["Columns"] = static ink =>
            ink.Form([(28, 20, 1), (172, 26, 1), (168, 198, 1), (24, 194, 1)], Brush.Down(Shade.Of("#fbf4e4"), Shade.Of("#b9b8ac")), () =>
        {
            ink.Digits("12", 44, 36, 15, Shade.Of("#8a4a40"));
            ink.Digits("13", 114, 38, 15, Shade.Of("#8a4a40"));
            ink.Box(97, 34, 3, 160, "#8a9ab0");
            // The left column gets this single entry; the loop below fills the right one.
            ink.Line("M40 78q5 -9 9 0t9 0t9 0t9 0", Shade.Of("#2c3450"), 4);
            // Nine entries, from y = 78 to 190. Steps of 14 make y divisible by 4 at every second
            // one, so 78 ends at x = 144 and 92 gets an extra curve and ends at 152, which looks
            // like names of different lengths. The path is formatted without regard to the user's
            // culture, since it is read as path data.
            for (var y = 78; y < 196; y += 14)
                ink.Line(FormattableString.Invariant($"M108 {y}q5 -9 9 0t9 0t9 0t9 0{(y % 4 == 0 ? "t8 0" : "")}"), Shade.Of("#2c3450"), 4);
        }),
        ["Chessboard"] = static ink =>
        {
            ink.Form([(30, 130, 1), (170, 130, 1), (196, 186, 1), (4, 186, 1)], "#f0e2c4", () =>
            {
                for (var row = 0; row < 4; row++)
                    for (var column = 0; column < 8; column += 2)
                    {
                        // Only the dark squares are painted, over a light board. Odd rows start
                        // one column later, so row 1 has them at 1, 3, 5 and 7.
                        double top = 130 + row * 14, from = column + row % 2;
                        double At(double c, double y) => 100 + (c - 4) * (17.5 + (y - 130) * .116);
                        ink.Fill([(At(from, top), top, 1), (At(from + 1, top), top, 1), (At(from + 1, top + 14), top + 14, 1),
                            (At(from, top + 14), top + 14, 1)], "#4a3438");
                    }
            });
            ink.Fill([(4, 186, 1), (196, 186, 1), (194, 198, 1), (6, 198, 1)], "#6a4640");
            // Here x and y are the middle of a piece's foot, and the head sits at y - tall: the
            // first piece stands at 148 and has its head at 108.
            foreach (var (x, y, tall, isDark) in ((double, double, double, bool)[])[(62, 148, 40, true),
                (128, 142, 32, true), (92, 168, 52, false), (146, 176, 38, false)])
            {
                ink.Fill([(x - 11, y, 1), (x - 4, y - tall * .5), (x, y - tall), (x + 4, y - tall * .5), (x + 11, y, 1)],
                    Brush.Across(Shade.Of(isDark ? "#5a6a84" : "#fffaf0"), Shade.Of(isDark ? "#141a28" : "#b8a890")));
                ink.Disc(x, y - tall, 7, isDark ? "#3a4862" : "#fbf2e0");
            }
        },
        // Water in front of people, up to their knees.
        ["Tide"] = static ink =>
        {
            // The water fills the full width down to 200. Its upper colour is not quite opaque, so
            // a little of what was painted before shows through near the surface.
            ink.Fill([(0, 5, 1), (50, 3), (100, 5), (150, 3), (200, 5, 1), (200, 200, 1), (0, 200, 1)],
                Brush.Down(Shade.Of("#466688").Faded(.93), Shade.Of("#1a3450")));
            // Unlike the ripples of the sunken light, x is the middle of each of these, so the
            // first runs from 17 to 43.
            foreach (var (x, y, w) in ((double, double, double)[])[(30, 12, 26), (90, 17, 34), (160, 11, 22), (130, 25, 40), (40, 30, 36), (180, 33, 30),
                (100, 42, 50)])
            {
                ink.Fill(Leaf([(x - w / 2, y), (x, y - .6), (x + w / 2, y)], 1.6), "#cfe3e4", .4);
            }
            ink.Line("M0 5Q50 1 100 5T200 5", Shade.Of("#ffd9b0"), 1, .6);
        },
    };

    /// <summary>Things as large as a person's picture.</summary>
    public static readonly Dictionary<string, Action<Ink>> Large = new() { ["TeaBoat"] = TeaBoat };

    private static void Tin(Ink ink, bool isOpen)
    {
        // The body is the same for both states, so a tin keeps its shape and place when one
        // picture replaces the other. Its label is passed to Form as inner drawing and is wider
        // than the body, 50 to 150 against 58 to 142.
        ink.Form([(58, 116, 1), (142, 116, 1), (142, 186), (100, 198), (58, 186)], Brush.Across(Shade.Of("#c8745c"), Shade.Of("#5a2c3c")),
            () => ink.Box(50, 138, 100, 30, "#f2dcb0"));
        // The lid reaches down to 118 and so covers the body's upper edge at 116, with 4 to spare
        // on either side. The early return leaves out the opening, the lid on the ground and the
        // steam.
        if (!isOpen)
        {
            ink.Box(54, 98, 92, 20, Brush.Down(Shade.Of("#e8a088"), Shade.Of("#9a5450")), 1, 6);
            ink.Oval(100, 99, 45, 11, Brush.Down(Shade.Of("#f0b49c"), Shade.Of("#c87c68")));
            return;
        }
        ink.Oval(100, 116, 42, 12, "#e8d8b0");
        ink.Oval(100, 117, 35, 9, "#1a1218");
        // The removed lid leans beside the tin. It is painted after the body, so it is in front
        // where the two overlap.
        ink.Within(SKMatrix.CreateRotationDegrees(-24, 160, 180), () => ink.Oval(162, 176, 34, 12, Brush.Down(Shade.Of("#e8a088"), Shade.Of("#7a3c44"))));
        foreach (var x in (int[])[84, 112]) ink.Fill(Leaf([(x, 104), (x - 10, 76), (x + 10, 50), (x, 20)], 8), "#f6e2b8", .5);
    }

    private static void OnString(Ink ink, Action<Ink> writing)
    {
        // The string ends at 104, slightly below the card's upper edge at that place, and the card
        // then covers its end. The writing callback gets no offset: it must use the picture's own
        // coordinates, within about 62 to 140 across and 100 to 188 down.
        ink.Box(99, 0, 3, 104, "#d8c8a8");
        ink.Form([(62, 104, 1), (138, 100, 1), (140, 184, 1), (64, 188, 1)], Brush.Down(Shade.Of("#fbf4e4"), Shade.Of("#b4c4c4")), () => writing(ink));
    }

    /// <summary>A cup in a hand that comes from below, turned so that its number is visible.</summary>
    private static void OfferCup(Ink ink, string cup)
    {
        Brush glove = Brush.Across(Shade.Of("#f4ece6"), Shade.Of("#b4aac0"));
        foreach (var x in (double[])[84, 106, 126]) ink.Fill(Leaf([(x, 70), (x - 8, 50), (x + 7, 32), (x, 10)], 8), "#f2f6f4", .4);
        ink.Form([(72, 174, 1), (132, 174, 1), (142, 202, 1), (62, 202, 1)], Brush.Across(Shade.Of("#34506a"), Shade.Of("#16243a")));
        ink.Fill([(64, 140), (76, 158), (78, 180, 1), (126, 180, 1), (130, 158), (142, 140), (124, 150), (82, 150)], glove);
        // The cup goes over the palm and under the fingers and thumb that follow. A lower edge at
        // 200 comes to 148, inside the palm, while x = 100 keeps its place. The name is passed
        // straight to PropMaker.Draw, so it has to be one that it can draw.
        ink.Within(SKMatrix.CreateScaleTranslation(.9f, .9f, 10, -32), () => PropMaker.Draw(ink, cup));
        foreach (var (x, y, tipX, tipY) in ((double, double, double, double)[])[(70, 150, 84, 137), (74, 158, 94, 144), (82, 164, 106, 150)])
        {
            ink.Fill(Limb(x, y + 2, 9, tipX, tipY + 2, 7), "#8a7a94", .5);
            ink.Fill(Limb(x, y, 9, tipX, tipY, 7), glove);
        }
        ink.Fill(Limb(136, 152, 10, 126, 130, 8), "#8a7a94", .5);
        ink.Fill(Limb(136, 150, 10, 126, 128, 8), glove);
        ink.Fill([(76, 170, 1), (128, 170, 1), (131, 180, 1), (73, 180, 1)], "#7fb8cc");
    }

    /// <summary>Two cups on a tray, held by one hand.</summary>
    private static void OfferCups(Ink ink)
    {
        Brush glove = Brush.Across(Shade.Of("#f4ece6"), Shade.Of("#b4aac0"));
        ink.Form([(78, 176, 1), (124, 176, 1), (134, 202, 1), (68, 202, 1)], Brush.Across(Shade.Of("#34506a"), Shade.Of("#16243a")));
        ink.Fill([(58, 140), (76, 160), (80, 178, 1), (122, 178, 1), (126, 160), (144, 140)], glove);
        ink.Fill([(76, 170, 1), (126, 170, 1), (128, 179, 1), (74, 179, 1)], "#7fb8cc");
        // The fingertips reach up to y = 137 and are painted before the tray, whose lower oval
        // extends to 141, so they disappear beneath it.
        for (var i = 0; i < 4; i++) ink.Fill(Limb(68 + i * 18, 146, 8, 66 + i * 19, 137, 7), glove);
        // Two equal ovals, 4 apart, give the tray its thickness: the darker one is the edge and
        // the lighter one the surface.
        ink.Oval(100, 132, 96, 9, Brush.Across(Shade.Of("#9a6448"), Shade.Of("#4a2c30")));
        ink.Oval(100, 128, 96, 9, Brush.Across(Shade.Of("#d09a68"), Shade.Of("#8a5a48")));
        // The number is the shift to the right after scaling by .64, so the cups' middles come to
        // 44 and 130. Both stand at 200 * .64 + 4 = 132, on the tray. The steam adds the same
        // shift to its own positions and so follows its cup.
        foreach (var (cup, x) in ((string, float)[])[("OtherCup", -20), ("Cup", 66)])
        {
            foreach (var steam in (double[])[x + 52, x + 68, x + 80])
                ink.Fill(Leaf([(steam, 78), (steam - 5, 62), (steam + 5, 48), (steam, 32)], 5), "#f2f6f4", .4);
            ink.Within(SKMatrix.CreateScaleTranslation(.64f, .64f, x, 4), () => PropMaker.Draw(ink, cup));
        }
    }

    /// <summary>A boat with a stove and a shelf with eleven tins.</summary>
    private static void TeaBoat(Ink ink)
    {
        ink.Oval(540, 1000, 420, 26, "#dff0f4", .25);
        // Five puffs of smoke, each higher, further left and larger than the one before: from 30
        // by 22 at (304, 470) to 78 by 54 at (224, 222).
        for (var i = 0; i < 5; i++) ink.Blurred(12, () => ink.Oval(304 - i * 20, 470 - i * 62, 30 + i * 12, 22 + i * 8, "#e2eaee", .24));
        // The pipe reaches down to 700 while the stove's top is at 690, so the stove painted later
        // hides its foot.
        ink.Box(290, 490, 28, 210, Brush.Across(Shade.Of("#5a6470"), Shade.Of("#20262e")));
        ink.Box(280, 482, 48, 16, "#39434e", 1, 4);
        // The firelight is painted before the stove and has a radius of 130, so it shows only
        // around the stove's sides and edges.
        ink.Disc(320, 800, 130, Brush.Glow(Shade.Of("#ff9a3c"), .35));
        ink.Form([(246, 690, 1), (394, 690, 1), (386, 900, 1), (254, 900, 1)], Brush.Across(Shade.Of("#5a6470"), Shade.Of("#20262e")));
        ink.Box(284, 762, 72, 74, Brush.Glow(Shade.Of("#ffe6a0"), Shade.Of("#e8702c")), 1, 10);
        ink.Form([(342, 690, 1), (336, 650), (362, 630), (392, 650), (386, 690, 1)], Brush.Across(Shade.Of("#d8a060"), Shade.Of("#7a4834")));
        ink.Line("M388 664L414 646", Shade.Of("#b8804c"), 9);
        string[] tins = ["#c8745c", "#5f8aa8", "#7aa070", "#d8a850", "#8a6aa0", "#b0586c"];
        foreach (var x in (int[])[476, 800]) ink.Box(x, 560, 16, 340, Brush.Across(Shade.Of("#a8744c"), Shade.Of("#5a3430")));
        // Tins 0 to 5 stand on the upper board, 50 apart, and tins 6 to 10 on the lower one, 57
        // apart; both rows fit between the posts, whose inner sides are at 492 and 800. y is the
        // top of the board, and a tin is built upwards from it. The six colours repeat, so tin 6
        // has the colour of tin 0. Another number of tins needs new limits and spacing for both
        // rows.
        for (var i = 0; i < 11; i++)
        {
            int x = i < 6 ? 496 + i * 50 : 510 + (i - 6) * 57, y = i < 6 ? 676 : 806;
            var colour = Shade.Of(tins[i % tins.Length]);
            ink.Box(x, y - 70, 42, 70, Brush.Across(Shade.Lit(colour, .15), Shade.Dark(colour, .45)), 1, 5);
            ink.Box(x, y - 46, 42, 22, "#f6e8cc", .9);
            ink.Box(x - 2, y - 78, 46, 13, Shade.Lit(colour, .3), 1, 5);
        }
        foreach (var y in (int[])[676, 806]) ink.Box(470, y, 352, 14, Brush.Down(Shade.Of("#d8a070"), Shade.Of("#6a4038")), 1, 4);
        // The hull comes last because it has to cover the feet of the stove and the shelf posts,
        // which all end at 900, below the boat's upper edge.
        ink.Form([(130, 830, 1), (250, 868), (540, 884), (830, 868), (950, 830, 1), (880, 956), (790, 1000), (290, 1000), (200, 956)],
            Brush.Down(Shade.Of("#8a5a78"), Shade.Of("#352038")), () =>
        {
            ink.Box(100, 912, 880, 9, "#f0c090", .45);
            ink.Box(100, 956, 880, 9, "#1a1020", .5);
        });
    }
}
