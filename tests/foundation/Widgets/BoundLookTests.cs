/*
 * Checks components that tie visibility, colour, scale, interactivity, position, animator
 * parameters or sorting to a property or an event. The first test clicks through the "Bound looks"
 * scene; the others build small trees from markup with Open or the template library and read the
 * components directly. Bound markup is placed beneath a Room, whose IsLit is then switched, while
 * the remaining tests call the components themselves.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

/// <summary>Small components that make one aspect of an element follow one property.</summary>
public sealed class BoundLookTests : IDisposable
{
    private readonly Host host = new();

    /// <summary>
    /// A model with a single property; the tree opened below it is bound to IsLit.
    /// </summary>
    private sealed class Room : ObservableComponent
    {
        private bool isLit;

        public bool IsLit { get => isLit; set => SetProperty(ref isLit, value); }
    }

    public void Dispose() => host.Dispose();

    private SceneObject Open(string parts, Transform? parent = null) =>
        ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"<object>{parts}</object>"), parent);

    [Fact]
    public void Looks_follow_their_properties()
    {
        using var scene = WidgetScene.Open("Bound looks");
        // Counts how many of Drop1 to Drop5 are present.
        int Candles() => Enumerable.Range(1, 5).Count(x => scene.Has($"Drop{x}"));
        var keeper = scene.Object("Here").GetComponent<Engine.Canvas>()!;
        Assert.Equal((0f, 1f, 3, false), (scene.Alpha("Beam"), scene.Alpha("Dark"), Candles(), keeper.Enabled));
        scene.Click("Burn");
        // Burn has no effect while the light is off; the same click after Light takes the count
        // from 3 to 2.
        Assert.Equal(3, Candles());

        scene.Click("Light");
        scene.Run(0.3);
        Assert.Equal((1f, 0f), (scene.Alpha("Beam"), scene.Alpha("Dark")));
        Assert.Equal(scene.Host.Part<Theme>().ColorOf("lamp100"), scene.Find<Label>("State").Color);
        // The heart beats while lit, so its scale is only known within a range; after the light
        // goes out it must return to exactly 1.
        Assert.InRange(scene.Object("Heart").Transform.LocalScale.X, 1.05f, 1.25f);
        scene.Click("Burn");
        scene.Click("Call");
        Assert.Equal((2, true), (Candles(), keeper.Enabled));
        scene.Keep("bound-looks");

        scene.Click("Light");
        scene.Run(0.3);
        Assert.Equal(1, scene.Object("Heart").Transform.LocalScale.X);
    }

    [Fact]
    public void What_is_shown_and_can_be_pressed_follows_a_property_or_its_opposite()
    {
        var room = new SceneObject("Room").AddComponent<Room>();
        // Read and Sleep differ only in disableBlockingWhenTrue. Sleep, without it, is switched
        // off while IsLit is true; Read, with both flags, behaves the other way round.
        var root = Open("""
            <ActiveElementEvent m_ShowBinding="IsLit" m_ContentToShowOrHide="@light"/>
            <EnableOrDisableSceneObjects m_EnableBinding="IsLit" hideWhenTrue="true" sceneObjects="@ghost, @moth"/>
            <object id="light" name="Light"/><object id="ghost" name="Ghost"/><object id="moth" name="Moth"/>
            <object name="Read"><Button/><SetInteractiveSelectable m_ShowBinding="IsLit" disableInteractionWhenTrue="true" disableBlockingWhenTrue="true"/></object>
            <object name="Sleep"><Button/><SetInteractiveSelectable m_ShowBinding="IsLit" disableInteractionWhenTrue="true"/></object>
            <object name="Dot"><NotificationDot/><NotificationDotBindingTrigger m_OverrideVisibleBinding="IsLit"/></object>
            """, room.Transform);
        // Names the children that are active, pressable and not transparent. A missing Button or
        // CanvasGroup yields null, which differs from false and 0, so such a child is judged by
        // the remaining conditions.
        string Seen() => string.Join(" ", root.Transform.Children.Select(x => x.SceneObject)
            .Where(x => x.ActiveSelf && x.GetComponent<Button>()?.Interactable != false && x.GetComponent<CanvasGroup>()?.Alpha != 0).Select(x => x.Name));

        Assert.Equal("Ghost Moth Sleep", Seen());
        room.IsLit = true;
        Assert.Equal("Light Read Dot", Seen());
        // Switching back shows that the components follow later changes too, not just the first.
        room.IsLit = false;
        Assert.Equal("Ghost Moth Sleep", Seen());
    }

    [Fact]
    public void An_icon_stays_at_the_end_of_a_bar()
    {
        var root =
            Open("""<object id="bar" size="200 20"><Image kind="Filled"/><object name="Icon" size="10 10" position="30 4"><ImageHorizontalMovementWithProgressBar progressBar="@bar"/></object></object>""");
        root.GetComponentInChildren<Image>()!.FillAmount = 0.75f;
        host.Step();
        // The bar is 200 wide around its centre, so a fill of 0.75 ends at -100 + 150 = 50. Only x
        // is moved: the icon keeps its y of 4.
        Assert.Equal(new(50, 4, 0), root.Transform.GetChild(0).GetChild(0).LocalPosition);
    }

    [Fact]
    public void Events_switch_the_parameters_of_an_animator()
    {
        var root =
            Open("""<Animator id="animator"/><TriggerAnimation toggleAnimator="@animator"/><AnimatorBooleanParameterTrigger m_Animator="@animator" m_ParameterName="IsWarm"/>""");
        var animator = root.GetComponent<Animator>()!;
        // The controller must declare both parameters the components switch; IsExpanded is not
        // named in the markup above.
        animator.Controller = AnimationLibrary.Read("Box",
            """<animator><bool name="IsExpanded"/><bool name="IsWarm"/><layer name="Base"><state name="Closed"/></layer></animator>""");
        var (box, warmth) = (root.GetComponent<TriggerAnimation>()!, root.GetComponent<AnimatorBooleanParameterTrigger>()!);
        var told = new List<bool>();
        box.onToggle.AddListener(told.Add);
        box.ToggleOn();
        // The second call changes nothing and must not raise onToggle again, which is why the list
        // ends with just two entries.
        box.ToggleOn();
        // With null the component uses its own m_ParameterName, IsWarm; further down the name is
        // passed explicitly.
        warmth.EnableBoolByName(null);
        Assert.True(animator.GetBool("IsExpanded") && animator.GetBool("IsWarm"));
        box.Toggle();
        warmth.DisableBoolByName("IsWarm");
        Assert.False(animator.GetBool("IsExpanded") || animator.GetBool("IsWarm"));
        Assert.Equal([true, false], told);
    }

    [Theory]
    [InlineData("", false, 0)]
    [InlineData("""<Canvas overrideSorting="true" order="7"/>""", true, 7)]
    public void A_highlighted_element_lies_above_all_and_returns_to_its_place(string canvas, bool overrides, int order)
    {
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"<object><Canvas/><object>{canvas}</object></object>"), null);
        var highlight = root.Transform.GetChild(0).SceneObject.AddComponent<HighlightedUIElement>();
        // Kept in a variable because it is read again after the highlight has been destroyed.
        var own = highlight.Canvas;
        // While highlighted, the element sorts at 1000 whatever it had before. Afterwards the old
        // values return: true and 7 for the element with its own canvas, false and 0 for the one
        // without.
        Assert.Equal((true, 1000), (own.OverrideSorting, own.SortingOrder));
        highlight.DestroyNow();
        Assert.Equal((overrides, order), (own.OverrideSorting, own.SortingOrder));
    }
}
