using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Shell;

public sealed class NavigationTests
{
    private static string HistoryOf(ShellScene shell) => string.Join(" ", shell.Navigation.History.Select(x => x.Route.Name));

    /// <summary>Each row begins at the home screen: the screens opened before, the path, and the stack afterwards.</summary>
    [Theory]
    [InlineData("", "Bag", "Home Bag")]
    [InlineData("", "Home/Bag/Missions", "Home Bag Missions")]
    [InlineData("", "Book", "Home Shelf Book")]
    [InlineData("Bag Missions", "Book", "Home Shelf Book")]
    [InlineData("Bag", "Atlas", "Home Bag Atlas")]
    [InlineData("Shelf Bag", "Book", "Home Shelf Book")]
    [InlineData("Bag Missions Letters", "Missions", "Home Bag Missions")]
    [InlineData("Bag Missions", "Campus", "Campus")]
    [InlineData("Bag Missions Campus", "Book", "Campus Shelf Book")]
    [InlineData("Bag", "Nowhere", "Home Bag")]
    [InlineData("Bag", "Home/Nowhere/Missions", "Home Bag")]
    public void A_path_opens_what_is_missing_and_closes_what_is_in_the_way(string opened, string path, string stack)
    {
        using var shell = new ShellScene();
        foreach (var route in opened.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            shell.Await(shell.Navigation.NavigateAsync(route));
        shell.Await(shell.Navigation.NavigateAsync(path));
        shell.Scene.Run(1);
        Assert.Equal(stack, shell.Stack);
        Assert.Equal(stack, HistoryOf(shell));
    }

    [Fact]
    public void From_a_place_that_took_the_whole_screen_one_comes_back_to_where_one_was_sent_from()
    {
        using var shell = new ShellScene();
        shell.Await(shell.Navigation.NavigateAsync("Missions"));
        shell.Await(shell.Navigation.NavigateAndReturnAsync("Campus", "Home/Missions"));
        Assert.Equal("Campus", shell.Stack);
        shell.Await(shell.Navigation.GoBackAsync());
        shell.Scene.Run(1);
        Assert.Equal("Home Missions", shell.Stack);

        // This happens only once.
        shell.Await(shell.Navigation.NavigateAsync("Campus"));
        shell.Await(shell.Navigation.GoBackAsync());
        shell.Scene.Run(1);
        Assert.Equal("Home", shell.Stack);
    }

    [Fact]
    public void What_stands_behind_the_question_mark_goes_to_the_screen_also_when_it_is_open_already()
    {
        using var shell = new ShellScene();
        var bag = Assert.IsType<ShellPageBag>(shell.Await(shell.Navigation.NavigateAsync("Bag?one&&two", ["x"])));
        Assert.Equal(["x", "one", "two"], bag.Given!);
        Assert.Same(bag, shell.Await(shell.Navigation.NavigateAsync("Bag", ["again"])));
        shell.Await(shell.Navigation.NavigateAsync("Missions"));

        // The screen is further down in the history: the player goes back to it, and it gets the new objects.
        Assert.Same(bag, shell.Await(shell.Navigation.NavigateAsync("Bag?late")));
        Assert.Equal((2, "Home Bag"), (bag.Reloaded, shell.Stack));
        Assert.Equal(["late"], bag.Given!);
    }

    [Fact]
    public void Whoever_guards_a_route_is_asked_before_anything_closes()
    {
        using var shell = new ShellScene();
        var messenger = shell.Host.Part<GameMessenger>().Messenger;
        messenger.Register<CanIGoHere_NavigateRequestMessage>(this, (_, x) =>
        {
            if (x.DesiredNavigateTo == "Campus")
                x.Reply(false);
        });
        messenger.Register<PleaseProvideDefaultUserObjects_NavigateRequestMessage>(this, (_, x) =>
        {
            if (x.DesiredNavigateTo == "Shelf")
                x.Reply(["third from the left"]);
        });
        shell.Await(shell.Navigation.NavigateAsync("Bag"));
        Assert.Null(shell.Await(shell.Navigation.NavigateAsync("Campus")));
        Assert.Equal("Home Bag", shell.Stack);

        shell.Await(shell.Navigation.NavigateAsync("Book"));
        Assert.Equal(["third from the left"], shell.Popups.FindTopPopup<ShellPageShelf>()!.Given!);
    }

    [Fact]
    public void Escape_leads_back_and_the_bar_offers_only_what_there_is()
    {
        using var shell = new ShellScene();
        var bar = (NavBarCanvasView)shell.Popups.GetVisualNavigationBar()!;
        string Shown() => string.Join(" ", bar.Items.Where(x => x.Shown).Select(x => x.Name));
        Assert.Equal("Home Story Characters Campus Shop Chat", Shown());

        shell.Scene.Click("Campus");
        shell.Scene.Run(1);
        Assert.Equal(("Campus", "Home Story Characters Campus Shop Chat"), (shell.Stack, Shown()));
        shell.Scene.Click("Campus");
        shell.Scene.Run(0.5);
        Assert.Equal(1, shell.Top<ShellPageCampus>().Entered);

        shell.Scene.Click("Bag");
        shell.Scene.Run(1);
        Assert.Equal("Back Chat", Shown());
        shell.Scene.Back();
        // A second press while the popup still fades is ignored and not kept for later.
        shell.Host.Part<InputQueue>().Add(new BackInput());
        shell.Scene.Run(1);
        Assert.Equal(("Campus", "Home Story Characters Campus Shop Chat"), (shell.Stack, Shown()));
        shell.Scene.Back();
        shell.Scene.Run(1);
        Assert.Equal("Home", shell.Stack);
        shell.Scene.Back();
        shell.Scene.Run(1);
        Assert.Equal("Home", shell.Stack);
        Assert.Empty(shell.Complaints);
    }

    [Fact]
    public void A_popup_may_take_the_way_back_or_bar_it()
    {
        using var shell = new ShellScene();
        shell.Popups.Settings.TemplateAssetReferences.Add(new()
        {
            Name = "Vault", Address = "Vault",
            AssetReference = new("Vault"), ViewTypeName = nameof(ShellPageVault)
        });
        var library = shell.Host.Part<TemplateLibrary>();
        library.Add("Vault",
            library.Parse(
                """<use id="view" template="Gallery/Shell/Popup" name="Vault" fill="parent"><ShellPageVault rootCanvasGroup="@view/Content" viewTransform="@view/Panel"/></use>"""));
        var vault = (ShellPageVault)shell.Await(shell.Popups.ShowPopupOnTopByAddressAsync("Vault"))!;
        shell.Scene.Back();
        Assert.Equal(1, vault.WaysBack);
        vault.IsLocked = true;
        shell.Scene.Back();
        shell.Scene.Run(0.5);
        Assert.Equal((1, "Home Vault"), (vault.WaysBack, shell.Stack));
    }

    [Fact]
    public void Escape_closes_what_is_pinned_and_leaves_the_screen_below()
    {
        using var shell = new ShellScene();
        shell.Await(shell.Navigation.NavigateAsync("Bag"));
        Assert.NotNull(shell.Await(shell.Popups.ShowPinnedPopupAsync<ShellPageMissions>()));
        shell.Scene.Run(0.5);
        shell.Scene.Back();
        shell.Scene.Run(0.5);
        Assert.Equal(("Home Bag", 0), (shell.Stack, shell.Popups.AllPinnedPopups.Count));
    }

    [Fact]
    public void The_bar_leads_to_the_campus_as_soon_as_it_is_open()
    {
        using var shell = new ShellScene();
        var messenger = shell.Host.Part<GameMessenger>().Messenger;
        messenger.Send(new CampusServiceMessage(false));
        shell.Scene.Click("Campus");
        shell.Scene.Run(1);
        Assert.Equal("Home", shell.Stack);

        messenger.Send(new CampusServiceMessage(true));
        shell.Scene.Click("Campus");
        shell.Scene.Run(1);
        Assert.Equal("Campus", shell.Stack);

        var bar = (NavBarCanvasView)shell.Popups.GetVisualNavigationBar()!;
        bar.DoCampusView();
        bar.DoCharacterView();
        shell.Scene.Run(1);
        Assert.Equal("Characters", shell.Stack);
        Assert.Equal(1, shell.Top<ShellPageCharacters>().Entered);
    }

    [Fact]
    public void A_bar_that_is_hidden_and_shown_again_at_once_stays()
    {
        using var shell = new ShellScene();
        var bar = (NavBarCanvasView)shell.Popups.GetVisualNavigationBar()!;
        shell.Popups.SetNavBarActive(false);
        shell.Scene.Run(0.1);
        shell.Popups.SetNavBarActive(true);
        for (var i = 0; i < 30; i++)
        {
            shell.Host.Step();
            Assert.True(bar.SceneObject.ActiveSelf);
        }
        Assert.Equal(1, bar.RootCanvasGroup!.Alpha);
    }

    [Fact]
    public void Routes_of_all_features_are_one_table_and_two_of_one_name_are_refused()
    {
        var folder = Directory.CreateTempSubdirectory();
        try
        {
            File.WriteAllText(Path.Combine(folder.FullName, "A.json"),
                """{ "home": "Tower", "routes": [ { "name": "Tower", "template": "T", "view": "ShellPageHome" } ] }""");
            File.WriteAllText(Path.Combine(folder.FullName, "B.json"),
                """{ "routes": [ { "name": "Attic", "template": "A", "view": "ShellPageBag", "history": "PinnedToTop", "parents": ["Tower"] } ] }""");
            var table = PopupViewsConfigurationAsset.Load(folder.FullName);
            Assert.Equal(("Tower", typeof(ShellPageModel)), (table.Home!.Name, table.GetRoute("Attic")!.ViewModelType));
            Assert.Null(table.GetRoute("attic"));

            File.WriteAllText(Path.Combine(folder.FullName, "C.json"), """{ "routes": [ { "name": "Attic", "template": "C", "view": "ShellPageBag" } ] }""");
            Assert.Contains("B.json", Assert.Throws<FormatException>(() => PopupViewsConfigurationAsset.Load(folder.FullName)).Message);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    [Fact]
    public void Each_scope_that_asks_for_a_templates_view_gets_its_own()
    {
        using var shell = new ShellScene();
        var template = shell.Host.Part<TemplateLibrary>().Get("Shell/Help").GetComponent<GenericHelpPopUpView>()!;
        using var first = shell.Game.Services.BeginLifetimeScope(new PopupViewRegistrationBuilder<GenericHelpPopUpView>(template).Build);
        using var second = first.BeginLifetimeScope();
        var view = first.Resolve<GenericHelpPopUpView>();
        Assert.Same(view, first.Resolve<GenericHelpPopUpView>());
        Assert.NotSame(view, second.Resolve<GenericHelpPopUpView>());
        Assert.NotSame(view.ViewModel, second.Resolve<GenericHelpPopUpView>().ViewModel);
        Assert.Equal("Help", view.Name);
    }

    [Fact]
    public void Every_route_of_the_game_leads_to_a_template_and_a_view()
    {
        using var host = new Host();
        ContentFolder.Use(host, ContentFolder.Find());
        var table = PopupViewsConfigurationAsset.Load(Path.Combine(ContentFolder.Find(), "routes"));
        Assert.All(table.TemplateAssetReferences, x =>
        {
            Assert.NotNull(host.Part<TemplateLibrary>().Get(x.Address).GetComponent(x.ViewType!));
            Assert.NotNull(x.ViewModelType);
        });
        Assert.DoesNotContain(table.TemplateAssetReferences.SelectMany(x => x.History.RequiredParents), x => table.GetRoute(x) is null);
    }
}

public sealed class ShellPageVault : ShellPagePopup, IVisualCanvasBackButtonOverride
{
    public bool IsLocked { get; set; }
    public int WaysBack { get; private set; }

    public override bool PreventGlobalBackInput() => IsLocked;

    public void GoBack() => WaysBack++;
}
