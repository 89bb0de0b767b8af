using System.Numerics;
using Nightlore.Engine;
using SkiaSharp;
using Xunit;

namespace Nightlore.Tests.Text;

public sealed class TextLayoutTests : IDisposable
{
    private readonly FontLibrary fonts = new();
    private readonly TextLayout layout;

    public TextLayoutTests() => layout = new(fonts) { Format = new() { Size = 20, LineHeight = 30 }, Bounds = new(0, 0, 200, 300) };

    public void Dispose()
    {
        layout.Dispose();
        fonts.Dispose();
    }

    private string Lines()
    {
        var shown = new List<string>();
        foreach (var line in layout.Lines)
            shown.Add(string.Concat(layout.Characters[line.First..line.VisibleEnd].ToArray().Select(x => char.ConvertFromUtf32(x.Code))));
        return string.Join("|", shown);
    }

    [Theory]
    [InlineData("en", 4, "Six lamps", "Six|lamps")]
    [InlineData("en", 4, "unbreakable", "unbreak|able")]
    [InlineData("en", 5, "a 12-34 well-known", "a 12-34|well-|known")]
    [InlineData("en", 20, "one\n\ntwo\r\n", "one||two|")]
    [InlineData("ja", 5, "あいうえお。かきく", "あいうえ|お。かきく")]
    [InlineData("ja", 5, "あいうえ「か」きく", "あいうえ|「か」きく")]
    [InlineData("ja", 5, "あいうチャックー", "あいう|チャックー")]
    [InlineData("ja", 5, "あいうえ……か", "あいうえ|……か")]
    [InlineData("ja", 5, "うちはこっちだ", "うちは|こっちだ")]
    [InlineData("ja", 5, "これがランタンだ", "これが|ランタンだ")]
    [InlineData("ja", 5, "読んでください", "読んで|ください")]
    [InlineData("ko", 5, "여섯 번째 등불이다", "여섯 번째|등불이다")]
    [InlineData("zh-Hans", 5, "五盏灯为未归的人", "五盏灯为未|归的人")]
    [InlineData("ja", 5, "Tokyoの灯火", "Tokyoの灯|火")]
    [InlineData("zh-Hans", 5, "五盏灯未归·人", "五盏灯未|归·人")]
    [InlineData("zh-Hans", 5, "五盏灯未归/人", "五盏灯未|归/人")]
    [InlineData("ja", 5, "あいうえ\"か\"きく", "あいう|え\"か\"きく")]
    public void Lines_end_where_the_language_allows_it(string language, int squares, string text, string expected)
    {
        layout.Format = layout.Format with { Language = language };
        layout.Bounds = new(0, 0, squares * 20 + 5, 300);
        layout.IsTyped = true;
        layout.Text = text;
        Assert.Equal(expected, Lines());
    }

    [Fact]
    public void Letters_have_the_widths_of_their_weight_also_where_one_file_holds_all_weights()
    {
        var file = FontFile.Read(TinyFont.Write("A", bold: false, "Tiny", isVariable: true));
        var bold = fonts.Create(new FontFile(file.Typeface.Clone([new() { Axis = SKFourByteTag.Parse("wght"), Value = 900 }])));
        Assert.Equal(0.9f, bold.AdvanceOf(bold.GlyphOf('A')));
    }

    [Fact]
    public void A_bubble_is_as_wide_as_its_longest_line_and_keeps_its_lines()
    {
        layout.Text = "They were drawn by hand";
        var lines = Lines();
        var longest = layout.LongestLine(200);
        Assert.InRange(longest, 100, 199);
        Assert.Equal(longest, layout.Lines.ToArray().Max(static x => x.Width));

        layout.Bounds = new(0, 0, longest, 300);
        Assert.Equal(lines, Lines());
        Assert.Equal(layout.PreferredWidth, layout.LongestLine(1000));
        Assert.Equal(layout.PreferredWidth, layout.LongestLine(layout.PreferredWidth - 0.02f));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(1000)]
    public void A_bubble_fits_its_lines_however_wide_it_was_before(float before)
    {
        layout.Text = "They were drawn by me";
        var width = layout.PreferredWidth - 5;
        layout.Bounds = new(0, 0, before, 300);
        var longest = layout.LongestLine(width);

        layout.Bounds = new(0, 0, longest, 300);
        Assert.Equal("They were drawn|by me", Lines());
        Assert.Equal(longest, layout.Lines.ToArray().Max(static x => x.Width));
    }

