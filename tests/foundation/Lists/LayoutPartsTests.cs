using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Lists;

public sealed class LayoutPartsTests
{
    public sealed class Screen(Rect safeArea) : IScreenConfig
    {
        public Rect SafeArea => safeArea;
    }

    [Fact]
    public void Lengths_are_points_or_parts_of_another_rect()
    {
        Assert.Equal((24f, 100f), (FloatRel.Parse("24").Calculate(400), FloatRel.Parse("25%").Calculate(400)));
        Assert.Equal(new Vector2(50, 100), Vector2Rel.Parse("50 25%").Calculate(new(400)));
        Assert.Equal(new Vector4(10, 30, 20, 40), RectOffsetRel.Parse("10 20 30 10%").Calculate(new(400)));
        Assert.Contains("24 or 50%", Assert.Throws<FormatException>(() => FloatRel.Parse("24px")).Message);
        Assert.Equal("Invalid Vector2 index!", Assert.Throws<IndexOutOfRangeException>(() => default(Vector2Rel).Calculate(2, 1)).Message);

        using var stage =
            new ListStage("""<object name="A" size="800 600"><object name="B" size="400 300"><object name="C" size="10 10"/></object></object>""");
        var (a, b, c) = (stage.Rect("A"), stage.Rect("B"), stage.Rect("C"));
        foreach (var (reference, expected) in new (RelativeToReference, RectTransform?)[]
        {
            (new(), b), (new() { Ascent = -3 }, b), (new() { Ascent = 1 }, a), (new() { Ascent = 9 }, null),
            (new() { Option = RelativeToReference.Options.Root }, stage.Root.Rect),
            (new() { Option = RelativeToReference.Options.Transform, Transform = c, Ascent = 2 }, a),
            (new() { Option = RelativeToReference.Options.Transform }, null),
        })
        {
            Assert.Equal(expected, reference.GetReferenceTransform(c));
        }
    }

    /// <summary>A row or column of children of 100 x 50 in a group of 400 x 200.</summary>
    [Theory]
    [InlineData("m_Layout='Horizontal' m_ChildAlignment='Center' m_ChildForceExpandWidth='false'", 3, 0, 0.125f, 0.375f, 0.625f)]
    [InlineData("m_Layout='Horizontal' m_ChildAlignment='Center' m_ChildForceExpandWidth='true'", 3, 0, 0f, 0.3333f, 0.6667f)]
    [InlineData("m_Layout='Horizontal' m_ChildForceExpandWidth='false' m_Spacing='10%'", 2, 0, 0f, 0.35f)]
    [InlineData("m_Layout='Vertical' m_ChildForceExpandHeight='false'", 2, 1, 0.5f, 0.75f)]
    public void Anchored_groups_place_their_children_as_parts_of_themselves(string settings, int count, int axis, params float[] starts)
    {
        var children = string.Concat(Enumerable.Range(0, count).Select(i => $"""<object name="Child{i}"><LayoutElement width="100" height="50"/></object>"""));
        using var stage = new ListStage($"""
            <object size="400 200"><object name="Group" fill="parent"><AnchoredLayoutGroup {settings.Replace('\'', '"')}/>{children}</object></object>
            """);
        Assert.Equal(starts, Enumerable.Range(0, count).Select(i => MathF.Round(stage.Rect($"Child{i}").AnchorMin[axis], 4)));

        stage.Rect("Group").SizeDelta = new(400, 200);
        Assert.Equal(axis == 0 ? 800 * (starts[1] - starts[0]) : 400 * 0.25f,
            axis == 0 && settings.Contains("Spacing") ? 280 : stage.Rect("Child0").Size[axis], 0.1f);
    }

