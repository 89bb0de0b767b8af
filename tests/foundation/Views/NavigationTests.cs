/*
 * Checks the navigation helpers: a view that hides buttons of the bar and restores them,
 * components that send messages when a button is pressed, the splitting of route paths, the
 * settings of routes, and the search for the visual component around another. Small nested
 * components stand in for the bar, its items and the parts of a view. Most of the objects under
 * test come from templates that are parsed and copied into the scene, so the properties named
 * there are checked too.
 */
using System.Reflection;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Views;

public sealed class NavigationTests : IDisposable
{
    private readonly Host host = new();

    public void Dispose() => host.Dispose();

    private sealed class BarItem : Component, IVisualNavigationBarItem
    {
        public bool Shown { get; set; } = true;
        public void Show(bool enable, bool instant) => Shown = enable;
    }

    private sealed class Bar : Component, IVisualNavigationBar
    {
        public RectTransform? OverrideContent => null;
        public int SortingOrder => 40;
        public float NavHeight => 200;
        /// <summary>
        /// Looks a button up by the name of a child and gives null for an unknown one, such as
        /// Nowhere below.
        /// </summary>
        public SceneObject? FindNavigationButton(string navigateTo) => Transform.Find(navigateTo)?.SceneObject;
        public void SetInteractable(bool interactable) { }
    }

    /// <summary>Provides the navigation bar and nothing else.</summary>
    public class BarOwner : DispatchProxy
    {
        public IVisualNavigationBar Bar = null!;
        /// <summary>
        /// Calls to the generated IPopupFactory end up here; all but the one for the bar throw,
        /// which shows at once if a view begins to need more.
        /// </summary>
        protected override object? Invoke(MethodInfo? method, object?[]? args) =>
            method!.Name == nameof(IPopupFactory.GetVisualNavigationBar) ? Bar : throw new NotSupportedException(method.Name);
    }

