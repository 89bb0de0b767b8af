/*
 * Checks how screens, buttons and cameras built from templates connect to the audio and camera
 * managers. The tests copy a template that starts inactive, inject its handlers and only then
 * activate it, as the handlers need their services by that time. A fake popup factory answers from
 * the stack list that the tests fill, and so decides the priorities of scopes and which story
 * screens share one. Clips are silent and are told apart by name only.
 */
using System.Reflection;
using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Audio;

/// <summary>Screens as they come from templates: with a scope, music, buttons that click and a camera.</summary>
public sealed class ScreenSoundTests : IDisposable
{
    private readonly Host host = new();
    private readonly IContainer container;
    private readonly IAudioManager manager;
    private readonly CameraManager cameras = new();
    private readonly List<IVisualBase> stack = [];
    private readonly Story story = new();

    public sealed class ScreenModel : VisualViewModelBase;

    public sealed class Screen : UICanvasView<ScreenModel>
    {
        public override ViewTransitionType TransitionType => default;
    }

    /// <summary>Implements only what sounds need: the place of a view in the stack, and the lowest story in it.</summary>
    public class Stack : DispatchProxy
    {
        /// <summary>
        /// Assigned after creation, because DispatchProxy creates the proxy itself through a
        /// constructor without parameters.
        /// </summary>
        public List<IVisualBase> Views = [];

        /// <summary>
        /// A view's depth is its index in the list, or -1 if it isn't there. The lowest story is
        /// the first one the caller's predicate accepts, or null. Other calls throw, so a new
        /// dependency on the factory shows up at once.
        /// </summary>
        protected override object? Invoke(MethodInfo? method, object?[]? arguments) => method!.Name switch
        {
            nameof(IPopupFactory.GetStackDepthForPopup) => Views.IndexOf((IVisualBase)arguments![0]!),
            nameof(IPopupFactory.FindBottomPopup) => Views.OfType<IStoryOrSequenceView>().FirstOrDefault((Func<IStoryOrSequenceView, bool>)arguments![0]!),
            _ => throw new NotSupportedException(method.Name),
        };
    }

    public sealed class StoryScreen : UICanvasView<ScreenModel>, IStoryOrSequenceView
    {
        public override ViewTransitionType TransitionType => default;
    }

    private sealed class Story : IStoryAudio
    {
        /// <summary>
        /// Null until a test sets it; story screens opened after that join this scope instead of
        /// sharing one among themselves.
        /// </summary>
        public IAudioScope? CurrentAudioScope { get; set; }
    }

    public ScreenSoundTests()
    {
        // The templates name Screen and StoryScreen as tags, so this assembly has to be registered
        // before one is parsed.
        TypeRegistry.Add(typeof(ScreenSoundTests).Assembly);
        // The proxy gets the same list instance as the test, so views added later are seen without
        // further wiring.
        var factory = DispatchProxy.Create<IPopupFactory, Stack>();
        ((Stack)factory).Views = stack;
        var builder = new ContainerBuilder();
        builder.RegisterAudioManager(host.Part<Mixer>(), new SceneObject("Ear").AddComponent<AudioListener>());
        builder.RegisterInstance<IRoutineFactory>(new RoutineFactory(new SceneObject("Scope")));
        builder.RegisterInstance(factory);
        builder.RegisterInstance(cameras);
        builder.RegisterInstance<IStoryAudio>(story);
        builder.RegisterType<FrameEntryPoints>();
        container = builder.Build();
        container.Resolve<FrameEntryPoints>();
        manager = container.Resolve<IAudioManager>();
    }

    public void Dispose()
    {
        container.Dispose();
        host.Dispose();
    }

