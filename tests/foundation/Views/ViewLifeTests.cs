/*
 * Opens, covers, returns and closes views by calling their life cycle methods directly, and checks
 * what view and model see on the way. The constructor builds one container around a host, and Make
 * takes a new child scope from it for the view it creates, so two views do not share a
 * ScreenModel. Views and models write a line into the shared list from their callbacks, and
 * TakeTold reads and empties it, so the order of those lines is what the long test compares. Tests
 * step or run the host before they look at results that need a frame or more.
 */
using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Views;

/// <summary>Drives views as the popup stack does: one container scope for each, and the operations in their order.</summary>
public sealed class ViewLifeTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test, so host, container and lists are not carried
    /// from one test to the next.
    /// </summary>
    private readonly Host host = new();
    private readonly IContainer container;
    /// <summary>
    /// Registered as one instance, the list reaches models through their constructor and views
    /// through Inject, which keeps their lines in one common order.
    /// </summary>
    private readonly List<string> told = [];
    /// <summary>
    /// Collects what the logger puts out. The long test expects it to be empty at the end, so a
    /// logged complaint fails it even when nothing is thrown.
    /// </summary>
    private readonly List<string> complaints = [];

    public ViewLifeTests()
    {
        var builder = new ContainerBuilder();
        builder.RegisterInstance(told);
        // Bound to the scope, like ScreenModel below, so that a view is filled from the scope its
        // instantiator was resolved in. As single instances they would give two open views the
        // same model.
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        builder.RegisterInstance<ILocalization>(new Untranslated());
        builder.RegisterInstance<ILogger>(new BConsole(host, new() { Output = x => complaints.Add(x.Text) }));
        // The host's own messenger, so that what a test sends through the host reaches the
        // recipients registered here.
        builder.RegisterInstance(host.Part<GameMessenger>().Messenger);
        builder.RegisterType<AssetCatalogService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ScreenModel>().InstancePerLifetimeScope();
        container = builder.Build();
    }

    public void Dispose()
    {
        // The container goes first because its services are built upon the host.
        container.Dispose();
        host.Dispose();
    }

    internal sealed class ScreenModel(List<string> told) : VisualViewModelBase, IRecipient<GoHomeMessage>
    {
        public string Title => "Lamps";
        public override void OnViewModelConstructorFinished()
        {
            // Registers the model for the messages named by its IRecipient interfaces, here
            // GoHomeMessage.
            viewMessenger.RegisterAll(this);
            told.Add("model ready");
        }
        /// <summary>
        /// The flags are read inside the callbacks, so the lines also fix when they change:
        /// IsViewActive is already True on entering and already False on exiting, and a covered
        /// view stays active.
        /// </summary>
        public override void OnEntered() => told.Add($"model entered {IsViewActive}");
        public override void OnBackgrounded() => told.Add($"model covered {IsViewActive} {IsViewBackgrounded}");
        public override void OnReturned() => told.Add($"model returned {IsViewActive} {IsViewBackgrounded}");
        public override void OnExited() => told.Add($"model exited {IsViewActive}");
        public override void OnViewModelDestroyed()
        {
            base.OnViewModelDestroyed();
            told.Add("model destroyed");
        }
        public void Receive(GoHomeMessage message) => told.Add("model hears");
    }

    /// <summary>
    /// Registers for no message in its own code, yet the long test expects it to hear
    /// GoHomeMessage, while ScreenModel calls RegisterAll itself.
    /// </summary>
    internal sealed class LampView : UICanvasView<ScreenModel>, IRecipient<GoHomeMessage>
    {
        [Inject] public List<string> Told { get; set; } = null!;
        public bool IsAngry { get; set; }
        /// <summary>
        /// Keeps FetchViewDataAsync pending until a test sets the result, so that the state in
        /// between can be checked.
        /// </summary>
        public TaskCompletionSource Data = new();

        public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
        public void Receive(GoHomeMessage message) => Told.Add($"{Name} hears");
        protected override void OnCreated() => Told.Add($"{Name} created, model {(ViewModel is null ? "missing" : "there")}");
        protected override void OnViewInitialize(object?[]? userObjects) => Told.Add($"{Name} initialized with {userObjects?[0]}");
        protected override Task OnFetchViewDataAsync() => Data.Task;
        protected override void OnViewEnter(object?[]? userObjects) => Told.Add($"{Name} entered");
        protected override void OnBackgroundView() => Told.Add($"{Name} covered");
        protected override void OnViewReturn() => Told.Add($"{Name} returned");
        /// <summary>
        /// A reload passes its arguments only to this callback; ViewModel.UserObjects keeps those
        /// of the opening. ReloadView("tea") after opening with "lamp" gives "reloaded with tea,
        /// opened with lamp".
        /// </summary>
        protected override void OnViewReload(object?[]? userObjects) =>
            Told.Add($"{Name} reloaded with {userObjects?[0]}, opened with {ViewModel.UserObjects?[0]}");
        protected override void OnViewExit()
        {
            Told.Add($"{Name} exited");
            if (IsAngry)
                throw new InvalidOperationException("won't go");
        }
    }

    private sealed class Popup : UICanvasComponentView<ScreenModel>
    {
        /// <summary>
        /// A field here and a property in LampView, so both ways of injection are exercised.
        /// </summary>
        [Inject] public List<string> Told = null!;
        public override ViewTransitionType TransitionType => ViewTransitionType.None;
        protected override void OnComponentInitialize() => Told.Add($"{Name} above {ParentView?.SceneObject.Name}");
        protected override void OnViewEnter(object?[]? userObjects) => Told.Add($"{Name} entered");
        protected override void OnViewExit() => Told.Add($"{Name} exited");
    }

    /// <summary>
    /// Builds a detached template, copies it through the instantiator of a fresh scope and
    /// initializes the copy, but does not enter it. The scope is returned because the view depends
    /// on it: whoever closes the view disposes it afterwards.
    /// </summary>
    private (T View, ILifetimeScope Scope) Make<T>(string name, IVisualCanvasView? parent = null) where T : Component, IVisualCanvasBase, new()
    {
        var template = SceneObject.Detached(name);
        template.AddComponent<Canvas>();
        template.AddComponent<T>();
        var scope = container.BeginLifetimeScope();
        // The copy takes the template's name, which the views put into their lines.
        var view = scope.Resolve<InjectableInstantiator>().Builder(template.GetComponent<T>()!).UseTemplateName().Instantiate()!;
        (view as IVisualComponentCanvasView)?.InitializeComponentView(parent);
        // A popup has its parent by now; for a LampView the cast above yields null and the parent
        // is ignored. "lamp" arrives as userObjects[0].
        view.InitializeView("lamp", 3);
        return (view, scope);
    }

    /// <summary>
    /// Emptying the list makes the next assertion cover only what happened since this call.
    /// </summary>
    private string TakeTold()
    {
        var all = string.Join("; ", told);
        told.Clear();
        return all;
    }

    [Fact]
    public void Two_screens_and_a_popup_open_cover_return_and_close_in_order()
    {
        var (home, homeScope) = Make<LampView>("Home");
        // The model is ready before OnCreated runs, so a view can use ViewModel there.
        Assert.Equal("model ready; Home created, model there; Home initialized with lamp", TakeTold());

        var (isFetched, further) = (false, new TaskCompletionSource());
        // Home is already initialized, and the callback must still run: otherwise the fetch would
        // not wait for the second task and the check after the first step would fail.
        home.WhenInitialized(() => home.OnAfterFetchViewDataAsync = () => further.Task);
        home.OnViewFetchedDataEvent += () => isFetched = true;
        var fetch = home.FetchViewDataAsync();
        Assert.False(isFetched);
        home.Data.SetResult();
        // Fetching has two stages, the view's own data and then the hook set from outside. With
        // only the first one done, the event must not have been raised.
        host.Step();
        Assert.False(isFetched);
        further.SetResult();
        host.Step();
        Assert.True(fetch.IsCompletedSuccessfully && isFetched);
        home.EnterView("lamp");
        Assert.Equal("model entered True; Home entered", TakeTold());

        home.BackgroundView();
        // The screen is covered before the popup is made, and the popup gets its own model, hence
        // a second "model ready".
        var (popup, popupScope) = Make<Popup>("Question", home);
        popup.EnterView();
        Assert.Equal("model covered True True; Home covered; model ready; Question above Home; model entered True; Question entered", TakeTold());
        host.Part<GameMessenger>().Messenger.Send(new GoHomeMessage());
        // Three hear it: the covered Home, its model and the popup's model. Popup is no recipient.
        // The lines are sorted, so the test does not depend on the order of delivery.
        Assert.Equal(["Home hears", "model hears", "model hears"], told.Order());
        TakeTold();

        // Asked for before closing, so it shows that a pending wait is completed by the exit.
        var closed = popup.WaitForExitAsync();
        Close(popup, popupScope);
        home.ReturnView();
        host.Step();
        Assert.True(closed.IsCompleted);
        Assert.Equal("model exited False; Question exited; model destroyed; model returned True False; Home returned", TakeTold());

        home.ReloadView("tea");
        // Replacing a screen: the next one is made while the old one is still open, and enters
        // only after the old one is closed.
        var (shop, shopScope) = Make<LampView>("Shop");
        Close(home, homeScope);
        shop.EnterView();
        Assert.Equal("Home reloaded with tea, opened with lamp; model ready; Shop created, model there; Shop initialized with lamp; "
            + "model exited False; Home exited; model destroyed; model entered True; Shop entered", TakeTold());

        Close(shop, shopScope);
        TakeTold();
        // With both screens and the popup closed, no view or model may still be registered.
        host.Part<GameMessenger>().Messenger.Send(new GoHomeMessage());
        Assert.Empty(told);
        Assert.Empty(complaints);

        // The scope goes last, since the view still uses its model while it exits and is
        // destroyed.
        static void Close(IVisualCanvasBase view, ILifetimeScope scope)
        {
            view.ExitView();
            view.SceneObject.DestroyNow();
            scope.Dispose();
        }
    }

    [Fact]
    public void A_failing_exit_gives_everything_back_all_the_same()
    {
        var (view, _) = Make<LampView>("Home");
        view.EnterView();
        var waiting = view.WaitForExitAsync();
        view.IsAngry = true;
        var isTold = false;
        view.OnViewExitEvent += () => isTold = true;

        // The exception from OnViewExit reaches the caller, but the view counts as exited and the
        // exit event has been raised nevertheless.
        Assert.Equal("won't go", Assert.Throws<InvalidOperationException>(view.ExitView).Message);
        Assert.True(isTold && view.IsExited);
        // After the exit a load yields null at once instead of starting, although the assets are
        // not yet released.
        Assert.Null(view.ViewModel.LoadAssetAssetAsync<TextAsset>("Anything").Result);
        Assert.False(view.ViewModel.AssetScopeReleased);
        // The release comes with a delay: not done right after the exit, done once 3.1 seconds
        // have run.
        host.Run(3.1);
        Assert.True(waiting.IsCompleted && view.ViewModel.AssetScopeReleased);
        Assert.False(view.ViewModel.LoadAssetAssetHandle<TextAsset>("Anything").IsValid);
    }

    [Fact]
    public void A_view_model_knows_what_it_loaded_for_its_screen()
    {
        var folder = Directory.CreateTempSubdirectory("view");
        File.WriteAllText(Path.Combine(folder.FullName, "Lamp.txt"), "lamp");
        File.WriteAllText(Path.Combine(folder.FullName, "Tea.txt"), "tea");
        host.Part<AssetLibrary>().AddFolder(folder.FullName);
        var model = Make<LampView>("Home").View.ViewModel;

        var heard = new List<string?>();
        Assert.Equal(AssetInScopeStatus.NotLoaded, model.GetAssetInScopeStatus("Lamp"));
        // Loading takes time, so the callback has not been called when the status is read on the
        // next line.
        model.LoadAssetAsset<TextAsset>("Lamp", x => heard.Add(x.Result?.Text));
        Assert.Equal((AssetInScopeStatus.Loading, 0), (model.GetAssetInScopeStatus("Lamp"), heard.Count));
        // A repeated name gives one entry, at its first place, and an unknown name stays in the
        // result with null: hence "Nothing " with nothing after the blank.
        var all = model.LoadAssetAssetDictionaryAsync<TextAsset>(["Lamp", "Tea", "Lamp", "Nothing"]);
        host.Until(() => all.IsCompleted, 0);
        Assert.Equal(["Lamp lamp", "Tea tea", "Nothing "], all.Result.Select(x => $"{x.Key} {x.Value?.Text}"));

        // Lamp is loaded by now, so the callback runs within the call, and the list holds the text
        // twice without another step.
        model.LoadAssetAsset<TextAsset>("Lamp", x => heard.Add(x.Result?.Text));
        Assert.Equal(["lamp", "lamp"], heard);
        Assert.True(model.TryGetHandler<TextAsset>("Tea", out var tea));
        Assert.Equal(tea, model.LoadAssetOperation<TextAsset>("Tea"));
        // One release is enough although Tea was asked for twice, and it leaves Lamp alone.
        model.ReleaseAsset("Tea");
        Assert.Equal((AssetInScopeStatus.NotLoaded, AssetInScopeStatus.Loaded), (model.GetAssetInScopeStatus("Tea"), model.GetAssetInScopeStatus("Lamp")));
        folder.Delete(recursive: true);
    }

    [Fact]
    public void Whoever_waits_for_a_view_is_released_when_it_is_destroyed_without_exit()
    {
        var (view, _) = Make<LampView>("Home");
        var waiting = view.WaitForExitAsync();
        // Destroys the object without ExitView. Both the earlier wait and one begun afterwards
        // must end, or the caller would hang.
        view.SceneObject.DestroyNow();
        host.Step();
        Assert.True(waiting.IsCompleted);
        Assert.True(view.WaitForExitAsync().IsCompleted);
    }

    [Fact]
    public void Widgets_in_a_view_bind_to_its_model_also_by_the_views_class()
    {
        var (view, _) = Make<LampView>("Home");
        Assert.Equal("Lamps", new PropertyBindingReference<string>("Title").GetValueNoBinding(view));
        // Naming the view's class as source leads to its model, as does naming no source. The
        // model's own class is not accepted as a source and gives null.
        Assert.Equal("Lamps", new PropertyBindingReference<string>("Title, Source: LampView").GetValueNoBinding(view));
        Assert.Null(new PropertyBindingReference<string>("Title, Source: ScreenModel").GetValueNoBinding(view));
        Assert.Equal(typeof(ScreenModel), BindingUtility.FindViewModelType(typeof(Popup)));
    }

    /// <summary>A view shown through a camera of another shape than the game's screen.</summary>
    [Theory]
    [InlineData(1440, 1920, 1080, 1920)]
    [InlineData(1080, 1920, 1080, 1920)]
    [InlineData(1080, 2340, 1080, 2340)]
    [InlineData(1080, 2520, 1080, 2340)]
    public void The_content_keeps_within_the_supported_shapes(int width, int height, float contentWidth, float contentHeight)
    {
        // The content stays between 9:16 and 9:19.5. At 1440 by 1920 the width is cut to 1920 * 9
        // / 16 = 1080; at 1080 by 2520 the height is cut to 1080 * 19.5 / 9 = 2340. Shapes in
        // between are filled completely.
        var template = host.Part<TemplateLibrary>().Parse("""
            <object name="View" fill="parent"><Canvas/><LampView rootCanvasGroup="@content"/>
              <object id="content" name="Content" fill="parent"><CanvasGroup/></object>
            </object>
            """);
        var view = container.Resolve<InjectableInstantiator>().Builder(template).Instantiate()!.GetComponent<LampView>()!;
        using var picture = new RenderTexture(width, height);
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.TargetTexture = picture;
        // With canDestroyCamera the view takes over the camera, which is gone once the view is
        // destroyed.
        view.RenderWithUICamera(camera, canDestroyCamera: true);
        host.Step();
        host.Step();

        var size = view.RootCanvasGroup!.SceneObject.Rect.Size;
        Assert.Equal((contentWidth, contentHeight), (MathF.Round(size.X), MathF.Round(size.Y)));
        view.SceneObject.DestroyNow();
        host.Step();
        Assert.True(camera.IsDestroyed);
    }

    [Fact]
    public void Views_read_what_the_navigation_hands_them()
    {
        // Covers a string, a number, null, an enum value and a name in lower case; index 9 lies
        // beyond the end.
        object?[] given = ["Monday", 5, null, DayOfWeek.Friday, "friday"];
        Assert.Equal("Monday", LampView.GetUserStringOrDefault(given, 0));
        Assert.Equal("", LampView.GetUserStringOrDefault(given, 1));
        Assert.Null(LampView.GetUserStringOrDefault(given, 9, allowMissing: true));
        Assert.Equal(7, LampView.GetUserObjectOrDefault(given, 9, 7));
        // The fallback 7 serves only for a missing entry. "Monday" is there but is no int, so the
        // result is the type's default, 0.
        Assert.Equal(0, LampView.GetUserObjectOrDefault(given, 0, 7));
        Assert.True(LampView.TryGetUserObject(given, 1, out int five) && five == 5);
        Assert.False(LampView.TryGetUserObject(null, 1, out int _));
        // The text "Monday" is parsed and an enum value is taken as it is. The number 5 is not
        // converted to Friday, and "friday" does not match because of its case, so both give the
        // default, Sunday.
        Assert.Equal([DayOfWeek.Monday, DayOfWeek.Sunday, DayOfWeek.Friday, DayOfWeek.Sunday],
            new[] { 0, 1, 3, 4 }.Select(x => LampView.GetUserEnumOrDefault<DayOfWeek>(given, x)));
    }
}
