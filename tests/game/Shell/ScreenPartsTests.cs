/*
 * Tests parts that adapt a screen: padding for the shape of the display, a header that follows
 * scrolling, a swap between two sets of elements, the release of a closed screen and the view of
 * frame costs. Each test builds its own host or shell and disposes it at the end. Where a part
 * needs the shell around it, Make puts an inline template under the page on top. Frames are then
 * run by hand before results are read, since parts do their work as game time passes.
 */
using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Shell;

/// <summary>Small parts that fit screens to what is around them.</summary>
public sealed class ScreenPartsTests
{
    /// <summary>
    /// Needs an open popup with a root canvas group, which a new ShellScene has once it is at home.
    /// The instantiator comes from the shell, so the parts are created with its services at hand.
    /// </summary>
    private static SceneObject Make(ShellScene shell, string template) => shell.Popups.InjectableInstantiator
        .Builder(shell.Host.Part<TemplateLibrary>().Parse(template)).SetParent(shell.Popups.GetCurrentPopup()!.RootCanvasGroup!.Transform).Instantiate()!;

    /// <summary>What is left of the canvas and of a camera's picture: at both sides of a wide screen, below the top of a tall one.</summary>
    [Theory]
    [InlineData(1536, 2048, 0.125f, 0, 0.125f, 0.75f, 1)]
    [InlineData(1080, 1920, 0, 0, 0, 1, 1)]
    [InlineData(1080, 2340, 0, 0, 0, 1, 1)]
    [InlineData(1080, 2400, 0, 0.025f, 0, 1, 0.975f)]
    public void A_canvas_and_its_cameras_stay_within_the_shapes_of_a_phone(int width, int height, float side, float top, float x, float wide, float high)
    {
        // The first row is wider than 9:16: a side of 0.125 on both edges leaves 0.75 of 1536,
        // which is 1152, and 1152 by 2048 is 9:16. The last row is too tall: 0.025 off the top
        // leaves 2340 of 2400. The two rows between them stand at these limits and get no padding.
        using var host = new Host();
        using var display = new RenderTexture(width, height);
        var eye = new SceneObject("Eye").AddComponent<Camera>();
        eye.TargetTexture = display;
        var template = host.Part<TemplateLibrary>().Parse("""
            <object name="Root"><Canvas mode="Camera"/> <CanvasScaler/> <CanvasPadder rootCanvasTransform="@content" cameras="@world"/>
              <object id="content" name="Content" fill="parent"/>
              <object id="world" name="World"><Camera/></object>
            </object>
            """);
        var root = ObjectCopier.Copy(template, parent: null);
        // The camera is not part of the template, so it can only be set on the copy. Its target
        // texture gives the canvas the size under test.
        root.GetComponent<Canvas>()!.WorldCamera = eye;
        host.Run(0.1);

        var content = (RectTransform)root.Transform.GetChild(0);
        var whole = root.Rect.Size;
        // Offsets are in canvas units, so each fraction is multiplied by the size of the canvas.
        // Those of the right and top edges are negative because they point inwards.
        Assert.Equal(side * whole.X, content.OffsetMin.X, 0.1f);
        Assert.Equal(-side * whole.X, content.OffsetMax.X, 0.1f);
        Assert.Equal(-top * whole.Y, content.OffsetMax.Y, 0.1f);
        var viewport = root.GetComponentInChildren<Camera>()!.Viewport;
        Assert.Equal((x, 0f, wide, high), (MathF.Round(viewport.X, 4), viewport.Y, MathF.Round(viewport.Width, 4), MathF.Round(viewport.Height, 4)));

        // Without the texture no padding is expected. ForceResize applies this at once, so no
        // frame is run before the check.
        eye.TargetTexture = null;
        root.GetComponent<CanvasPadder>()!.ForceResize();
        Assert.Equal((Vector2.Zero, new Rect(0, 0, 1, 1)), (content.OffsetMax, root.GetComponentInChildren<Camera>()!.Viewport));

        // Where nothing is padded, a camera keeps the part of the view that its screen gave it.
        root.GetComponentInChildren<Camera>()!.Viewport = new(0, 0.5f, 1, 0.5f);
        root.GetComponent<CanvasPadder>()!.ForceResize();
        Assert.Equal(new Rect(0, 0.5f, 1, 0.5f), root.GetComponentInChildren<Camera>()!.Viewport);
    }