    /// <summary>
    /// Opens a screen with a click sound on its button, puts it on top of the stack and runs one
    /// step. It doesn't call InitializeView, so the screen has no scope yet.
    /// </summary>
    private SceneObject Open(string name)
    {
        var screen = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object active="false">
              <Canvas/> <Screen/> <AudioManagerScopeHandler/> <UICameraStackController/>
              <object id="tap" name="Tap"><Button/> <PlayClipOnButtonClick button="@tap"/></object>
            </object>
            """), null);
        screen.Name = name;
        foreach (var handler in screen.GetComponentsInChildren<Component>()
            .Where(x => x is AudioManagerScopeHandler or UICameraStackController or PlayClipOnButtonClick))
        {
            new Injector(container).Inject(handler);
        }
        screen.SetActive(true);
        stack.Add(screen.GetComponent<Screen>()!);
        host.Step();
        return screen;
    }

    /// <summary>
    /// Sets the private field by reflection. GetField doesn't return private fields of a base
    /// class, so the field must be declared in the component's own type; a wrong name ends in a
    /// null reference.
    /// </summary>
    private static void SetClip(Component sound, string name, string field = "clip") =>
        sound.GetType().GetField(field, BindingFlags.NonPublic | BindingFlags.Instance)!.SetValue(sound,
            new AudioClip(name, 1, Mixer.SampleRate, new float[24000]));

    [Fact]
    public void A_screen_has_its_sound_from_its_start_to_its_end_and_its_buttons_click_in_it()
    {
        var below = Open("Below");
        Assert.Null(manager.GetTopScope());
        below.GetComponent<Screen>()!.InitializeView();
        var above = Open("Above");
        above.GetComponent<Screen>()!.InitializeView();
        // The priorities are the screens' places in the stack, 0 for the first and 1 for the
        // second.
        Assert.Equal([0, 1], manager.Scopes.Select(x => x.Priority));
        Assert.Same(manager.GetTopScope(), above.GetComponent<AudioManagerScopeHandler>()!.CreateOrGetScope());

        var sound = above.GetComponentInChildren<PlayClipOnButtonClick>()!;
        SetClip(sound, "Tap");
        above.GetComponentInChildren<Button>()!.OnClick.Invoke();
        var tap = manager.GetTopScope()!.FindAudioUnit(AudioChannelType.SFX)!;
        Assert.Equal("Tap", tap.Clip?.Name);

        above.DestroyNow();
        Assert.Same(manager.GetScope(below), manager.GetTopScope());
        Assert.Equal(1, manager.ActiveScopesCount);
        // The sound of the press that closed the screen isn't cut off with it.
        host.Run(0.1);
        // Below full level but not silent: 0.1 s after its screen closed, the tap is still fading.
        Assert.InRange(tap.Source!.Volume, 0.5f, 0.95f);
    }

    [Fact]
    public void What_a_press_opens_is_heard_by_the_press_alone()
    {
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object name="Root" active="false">
              <object id="tap" name="Tap"><Button/> <PlayClipOnButtonClick/></object>
              <object name="Popup" active="false"><PlayClipOnEnable unlessPressed="true"/></object>
            </object>
            """), null);
        var (press, opening) = (root.GetComponentInChildren<PlayClipOnButtonClick>()!, root.Transform.Find("Popup")!.GetComponent<PlayClipOnEnable>()!);
        new Injector(container).InjectTree(root);
        SetClip(press, "Tap");
        SetClip(opening, "Open");
        // Makes the press itself open the popup, whose sound has unlessPressed set and must
        // therefore be left out.
        root.GetComponentInChildren<Button>()!.OnClick.AddListener(() => opening.SceneObject.SetActive(true));
        root.SetActive(true);
        host.Step();

        Assert.Equal(["Tap"], HeardAfter(() => root.GetComponentInChildren<Button>()!.OnClick.Invoke()));
        opening.SceneObject.SetActive(false);
        // Lets the earlier sound run out, since HeardAfter lists whatever is still active and
        // would report it again.
        host.Run(1);
        Assert.Equal(["Open"], HeardAfter(() => opening.SceneObject.SetActive(true)));

        // Items of a menu are copied without injection.
        var item = ObjectCopier.Copy(press.SceneObject, root.Transform);
        host.Run(1);
        Assert.Equal(["Tap"], HeardAfter(() => item.GetComponent<Button>()!.OnClick.Invoke()));

        // Performs the deed, runs two steps and returns the clip names of the effects channel's
        // active units. It can't tell new units from old ones.
        List<string?> HeardAfter(Action deed)
        {
            deed();
            host.Step();
            host.Step();
            var units = new List<AudioUnit>();
            ((IAudioManagerChannel)manager).GetChannel(AudioChannelType.SFX)!.GetActiveUnits(units);
            return [.. units.Select(x => x.Clip?.Name)];
        }
    }

    /// <summary>
    /// In order: a plain button takes the theme's press sound, a click component with its own clip
    /// replaces it, and a silent or disabled button gives none.
    /// </summary>
    [Theory]
    [InlineData("<Button/>", "Tap")]
    [InlineData("<Button/> <PlayClipOnButtonClick clip='Page'/>", "Page")]
    [InlineData("<Button silent='true'/>", null)]
    [InlineData("<Button interactable='false'/>", null)]
    public void A_button_taps_unless_it_sounds_otherwise_or_not_at_all(string parts, string? heard)
    {
        var theme = Directory.CreateTempSubdirectory("nightlore-");
        File.WriteAllText(Path.Combine(theme.FullName, "sounds.json"), """{"sounds": {"press": "Tap"}}""");
        host.Part<Theme>().AddFolder(theme.FullName);
        // The folder can go already, as the theme doesn't need it after AddFolder.
        theme.Delete(recursive: true);
        // Turns a clip name from the theme or the template into a silent clip of that name, so no
        // sound files are needed.
        host.Part<TemplateValueParser>().Add(static x => new AudioClip(x, 1, Mixer.SampleRate, new float[24000]));
        var button = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"<object>{parts}</object>"), null);
        host.Step();

        button.GetComponent<Button>()!.OnSubmit();
        Assert.Equal(heard, manager.FindAudioUnit(AudioChannelType.SFX)?.Clip?.Name);
    }

    [Fact]
    public void A_held_button_is_heard_with_each_repeat()
    {
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object id="raise" name="Raise" active="false"><Button/> <ButtonHoldEvent/> <PlayClipOnButtonClick holdButton="@raise"/></object>
            """), null);
        var sound = root.GetComponent<PlayClipOnButtonClick>()!;
        new Injector(container).Inject(sound);
        SetClip(sound, "Step");
        root.SetActive(true);
        host.Step();

        // The repeats are 0.05 s apart and the clip is longer than all three together, so each one
        // must show up as an active unit of its own.
        for (var i = 0; i < 3; i++)
        {
            root.GetComponent<ButtonHoldEvent>()!.OnHoldInterval.Invoke();
            host.Run(0.05);
        }
        var units = new List<AudioUnit>();
        ((IAudioManagerChannel)manager).GetChannel(AudioChannelType.SFX)!.GetActiveUnits(units);
        Assert.Equal(["Step", "Step", "Step"], units.Select(static x => x.Clip!.Name));
    }

    [Fact]
    public void Screens_of_a_story_are_heard_together()
    {
        SceneObject OpenStory()
        {
            var screen = ObjectCopier.Copy(host.Part<TemplateLibrary>()
                .Parse("<object active=\"false\"><Canvas/> <StoryScreen/> <AudioScopeStoryAndSequenceHandler/></object>"), null);
            new Injector(container).Inject(screen.GetComponent<AudioScopeStoryAndSequenceHandler>()!);
            // The view joins the stack before it is activated, because the handler asks for the
            // lowest story then. No step runs before the scopes are checked.
            stack.Add(screen.GetComponent<StoryScreen>()!);
            screen.SetActive(true);
            return screen;
        }

        var (first, second) = (OpenStory(), OpenStory());
        // The second screen finds the first as the lowest story and becomes another owner of its
        // scope.
        var shared = Assert.Single(manager.Scopes);
        Assert.Equal([first, second], shared.Owners);

        story.CurrentAudioScope = manager.CreateScope(7, new SceneObject("Story"));
        Assert.Same(story.CurrentAudioScope, manager.GetScope(OpenStory()));

        // Losing one owner leaves the shared scope valid; it ends only with the last.
        first.DestroyNow();
        host.Step();
        Assert.True(shared.IsValid);
        second.DestroyNow();
        host.Step();
        Assert.False(shared.IsValid);
    }

    [Fact]
    public void A_views_camera_lies_on_the_main_one_while_the_view_is_open()
    {
        var main = new SceneObject("Main").AddComponent<MainGameCamera>();
        cameras.InitializeOnEntryAsync(default);
        var screen = Open("Screen");
        var controller = screen.GetComponent<UICameraStackController>()!;
        controller.Push();
        // Pushing again must not put the camera on the main one twice.
        controller.Push();
        Assert.Equal([controller.UICamera!], main.EngineCamera.Stack);
        Assert.Equal((CanvasMode.Camera, controller.UICamera), (screen.GetComponent<Canvas>()!.Mode, screen.GetComponent<Canvas>()!.WorldCamera));

        // Kept in a local, so that the camera can still be checked after its screen is destroyed.
        var camera = controller.UICamera!;
        screen.DestroyNow();
        host.Step();
        Assert.Empty(main.EngineCamera.Stack);
        Assert.True(camera.IsDestroyed);
    }
}