    /// <summary>A narrower bubble has less room for whole phrases.</summary>
    [Fact]
    public void A_japanese_bubble_keeps_its_lines()
    {
        layout.Format = layout.Format with { Language = "ja" };
        layout.Text = "起きていることについて";
        Assert.Equal(layout.PreferredHeight(135), layout.PreferredHeight(layout.LongestLine(135)));
    }

    [Theory]
    [InlineData("en", TextAlign.Center, "They were drawn by hand", "They were|drawn by hand")]
    [InlineData("en", TextAlign.Left, "They were drawn by hand", "They were drawn|by hand")]
    [InlineData("en", TextAlign.Center, "It has two ends. Take one.", "It has two ends.|Take one.")]
    [InlineData("ja", TextAlign.Center, "誰も探していなかった。", "誰も探して|いなかった。")]
    [InlineData("ja", TextAlign.Center, "見つからない。まだない。", "見つからない。|まだない。")]
    [InlineData("ja", TextAlign.Center, "扉を開けると猫が待っている", "扉を開けると|猫が待っている")]
    [InlineData("ja", TextAlign.Left, "誰も探していなかった。", "誰も探して|いなかった。")]
    [InlineData("ja", TextAlign.Left, "扉を開けると、黒い猫がいた。", "扉を開けると、黒い|猫がいた。")]
    [InlineData("ja", TextAlign.Left, "小さな猫からの贈り物だ", "小さな猫からの|贈り物だ")]
    public void No_word_stands_alone_and_no_phrase_is_torn_if_there_is_room(string language, TextAlign align, string text, string expected)
    {
        layout.Format = layout.Format with { Language = language, Align = align };
        layout.Text = text;
        Assert.Equal(expected, Lines());
        Assert.Equal(60, layout.PreferredHeight(layout.Bounds.Width));
    }

    [Theory]
    [InlineData("ja", "間違いは別の正解です。一緒に探そう。", "間違いは別の|正解です。一緒に|探そう。")]
    [InlineData("ko", "여섯 번째 등불이 다시 켜졌다", "여섯 번째 등불이|다시 켜졌다")]
    [InlineData("zh-Hans", "错误是另一个问题的答案。一起来找吧。", "错误是另一个问题的答|案。一起来找吧。")]
    public void A_box_that_grows_with_its_text_has_room_for_whole_phrases(string language, string text, string expected)
    {
        layout.Format = layout.Format with { Language = language };
        layout.Text = text;
        layout.Bounds = new(0, 0, 200, layout.PreferredHeight(200));
        Assert.Equal(expected, Lines());
        Assert.Equal(layout.Bounds.Height, layout.Extent.Height);
    }

    [Theory]
    [InlineData("Six lamps\n", "Six lamps|")]
    [InlineData("They were drawn by hand\n\n", "They were|drawn by hand||")]
    public void A_centred_text_may_end_in_line_breaks(string text, string expected)
    {
        layout.Format = layout.Format with { Align = TextAlign.Center };
        layout.Text = text;
        Assert.Equal(expected, Lines());
    }

    [Fact]
    public void What_is_typed_breaks_where_the_box_ends()
    {
        layout.IsTyped = true;
        layout.Text = "They were drawn by hand";
        Assert.Equal("They were drawn by|hand", Lines());
    }

    [Theory]
    [InlineData("<b>bold</b> and <i>slanted", "bold and slanted")]
    [InlineData("1 < 2 <unknown> <b=1> </b> <", "1 < 2 <unknown> <b=1> </b> <")]
    [InlineData("<color=#FF0000>red</color><color=nonsense>", "red<color=nonsense>")]
    [InlineData("&lt;b> &amp;lt; &copy;", "<b> &lt; &copy;")]
    [InlineData("a<br>b", "a\nb")]
    public void Tags_style_the_text_and_what_is_no_tag_stays(string source, string expected)
    {
        Assert.Equal(expected, TextMarkup.Strip(source));
        layout.IsMarkup = true;
        layout.Text = source;
        Assert.Equal(expected.Length, layout.CharacterCount);

        layout.Text = TextMarkup.Escape(source);
        Assert.Equal(source.Length, layout.CharacterCount);
    }

    [Fact]
    public void Tags_may_overlap_and_each_character_keeps_its_own_look()
    {
        (layout.IsMarkup, layout.Color) = (true, Color.Black);
        layout.Text = "<color=#FF0000>a<size=200%>b</color>c</size>d";
        Assert.Equal(Color.Parse("FF0000"), layout.QuadOf(1).BottomLeftColor);
        Assert.Equal(Color.Black, layout.QuadOf(2).BottomLeftColor);
        Assert.True(layout.Characters[2].Advance > 1.5f * layout.Characters[0].Advance);
    }