    [Fact]
    public void A_closed_screen_leaves_memory_though_something_on_it_was_selected()
    {
        using var host = new Host();
        var screen = Open(host);
        // Lets the destruction finish before memory is collected.
        host.Run(0.1);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // The first collection may leave objects waiting for their finalizers; this one takes them
        // once those have run.
        GC.Collect();
        Assert.False(screen.IsAlive);
        Assert.Null(host.Part<EventSystem>().Selected);

        // Must not be inlined: a local of the calling method could keep the screen alive until the
        // test ends. Only the weak reference leaves this method.
        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static WeakReference Open(Host host)
        {
            var screen = new SceneObject("Screen");
            host.Part<EventSystem>().Selected = new SceneObject("Button", screen.Transform);
            host.Run(0.1);
            screen.Destroy();
            return new(screen);
        }
    }

    [Fact]
    public void A_header_shrinks_with_what_is_scrolled_below_it()
    {
        using var shell = new ShellScene();
        var page = Make(shell, """
            <object name="Page" fill="parent"><DynamicHeader m_DynamicHeader="@header" contentRectTransform="@text"/>
              <object id="header" name="Header" anchor="top" fill="width" height="600"/>
              <object id="text" name="Text" anchor="top" size="900 3000"/>
            </object>
            """);
        var header = (RectTransform)page.Transform.GetChild(0);
        var text = (RectTransform)page.Transform.GetChild(1);
        // Moves the text, runs one frame and returns the header's new height. The top edge must
        // stay in place, so the height may change only at the bottom.
        float HeightWhenScrolledBy(float distance)
        {
            text.AnchoredPosition = new(0, distance);
            shell.Host.Step();
            Assert.Equal(0, header.OffsetMax.Y);
            return header.Size.Y;
        }
        // A scroll of 100 takes 100 off the height of 600, while 5000 stops at 360 and -5000 at
        // 835. The last 0 gives 600 again, so the height follows the present position and keeps
        // nothing of earlier ones.
        Assert.Equal([600, 500, 360, 835, 600], new[] { 0, 100, 5000, -5000, 0 }.Select(x => HeightWhenScrolledBy(x)));
    }

    [Fact]
    public void A_screen_changes_between_two_sets_around_its_picture()
    {
        using var shell = new ShellScene();
        var page = Make(shell, """
            <object name="Page" fill="parent"><SwapHUD defaultHudElements="@fading,@plain" alternativeHudElements="@other"/>
              <object id="fading" name="Fading"><CanvasGroup/></object>
              <object id="plain" name="Plain"/>
              <object id="other" name="Other"><CanvasGroup alpha="0"/></object>
            </object>
            """);
        var (fading, plain, other) = (page.Transform.GetChild(0).SceneObject, page.Transform.GetChild(1).SceneObject, page.Transform.GetChild(2).SceneObject);
        // The bar belongs to the shell and not to the page, yet it is expected to go and come back
        // with the default set.
        var bar = shell.Popups.GetVisualNavigationBar()!.SceneObject;
        (float, bool, float, bool) Shown() =>
            (fading.GetComponent<CanvasGroup>()!.Alpha, plain.ActiveSelf, other.GetComponent<CanvasGroup>()!.Alpha, bar.ActiveSelf);

        page.GetComponent<SwapHUD>()!.OnSwapHUD(false);
        // Checked before any frame runs: the outgoing set must stop taking input at once, not when
        // its fade is over.
        Assert.False(fading.GetComponent<CanvasGroup>()!.BlocksRaycasts);
        shell.Scene.Run(0.5);
        Assert.Equal((0, false, 1, false), Shown());

        // Of two quick calls, the later one counts.
        page.GetComponent<SwapHUD>()!.OnSwapHUD(true);
        shell.Scene.Run(0.05);
        page.GetComponent<SwapHUD>()!.OnSwapHUD(false);
        shell.Scene.Run(0.05);
        page.GetComponent<SwapHUD>()!.OnSwapHUD(true);
        shell.Scene.Run(0.5);
        Assert.Equal((1, true, 0, true), Shown());
    }

    [Fact]
    public void Developers_see_what_a_frame_costs_and_players_can_still_press_what_lies_below()
    {
        using var shell = new ShellScene();
        shell.Await(shell.Popups.CreatePerformanceTrackingViewAsync());
        // The second call must not open a second view, which the count of scenes below checks.
        shell.Await(shell.Popups.CreatePerformanceTrackingViewAsync());
        shell.Scene.Run(1.1);
        // The rate is exact because it is measured in game time, which moves on by a sixtieth of a
        // second per frame. The work differs from run to run, so only its format is checked.
        Assert.Equal("60.00", shell.Scene.Text("DebugStats/Group/Panel/Rate"));
        Assert.Matches(@"^\d+\.\d\d ms$", shell.Scene.Text("Work"));
        Assert.Single(shell.Host.Scenes.All, x => x.Name == "PerformanceTrackingView by PopupFactory");
        shell.Scene.Click("Bag");
        shell.Scene.Run(0.5);
        Assert.Equal("Home Bag", shell.Stack);
        Assert.Empty(shell.Complaints);
    }
}