    [Fact]
    public void A_view_hides_buttons_of_the_bar_and_puts_them_back_as_they_were()
    {
        var bar = new SceneObject("Bar").AddComponent<Bar>();
        var items = new[] { "Home", "Shop", "Campus" }.Select(x => new SceneObject(x, bar.Transform).AddComponent<BarItem>()).ToArray();
        // Shop is hidden beforehand, so putting things back must leave it hidden.
        items[1].Shown = false;
        var factory = DispatchProxy.Create<IPopupFactory, BarOwner>();
        ((BarOwner)(object)factory).Bar = bar;

        var view = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object>
              <NavigationBarOverrideContent HideExistingNavigations="Home, Nowhere, Shop" OverrideContainer="@above"/>
              <object id="above" name="Above" size="1080 100"><Canvas/></object>
            </object>
            """), null);
        var content = view.GetComponent<NavigationBarOverrideContent>()!;
        content.PopupFactory = factory;
        var above = view.GetComponentInChildren<Nightlore.Engine.Canvas>()!;

        content.OnEnter_HideNavigation();
        // Home and Shop are listed and hidden, Campus is not listed and stays, and the unknown
        // Nowhere is passed over.
        Assert.Equal([false, false, true], items.Select(x => x.Shown));
        // The sorting order is one above the bar's 40, so the container is drawn over it.
        Assert.Equal((true, 41, 236f), (above.OverrideSorting, above.SortingOrder, above.SceneObject.Rect.Height));
        content.OnExit_RevertHiddenNavigation();
        // Home returns, while Shop keeps the state it had before the view came.
        Assert.Equal([true, false, true], items.Select(x => x.Shown));
        Assert.False(above.OverrideSorting);
    }

    private sealed class Sender : ObservableComponent
    {
        /// <summary>
        /// Found by its name through m_BindUserObjects, on the parent that the buttons are placed
        /// under.
        /// </summary>
        public object[] Wanted { get; } = ["lamp", 3];
    }

    [Fact]
    public void Buttons_lead_to_routes_and_popups_without_code()
    {
        var told = new List<string>();
        var messenger = host.Part<GameMessenger>().Messenger;
        messenger.Register<NavigateMessage>(this, (_, x) => told.Add($"{x.Name} with {string.Join(" and ", x.UserObjects!)}"));
        messenger.Register<IChangeToPopupMessage>(this, (_, x) => told.Add($"{x.PopupKey}, data first: {x.InitBeforeTransition}"));
        messenger.Register<GoHomeMessage>(this, (_, _) => told.Add("home"));

        var screen = new SceneObject("Screen").AddComponent<Sender>();
        // Each "on" line ties the same click to another sender, and the messages are expected in
        // the order of these lines.
        var buttons = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object id="it">
              <SendNavigateMesssageWithUserObjects m_NavigateTo="/Shop" m_BindUserObjects="Wanted"/>
              <SendChangeToPopupMessage m_Popup="Popups/Gift" m_InitBeforeTransition="true"/>
              <SendGoHomeMessage/> <Button/>
              <on Button.Click="@it.SendNavigateMesssageWithUserObjects.Send"/>
              <on Button.Click="@it.SendChangeToPopupMessage.Send"/>
              <on Button.Click="@it.SendGoHomeMessage.Send"/>
            </object>
            """), screen.Transform);
        // Submitting the button raises its click, so the whole way from button to messenger is
        // covered.
        buttons.GetComponent<Button>()!.OnSubmit();
        Assert.Equal(["/Shop with lamp and 3", "Popups/Gift, data first: True", "home"], told);
    }

    /// <summary>
    /// A leading slash becomes a part of its own, while doubled and trailing slashes add none:
    /// "/Shop//Lamps/" gives "/", "Shop" and "Lamps".
    /// </summary>
    [Theory]
    [InlineData("/Shop//Lamps/", "/ Shop Lamps")]
    [InlineData("Shop/Lamps", "Shop Lamps")]
    [InlineData("/", "/")]
    [InlineData("", "")]
    public void A_path_falls_into_the_names_of_its_routes(string path, string expected)
    {
        var parts = new List<string>();
        PopupNavigationRouteUtility.SplitIntoPathParts(path, parts);
        Assert.Equal(expected, string.Join(' ', parts));
    }

    [Fact]
    public void The_start_is_a_route_with_nothing_below_it()
    {
        // Only the address is set; the name, the history option and the empty list of parents have
        // to come from StartRoute itself.
        var start = new StartRoute { PopupAddress = "Popups/Home" };
        Assert.Equal(("/", HistoryStackOption.Replace, 0),
            (start.Name, start.HistorySettings.HistoryStackOption, start.HistorySettings.RequiredParents.Length));
        Assert.Equal("Shop, Popups/Shop", new NavigationRouteSetting { Name = "Shop", PopupAddress = "Popups/Shop" }.ToString());
    }

    /// <summary>
    /// Hands each question to VisualComponentUtility and turns a failed search into null.
    /// </summary>
    private sealed class Frame : Component, IVisualComponent
    {
        public IVisualComponent? Root => VisualComponentUtility.TryFindRoot(this, out var root) ? root : null;
        public IVisualComponent? Parent => VisualComponentUtility.TryFindParent(this, out var parent) ? parent : null;
        public bool IsRoot => VisualComponentUtility.IsRoot(this);
        public RectTransform rectTransform => SceneObject.Rect;
    }

    [Fact]
    public void Parts_of_a_view_find_the_part_around_them()
    {
        var screen = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("<object><object/></object>"), null);
        // The outer part sits on the screen and the inner one two levels below, with a plain
        // object between them that the search has to pass over.
        var (outer, inner) = (screen.AddComponent<Frame>(), new SceneObject("Inner", screen.Transform.GetChild(0)).AddComponent<Frame>());
        // A part with nothing around it has no parent and is its own root.
        Assert.Equal((outer, outer, outer, null), (inner.Parent, inner.Root, outer.Root, outer.Parent));
        Assert.Equal((true, false), (outer.IsRoot, inner.IsRoot));
        inner.DestroyNow();
        // Once destroyed, a part neither finds a root nor counts as one.
        Assert.False(VisualComponentUtility.TryFindRoot(inner, out _) || VisualComponentUtility.IsRoot(inner));
    }
}