    [Fact]
    public void Text_stands_in_the_size_it_asked_for()
    {
        layout.Text = "The last lamp on the left side of the stairs";
        layout.Bounds = new(0, 0, layout.PreferredWidth, 30);
        Assert.Equal(1, layout.Lines.Length);

        var height = layout.PreferredHeight(150);
        layout.Bounds = new(0, 0, 150, height);
        Assert.Equal(height, layout.Lines.Length * 30, 0.1f);
        Assert.InRange(layout.Extent.Width, 100, 150.1f);
    }

    [Theory]
    [InlineData(TextOverflow.Overflow, 4, 4, false)]
    [InlineData(TextOverflow.Truncate, 2, 4, true)]
    [InlineData(TextOverflow.Ellipsis, 2, 4, true)]
    [InlineData(TextOverflow.Page, 2, 4, false)]
    public void What_is_too_much_for_the_box_is_treated_as_asked(TextOverflow overflow, int linesSeen, int lines, bool isCutOff)
    {
        layout.Format = layout.Format with { Overflow = overflow };
        layout.Bounds = new(0, 0, 130, 60);
        layout.Text = "first\nsecond\nthird\nfourth";
        Assert.Equal(lines, layout.Lines.Length);
        Assert.Equal(linesSeen, Enumerable.Range(0, layout.CharacterCount).Where(layout.IsVisible).Select(x => layout.Characters[x].Line).Distinct().Count());
        Assert.Equal(isCutOff, layout.IsCutOff);
        Assert.True(layout.Extent.Width <= 130.1f);

        layout.Bounds = new(0, 0, 130, 120);
        Assert.False(layout.IsCutOff);
        Assert.True(layout.IsVisible(layout.CharacterCount - 1));
    }

    [Fact]
    public void Pages_are_shown_one_after_another_at_the_same_place()
    {
        layout.Format = layout.Format with { Overflow = TextOverflow.Page };
        layout.Bounds = new(0, 0, 130, 60);
        layout.Text = "first\nsecond\nthird";
        Assert.Equal(2, layout.Pages.Count);
        var top = layout.BaselineOf(0);

        layout.Page = 2;
        Assert.Equal(top, layout.BaselineOf(2), 0.01f);
        Assert.False(layout.IsVisible(0));
        Assert.True(layout.IsVisible(layout.Pages[1].First));
    }

    [Fact]
    public void Automatic_size_is_the_largest_that_fits_without_cutting_words()
    {
        layout.Format = layout.Format with { AutoSize = true, MinSize = 10, MaxSize = 60, LineHeight = 0 };
        layout.Bounds = new(0, 0, 200, 100);
        layout.Text = "Lamplighter";
        var size = layout.FontSize;
        Assert.InRange(size, 20, 59);
        Assert.Equal(1, layout.Lines.Length);

        layout.Format = layout.Format with { AutoSize = false, Size = size + 1 };
        Assert.True(layout.PreferredWidth > 200);
    }

    [Theory]
    [InlineData(TextAlign.Left, 0)]
    [InlineData(TextAlign.Center, 0.5f)]
    [InlineData(TextAlign.Right, 1)]
    public void Lines_keep_to_their_side(TextAlign align, float place)
    {
        layout.Format = layout.Format with { Align = align, VerticalAlign = TextVerticalAlign.Bottom };
        layout.Text = "Hi";
        var box = layout.BoxOf(0);
        Assert.Equal((200 - box.Width) * place, box.X, 0.01f);
        Assert.Equal(0, box.Y, 0.01f);
    }

    [Fact]
    public void Justified_lines_reach_the_edge_but_for_the_last()
    {
        layout.Format = layout.Format with { Align = TextAlign.Justified };
        layout.Text = "Many words that fill some lines of this narrow box";
        var last = layout.Lines.Length - 1;
        for (var i = 0; i < last; i++)
        {
            var end = layout.Characters[layout.Lines[i].VisibleEnd - 1];
            Assert.Equal(200, end.Origin + end.Advance, 0.1f);
        }
        Assert.True(layout.Lines[last].Width < 190);
    }

