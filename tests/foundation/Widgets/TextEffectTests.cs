using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class TextEffectTests
{
    private static int Shown(Label label) => label.Layout.Alter().ToArray().Count(x => x.Alpha == 1);

    [Fact]
    public void A_letter_is_typed_and_whoever_is_in_a_hurry_sees_all_of_it()
    {
        using var scene = WidgetScene.Open("Typewriter");
        var letter = scene.Find<RichTextTypewriterEffect>("Letter");
        var label = scene.Find<Label>("Letter");
        var done = new List<bool>();
        letter.OnDone += done.Add;
        scene.Click("Next");
        scene.Run(1);
        var half = Shown(label);
        Assert.InRange(half, 20, 45);
        scene.Keep("typewriter");

        // A new text starts the effect anew, and the interrupted text doesn't count as finished.
        scene.Click("Next");
        scene.Run(0.2);
        Assert.InRange(Shown(label), 1, half - 1);
        Assert.Empty(done);
        Assert.Equal(RichTextTypewriterEffect.AnimationState.Running, letter.DoneState);

        scene.Click("Stop");
        scene.Run(0.1);
        Assert.Equal(label.Layout.CharacterCount, Shown(label));
        Assert.Equal([true], done);

        label.Text = new('a', 100);
        letter.PlayEffectDuration(0.5f);
        scene.Run(0.6);
        Assert.Equal([true, false], done);
        Assert.Equal("Done", scene.Text("Told"));
    }

    [Fact]
    public void Whoever_waits_for_a_text_hears_of_its_end_though_its_object_goes()
    {
        using var scene = WidgetScene.Open("Typewriter");
        var done = new List<bool>();
        scene.Find<RichTextTypewriterEffect>("Letter").OnDone = done.Add;
        scene.Click("Next");
        scene.Object("Letter").DestroyNow();
        scene.Run(0.5);
        Assert.Equal([true], done);
    }

    [Fact]
    public void A_page_turns_only_after_it_was_typed_and_read()
    {
        using var scene = WidgetScene.Open("Typewriter");
        var label = scene.Find<Label>("Paged");
        var done = 0;
        scene.Find<RichTextTypewriterEffect>("Paged").OnDone = _ => done++;
        var page = label.Layout.Pages[0];
        var typed = (page.End - page.First) * 0.025;
        scene.Run(typed + 0.7);
        Assert.Equal(1, label.Page);
        scene.Run(0.4);
        Assert.Equal(2, label.Page);
        scene.Run(15);
        Assert.Equal((label.Layout.Pages.Count, 1), (label.Page, done));
    }

    [Fact]
    public void Styles_write_what_they_say_and_end_where_the_text_is_laid_out()
    {
        using var scene = WidgetScene.Open("Typewriter");
        var letter = scene.Find<RichTextTypewriterEffect>("Letter");
        var label = scene.Find<Label>("Letter");
        scene.Click("Stop");
        foreach (var style in new ITypewriterStyle[] { new SimpleScaleStyle(label), new SimpleYDropInStyle(label) })
        {
            letter.ClearStyles();
            letter.AddStyle(style);
            letter.AddStyle(new SimpleAlphaFadeStyle(label));
            Assert.Equal(VertexDataUpdateFlags.Positions | VertexDataUpdateFlags.Colors, letter.AllStylesFlags);
            letter.PlayEffectDuration(1);
            scene.Run(0.3);
            var last = label.Layout.CharacterCount - 1;
            Assert.NotEqual(label.Layout.QuadOf(last).TopLeft, label.Layout.Alter()[last].TopLeft);
            scene.Run(1);
            for (var i = 0; i <= last; i++)
                Assert.True(Vector2.Distance(label.Layout.QuadOf(i).TopLeft, label.Layout.Alter()[i].TopLeft) < 0.01f);
        }
    }

    [Fact]
    public void A_title_unfolds_in_its_time()
    {
        using var scene = WidgetScene.Open("Title card");
        var label = scene.Find<Label>("CardTitle");
        scene.Click("Play");
        scene.Run(1);
        Assert.Equal(0, label.Layout.Alter()[^1].BottomLeftColor.A);
        Assert.InRange(label.Layout.Alter()[0].BottomLeftColor.A, 0.9f, 1);
        scene.Keep("title-card");
        scene.Run(1.5);
        Assert.Equal(label.Layout.QuadOf(0), label.Layout.Alter()[0]);
        Assert.Equal(label.Layout.QuadOf(label.Layout.CharacterCount - 1), label.Layout.Alter()[^1]);
    }

    [Fact]
    public void Lines_become_columns_and_punctuation_hangs_below_none()
    {
        using var scene = WidgetScene.Open("Vertical text");
        var label = scene.Find<Label>("Poem");
        var (text, quads) = (label.Text, label.Layout.Alter().ToArray());
        Vector2 At(string character) => quads[text.IndexOf(character, StringComparison.Ordinal)].Center;
        Assert.True(At("月").Y > At("の").Y && At("の").Y > At("塔").Y);
        Assert.Equal(At("月").X, At("塔").X, 8f);
        Assert.True(At("十").X < At("月").X && At("灯").X < At("十").X);
        Assert.True(quads[text.IndexOf('。')].BottomLeft.Y > quads[text.IndexOf('る')].BottomLeft.Y - 12);

        var sign = scene.Find<Label>("Sign");
        Assert.True(sign.Layout.Alter()[sign.Text.IndexOf('静')].Center.X > sign.Layout.Alter()[0].Center.X);
        scene.Keep("vertical-text");
    }

    [Fact]
    public void Columns_are_typed_in_their_place()
    {
        using var host = new Host();
        ContentFolder.Use(host, ContentFolder.Find());
        var label = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object size="400 400"><Canvas/><Label text="月の塔"/><RichTextVertical/><RichTextTypewriterEffect characterFadeIn="0.1"/></object>
            """), null).GetComponent<Label>()!;
        host.Run(0.25);
        var quads = label.Layout.Alter();
        Assert.True(quads[0].Center.Y > quads[1].Center.Y + 10 && quads[1].Center.Y > quads[2].Center.Y + 10);
        Assert.Equal(1, quads[0].Alpha);
        Assert.InRange(quads[2].Alpha, 0, 0.9f);
    }

    [Fact]
    public void A_held_text_can_be_cut_down_and_copied()
    {
        using var scene = WidgetScene.Open("Text selection");
        var highlight = scene.Find<TextHighlight>("Message");
        var clicks = 0;
        highlight.OnClickText.AddListener(() => clicks++);
        scene.Click("Message");
        Assert.Equal((1, TextHighlightMode.None), (clicks, highlight.CurrentMode));

        scene.Press("Message");
        scene.Run(0.6);
        scene.Release();
        Assert.Equal(scene.Text("Message/Text"), highlight.SelectedText);
        scene.Run(0.2);
        scene.Keep("text-selection");

        // When the end is dragged far before the start, one character stays selected.
        var label = scene.Find<Label>("Message/Text");
        var first = label.Transform.TransformPoint(new(label.Layout.BoxOf(0).Min + new Vector2(3, 20), 0));
        scene.Press("EndHandle");
        scene.MoveTo(new(first.X + 70, first.Y));
        scene.Release();
        Assert.StartsWith(highlight.SelectedText!, "Meet me");
        Assert.InRange(highlight.SelectedText!.Length, 2, 6);
        scene.Run(0.3);
        var chosen = highlight.SelectedText;

        scene.Click("Copy");
        Assert.Equal((chosen, TextHighlightMode.None), (scene.Host.Part<Clipboard>().Text, highlight.CurrentMode));

        scene.Press("Message");
        scene.Run(0.6);
        scene.Release();
        scene.Click("Title");
        Assert.Equal(TextHighlightMode.None, highlight.CurrentMode);
        Assert.Equal(1, clicks);

        scene.Press("Message");
        scene.Run(0.6);
        scene.Release();
        label.Text = "Never mind.";
        scene.Run(0.1);
        Assert.Equal(TextHighlightMode.None, highlight.CurrentMode);
    }

    [Fact]
    public void Only_the_watched_text_triggers()
    {
        using var host = new Host();
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object id="root"><Canvas/><TextChangeTrigger m_Label="@a"/><object id="a" name="A"><Label/></object><object name="B"><Label/></object></object>
            """), null);
        host.Step();
        var heard = 0;
        root.GetComponent<TextChangeTrigger>()!.OnTextChanged.AddListener(() => heard++);
        var labels = root.GetComponentsInChildren<Label>();
        labels[1].Text = "other";
        host.Step();
        Assert.Equal(0, heard);
        labels[0].Text = "own";
        host.Step();
        host.Step();
        Assert.Equal(1, heard);
    }
}