    [Theory]
    [InlineData("FitInParent", 2, 400, 200)]
    [InlineData("EnvelopeParent", 2, 600, 300)]
    [InlineData("WidthControlsHeight", 0.5f, 100, 800)]
    [InlineData("HeightControlsWidth", 0.5f, 150, 100)]
    [InlineData("FitInParent", 0, 100, 100)]
    public void A_shape_is_kept_within_the_area_of_the_anchors(string mode, float ratio, float width, float height)
    {
        var anchors = mode is "FitInParent" or "EnvelopeParent" && ratio > 0 ? "fill=\"parent\"" : "size=\"100 100\"";
        using var stage =
            new ListStage($"""<object size="400 300"><object name="Shape" {anchors}><AnchoredAspectRatioFitter m_AspectMode="None"/></object></object>""");
        var rect = stage.Rect("Shape");
        if (mode == "WidthControlsHeight")
            (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (new(0, 0.5f), new(1, 0.5f), new(-300, 100));
        if (mode == "HeightControlsWidth")
            (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (new(0.5f, 0), new(0.5f, 1), new(100, -200));
        var fitter = stage.Get<AnchoredAspectRatioFitter>("Shape");
        (fitter.aspectRatio, fitter.aspectMode) = (ratio, Enum.Parse<AspectMode>(mode));
        Assert.Equal(new(width, height), rect.Size);
    }

    [Fact]
    public void Sizes_are_told_and_fitted_within_their_limits()
    {
        using var stage = new ListStage("""
            <object size="600 400">
              <row id="group" name="Group" size="600 100" expand="None"><object id="part" name="Part"><LayoutElementView m_PreferredWidth="50%" m_PreferredHeight="20"/></object></row>
              <object name="Frame" size="1 1"><ContentSizeFlexFitter m_SourceContent="@part" m_HorizontalFit="Preferred" m_Padding="10" m_HorizontalMax="310"/></object>
            </object>
            """);
        Assert.Equal(300, stage.Rect("Part").Width);
        Assert.Equal(310, stage.Rect("Frame").Width);

        stage.Get<LayoutElementView>("Part").preferredWidthRel = 150;
        stage.Host.Run(0.1);
        Assert.Equal((150f, 170f), (stage.Rect("Part").Width, stage.Rect("Frame").Width));
        stage.Get<ContentSizeFlexFitter>("Frame").HorizontalMin = 400;
        stage.Host.Step();
        Assert.Equal(310, stage.Rect("Frame").Width);
    }

    [Fact]
    public void A_panel_keeps_out_of_the_covered_parts_of_the_screen_and_then_rests()
    {
        using var stage =
            new ListStage("""<object name="Panel" size="10 10"><SafeAreaView m_Top="true" m_Bottom="true" m_MininumMargin="16 0 0 20"/></object>""");
        var (panel, view) = (stage.Rect("Panel"), stage.Get<SafeAreaView>("Panel"));
        Assert.Equal(new(10, 10), panel.Size);

        var height = stage.Root.Rect.Height;
        view.Constructor(new Screen(new(30, 34, 1000, height - 34 - 90)));
        foreach (var (covered, bottom) in new[] { (120f, 120f), (20, 34) })
        {
            view.SetBottomMinimumMarginOverride(covered);
            stage.Host.Step();
            Assert.Equal((new(16, bottom), new Vector2(0, -90)), (panel.OffsetMin, panel.OffsetMax));
        }
        view.ClearOverrideMinimumMargin();
        view.Left = true;
        stage.Host.Run(0.1);
        Assert.Equal(new(30, 34), panel.OffsetMin);
        Assert.Equal(90, view.GetTopMargin());
        Assert.True(stage.Host.Part<CanvasScheduler>().IsAtRest);
    }

    [Fact]
    public void A_section_unfolds_pushes_the_next_one_down_and_stays_in_view()
    {
        using var stage = new ListStage("""
            <object name="Scroll" size="400 500"><ScrollViewBase m_Content="@content" m_Viewport="@view" m_Horizontal="false"/>
              <object id="view" name="View" fill="parent"><Image/>
                <column id="content" name="Content" anchor="top" fill="width" gap="0"><SizeFitter height="Preferred"/>
                  <object name="Before"><LayoutElement height="400"/></object>
                  <column id="section" name="Section" height="80" gap="0" control="Width"><RectMask/>
                    <AccordianLayoutAnimation m_RequiredItems="@head" m_Viewport="@view" m_Content="@content"/>
                    <object id="head" name="Head" height="60"><LayoutElement height="60"/></object>
                    <object name="One" height="120"><LayoutElement height="120"/></object>
                    <object name="Two" height="40"><LayoutElement height="40"/></object>
                  </column>
                  <object name="Next"><LayoutElement height="400"/></object>
                </column>
              </object>
            </object>
            """);
        var (section, content, next) = (stage.Rect("Section"), stage.Rect("Content"), stage.Rect("Next"));
        var accordion = stage.Get<AccordianLayoutAnimation>("Section");
        Assert.Equal(80, section.Height);
        accordion.Toggle();
        stage.Host.Run(0.25);
        Assert.InRange(section.Height, 90, 210);
        stage.Host.Run(0.4);
        Assert.Equal(220, section.Height);
        Assert.Equal(-620, next.LocalPosition.Y + next.Rect.YMax, 1f);
        Assert.Equal(120, content.AnchoredPosition.Y, 1f);

        stage.Get<LayoutElement>("Two").PreferredHeight = 100;
        stage.Host.Step();
        Assert.Equal(280, section.Height);
        accordion.Show();
        accordion.Hide();
        stage.Host.Run(0.6);
        Assert.Equal(80, section.Height);
        Assert.Empty(stage.Log);
    }

    [Fact]
    public void Cells_are_hidden_alive_and_templates_in_the_screen_are_not_seen()
    {
        using var stage =
            new ListStage("""<object name="Cell" size="100 100"><object name="Button" size="50 50"><object name="Icon" size="10 10"/></object></object>""");
        var (cell, button, icon) = (stage.Rect("Cell"), stage.Rect("Button"), stage.Rect("Icon"));
        ContentLayoutUtility.ApplyCanvasOptimization(button.SceneObject);
        foreach (var (part, staysAlive) in new[] { (button, true), (icon, false) })
        {
            ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(part, false);
            Assert.Equal((false, staysAlive), (ContentLayoutUtility.IsContentActive(part), part.SceneObject.ActiveSelf));
            ContentLayoutUtility.SetActiveOrEnableCanvasOptimization(part);
            Assert.True(ContentLayoutUtility.IsContentActive(part));
        }

        ContentLayoutUtility.ApplyTemplateProperties(cell, stage.Root.Rect);
        Assert.False(cell.SceneObject.ActiveSelf);
        Assert.True(ContentLayoutUtility.InstantiateFromTemplate(cell, stage.Root.Rect).SceneObject.ActiveSelf);

        Assert.Equal([true, true, false, false],
            new[] { icon, button, cell, null }.Select(x => ContentLayoutUtility.IsElementPartOfPointerTransform(x, button)));
    }
}