    [Fact]
    public void A_click_finds_the_caret_and_the_caret_finds_its_place_in_the_source()
    {
        layout.Text = "ab👩‍🚀é\ncd";
        Assert.Equal(7, layout.CharacterCount);
        for (var caret = 0; caret <= layout.CharacterCount; caret++)
        {
            var place = layout.CaretRect(caret);
            Assert.Equal(caret, layout.FindCaret(place.Center));
            Assert.Equal(caret, layout.CaretOf(layout.SourceOf(caret)));
        }
        Assert.Equal(layout.Text.IndexOf('\n'), layout.SourceOf(4));
        Assert.Equal(4, layout.FindCaret(new(190, 290)));
        Assert.Equal(5, layout.MoveCaret(0, 1));

        var marked = new List<Rect>();
        layout.CollectSelection(1, 6, marked);
        Assert.Equal(2, marked.Count);
        Assert.Equal(layout.CaretRect(1).X, marked[0].X, 0.01f);
    }

    [Fact]
    public void Fallbacks_write_what_a_font_lacks_and_may_change_at_any_time()
    {
        var latin = fonts.Create(TinyFont.Make("A"));
        layout.Format = layout.Format with { Font = latin };
        layout.Text = "A灯";
        Assert.False(latin.Has('灯'));
        var before = layout.Characters[1].Advance;
        Assert.True(layout.IsVisible(1));

        var serif = fonts.Family("serif");
        serif.FaceInfo = serif.FaceInfo with { Scale = 0.5f };
        fonts.Fallbacks.Add(serif);
        Assert.Equal(before / 2, layout.Characters[1].Advance, 0.01f);

        serif.Dispose();
        Assert.Empty(fonts.Fallbacks);
        Assert.Equal(before, layout.Characters[1].Advance, 0.01f);
    }

    /// <summary>The width shows which face is used: 0.6 is regular, 0.9 bold.</summary>
    [Theory]
    [InlineData("B", TextFlags.None, 0.6f)]
    [InlineData("B", TextFlags.Bold, 0.9f)]
    [InlineData("C", TextFlags.None, 0.6f)]
    [InlineData("C", TextFlags.Bold, 0.6f)]
    [InlineData("D", TextFlags.None, 0.9f)]
    public void A_fallbacks_bold_face_writes_bold_text_only_and_only_what_it_has(string text, TextFlags flags, float width)
    {
        var (fallback, bold) = (fonts.Create(TinyFont.Make("BC")), fonts.Create(TinyFont.Make("B", bold: true)));
        fallback.SetWeight(FontAsset.BoldWeight, new(bold));
        fonts.Fallbacks.Add(fonts.Create(TinyFont.Make("BD", bold: true)));
        fonts.Fallbacks.Add(fallback);
        layout.Format = layout.Format with { Font = fonts.Create(TinyFont.Make("A")), Flags = flags };
        layout.Text = text;
        Assert.Equal(width * layout.FontSize, layout.Characters[0].Advance, 0.01f);
    }

    [Fact]
    public void Altered_characters_are_drawn_where_they_were_put_and_return()
    {
        layout.Text = "▊ ▊";
        using var picture = new RenderTexture(200, 300, 1);
        var still = Draw();
        var quads = layout.Alter();
        Assert.True(Differences(still, Draw()) < 60);

        quads[0].Move(new(100, -100));
        quads[2].Alpha = 0;
        var there = quads[0].Center;
        var moved = Draw();
        Assert.True(InkAt(moved, there) > 200);
        Assert.Equal(0, InkAt(moved, there + new Vector2(-100, 100)));
        Assert.Equal(0, InkAt(moved, layout.QuadOf(2).Center));

        layout.Restore();
        Assert.Equal(still, Draw());

        byte[] Draw()
        {
            layout.Draw(picture.Begin());
            picture.End();
            return [.. picture.ReadPixels().Where((_, i) => i % 4 == 3).Select(x => (byte)(x > 127 ? 255 : 0))];
        }

        static int Differences(byte[] a, byte[] b) => a.Where((x, i) => x != b[i]).Count();

        static int InkAt(byte[] alphas, Vector2 point) => alphas[(299 - (int)point.Y) * 200 + (int)point.X];
    }

    [Fact]
    public void Nothing_is_allocated_while_nothing_changes()
    {
        layout.Text = "A text that stays as it is, however often it is drawn and asked for its size.";
        using var picture = new RenderTexture(200, 300, 1);
        var painter = picture.Begin();
        Use();
        // The thread's caches may grow during one of the rounds. What every use allocates shows in each.
        Assert.Equal(0, Enumerable.Range(0, 3).Min(_ => Garbage()));
        picture.End();

        long Garbage()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < 100; i++)
                Use();
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        void Use()
        {
            layout.Bounds = new(0, 0, 200, 300);
            _ = layout.PreferredWidth + layout.PreferredHeight(200);
            layout.Draw(painter);
        }
    }
}
