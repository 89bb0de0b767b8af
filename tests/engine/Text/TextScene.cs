/*
 * Paints two sheets of sample text: one card for each language, and one sheet of markup,
 * alignment, effects, cut-off lines and a selection. Plain samples go through Write, which makes a
 * short-lived TextLayout over the one shared FontLibrary; the wave and the selection build their
 * own layout because they need more from it than drawing. Coordinates grow upwards, so both sheets
 * are laid out from high y values down to low ones. The caller brings the painter and must dispose
 * the scene, which disposes the fonts.
 */
using Nightlore.Engine;

namespace Nightlore.Tests.Text;

/// <summary>Cards in five languages and samples of every style, to be looked at.</summary>
internal sealed class TextScene : IDisposable
{
    private static readonly Color Moon = Color.Parse("EEF4F4");
    private static readonly Color Second = Color.Parse("B7C9D1");
    private static readonly Color Lamp = Color.Parse("FFD08A");
    private static readonly Gradient Panel = Gradient.Vertical(Color.Parse("1A3342"), Color.Parse("142936"));

    /// <summary>
    /// Each entry is drawn with its own language, since Japanese, Simplified and Traditional
    /// Chinese share character codes whose shapes differ by region. The colour in the markup is the
    /// same as Lamp.
    /// </summary>
    private static readonly (string Language, string Title, string Text)[] Cards =
    [
        ("en", "The Lamp Keeper",
            "\"Don’t put it out yet…\" she said. Five lamps burn for those who haven’t come home; the sixth is <color=#FFD08A>yours</color>."),
        ("ja", "灯守りの少女", "「まだ消さないで……」と彼女は言った。帰らない人のために五つの灯がともり、六つ目は<color=#FFD08A>あなた</color>のものだ。ちょっと待って、キャンドルが！"),
        ("zh-Hans", "守灯人", "“先别熄灭……”她说。五盏灯为未归的人而亮，第六盏是<color=#FFD08A>你的</color>。直到骨头都冷了，她仍在门边等候。"),
        ("zh-Hant", "守燈人", "「先別熄滅……」她說。五盞燈為未歸的人而亮，第六盞是<color=#FFD08A>你的</color>。直到骨頭都冷了，她仍在門邊等候。"),
        ("ko", "등불지기", "“아직 끄지 마세요…” 그녀가 말했다. 돌아오지 않은 이들을 위해 등불 다섯 개가 타오르고, 여섯 번째는 <color=#FFD08A>당신의</color> 것이다."),
    ];

    private readonly FontLibrary fonts = new();

    public void DrawCards(Painter painter)
    {
        painter.Clear(Color.Parse("0D1C27"));
        // The first card reaches up to 1760 and each next one starts 344 lower, its height of 320
        // plus a gap of 24. The fifth therefore spans 64 to 384; a sixth would fall below the
        // sheet unless the texture in the test grows too.
        var top = 1760f;
        foreach (var (language, title, text) in Cards)
        {
            var card = new Rect(24, top - 320, 552, 320);
            painter.FillRounded(card, 32, Panel);
            Write(painter, title, new(56, card.YMax - 96, 488, 64), Moon,
                new() { Language = language, Family = "serif", Flags = TextFlags.Bold, Size = 42, LineHeight = 56, VerticalAlign = TextVerticalAlign.Middle });
            // The box of 200 ends 4 below the title's box and holds four lines of 46, together
            // 184; text that needs a fifth ends in an ellipsis.
            Write(painter, text, new(56, card.Y + 20, 488, 200), Second,
                new() { Language = language, Size = 30, LineHeight = 46, Overflow = TextOverflow.Ellipsis });
            top -= 344;
        }
    }

    public void DrawStyles(Painter painter)
    {
        painter.Clear(Color.Parse("0D1C27"));
        // Must be set before the first Write, whose markup asks for a sprite named coin. Other
        // names get null, and each request for the coin paints a new one.
        fonts.Sprites = name => name == "coin" ? Coin() : null;
        // Base for the samples below; "with" makes a changed copy, so the settings of one sample
        // don't leak into the next.
        var plain = new TextFormat { Size = 34, LineHeight = 50 };
        // Besides the tags the sample holds a bare less-than sign and an escaped one, so that
        // signs which open no tag are seen beside real ones.
        Write(painter,
            "<b>bold</b> <i>italic</i> <u>under line</u> <s>struck</s> <color=#F4806A>ember</color> x<sup>2</sup> H<sub>2</sub>O <size=150%>large</size> <alpha=#80>half</alpha> <sprite coin> 1,250 a < b &lt;b>", new(24, 1000, 552, 180), Moon, plain);
        Write(painter, "Justified lines reach both edges of their box, however long the words in them may turn out to be.", new(24, 830, 552, 150),
            Moon, plain with { Align = TextAlign.Justified });
        Write(painter, "両端揃えの文章は、行の左右がきれいにそろうので、長い物語を読むときに目が疲れにくい。", new(24, 660, 552, 150), Moon, plain with { Align = TextAlign.Justified, Language = "ja" });
        // Letters of size 96 are too large for the line height of 50 in plain, so it is set to 0
        // here. The shadow has no offset and thus lies evenly around the letters.
        Write(painter, "Victory", new(24, 520, 552, 120), Color.White,
            plain with
            {
                Family = "serif",
                Flags = TextFlags.Bold,
                Size = 96,
                LineHeight = 0,
                Align = TextAlign.Center,
                Gradient = Gradient.Vertical(Color.Parse("FFF3DA"), Color.Parse("F3AC50")),
                Shadow = new(Color.Parse("F3AC50").WithAlpha(0.6f), default, 32)
            });
        // Here the shadow is moved by -6 in y, which is downwards.
        Write(painter, "128 ダメージ", new(24, 430, 552, 80), Moon, plain with
        {
            Size = 56,
            Flags = TextFlags.Bold,
            LineHeight = 0,
            Align = TextAlign.Center,
            Outline = new(Color.Parse("6E2B28"), 5),
            Shadow = new(Color.Black.WithAlpha(0.5f), new(0, -6))
        });
        Write(painter, "A name much too long for the cell that holds it", new(24, 370, 300, 50), Lamp,
            plain with { Wraps = false, Overflow = TextOverflow.Ellipsis });
        Write(painter, "とても長い名前のキャラクター", new(340, 370, 236, 50), Lamp, plain with { Wraps = false, Overflow = TextOverflow.Ellipsis, Language = "ja" });

        using var wave = new TextLayout(fonts)
        {
            Text = "Letters may <u>dance</u> on a wave", IsMarkup = true, Format = plain with
            {
                Size = 48,
                LineHeight = 0,
                Outline = new(Color.Parse("1E3848"), 4),
                Align = TextAlign.Center
            }, Color = Lamp, Bounds = new(24, 240, 552, 100)
        };
        // Alter has to come before Draw: the loop changes the quads in place, and Draw then paints
        // them as changed.
        var quads = wave.Alter();
        for (var i = 0; i < quads.Length; i++)
        {
            // The sine advances half a radian per quad, so the wave repeats after about 12.6 quads
            // and moves them up or down by at most 14.
            quads[i].Move(new(0, MathF.Sin(i * 0.5f) * 14));
            // Runs from 0.4 at the first quad to just under 1 at the last; with 30 quads that is
            // 0.4 + 0.6 * 29 / 30 = 0.98. The float comes first, so the division isn't one of
            // whole numbers.
            quads[i].Alpha = 0.4f + 0.6f * i / quads.Length;
            // Only the upper corners change, so the letters go from Moon at the top to the
            // layout's Lamp at the bottom.
            quads[i].TopLeftColor = quads[i].TopRightColor = Moon;
        }
        wave.Draw(painter);

        var box = new Rect(24, 24, 260, 180);
        painter.FillRounded(box, 22, Panel);
        Write(painter, "As large as its box lets it be", box.Grow(-16), Moon,
            plain with { LineHeight = 0, AutoSize = true, Align = TextAlign.Center, VerticalAlign = TextVerticalAlign.Middle });
        DrawSelection(painter, new(308, 24, 268, 180), plain with { LineHeight = 44, Size = 30 });
    }

    public void Dispose() => fonts.Dispose();

    private void DrawSelection(Painter painter, Rect box, TextFormat style)
    {
        painter.FillRounded(box, 22, Color.Parse("08131B"));
        using var layout = new TextLayout(fonts) { Text = "Select some of this\ntext 한국어 かな", Format = style, Bounds = box.Grow(-16), Color = Moon };
        var marked = new List<Rect>();
        // Position 7 is the first letter of "some", and 24 lies just after "text" in the second
        // line, with the line break counted as one. The range crosses two lines, hence a list of
        // rectangles.
        layout.CollectSelection(7, 24, marked);
        // The marks go under the letters and the caret over them, so the order of these steps
        // matters.
        foreach (var rect in marked)
            painter.FillRect(rect, Lamp.WithAlpha(0.3f));
        layout.Draw(painter);
        painter.FillRect(layout.CaretRect(24) with { Width = 3 }, Lamp);
    }

    private void Write(Painter painter, string text, Rect box, Color color, TextFormat style)
    {
        using var layout = new TextLayout(fonts) { Text = text, IsMarkup = true, Format = style, Color = color, Bounds = box };
        layout.Draw(painter);
    }

    private static Sprite Coin()
    {
        // Both ovals are centred on (20, 20) of the 40 by 40 target. It is read back after End and
        // before the using disposes it.
        using var target = new RenderTexture(40, 40, 1);
        var painter = target.Begin();
        painter.FillOval(new(2, 2, 36, 36), Lamp);
        painter.FillOval(new(9, 9, 22, 22), Color.Parse("C9832F"));
        target.End();
        return new(target.ReadBack());
    }
}
