/*
 * Shows a stage beside a list of buttons, each of which performs one story command. StartAsync
 * instantiates the stage and the presenter, opens the presenter, connects both the stage and the
 * line view to it, and then fills the list from the command table. Buttons and the text field all
 * go through RunAsync, which shows the command's text and hands it to the presenter. The stage is
 * instantiated here, so this view also destroys it.
 */
using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class StoryStagePageView : SampleGame
{
    /// <summary>A heading, or a command that a button gives.</summary>
    private static readonly string[] commands =
    [
        "# Places", "BACKGROUND library", "BACKGROUND harbour crossfade 1", "BACKGROUND forest in 0.5", "BACKGROUND forest out 1",
        "# People", "ACTOR Wes POS=Left EXPRESSION=smile", "ACTOR Dre POS=Right ANIMATION=nod", "ACTOR Nik POS=Center", "ALWAYS_ON_TOP Wes", "CLEAR all 0.5",
        "# Looking", "FOCUS LEFT", "FOCUS CENTER", "FOCUS RIGHT", "FOCUS CLEAR", "PAN -1 TIME=1.5 EASE=InOutSine", "PAN 1 TIME=1.5 EASE=InOutSine", "PAN 0",
        "# Cameras", "CAMERA Zoom=140%", "CAMERA Zoom=100%", "CAMERA Dutch=4", "CAMERA Dutch=0", "CAMERA Near Zoom=180% Target=LookRight", "CAMERA_SELECT Near",
        "CAMERA_SELECT Default", "CAMERA_BLEND FROM=* TO=Near BLEND=Cut", "CAMERA_BLEND_CLEAR FROM=* TO=Near BLEND=Cut",
        "CAMERA_COPY Copy From=Current priority=copy+1",
        "CAMERA Copy DESTROY", "CAMERA_EXTEND_BOUNDS Left=200 Right=200",
        "# Trembling", "SCREEN SHAKE Small", "SCREEN SHAKE Big TIME=0.6", "SCREEN SHAKE Quake TIME=2", "SCREEN SHAKE Quake CLEAR",
        "SCREEN NOISE boat 1 2", "SCREEN NOISE CLEAR",
        "# Light", "SCREEN FADEIN TIME=0.6", "SCREEN FADEIN COLOR=white TIME=0.1", "SCREEN FADEOUT TIME=0.6",
        "SCREEN MATERIAL Memory", "SCREEN MATERIAL Moonlight",
        "SCREEN MATERIAL CLEAR", "MOSAIC ANCHORED_POSITION=0,300 ANCHOR_SIZE_DELTA=420,260", "MOSAIC CLEAR", "OBJECT BackgroundVFX weight=1 time=1",
        "OBJECT BackgroundVFX auto_zoom=true",
        "# Weather and worse", "RAIN LIGHT", "RAIN MODERATE", "RAIN HEAVY", "RAIN HEAVY DONT_DISTORT_SCREEN", "RAIN",
        "DIGITAL_GLITCH Wes", "DIGITAL_GLITCH Wes intensity=0.9",
        "DIGITAL_GLITCH Wes CLEAR",
        "# Objects", "OBJECT Rain", "OBJECT Rain SEND_MESSAGE=StopEmitting", "OBJECT Rain DESTROY",
        "OBJECT Snow FADE_IN=1", "OBJECT Snow FADE_OUT=1", "OBJECT Fireflies",
        "OBJECT Fireflies DESTROY", "OBJECT Sparks PIN_ACTOR=Wes/Face SEND_MESSAGE=Play", "OBJECT Sparks POS=Left OFFSET_POSITION=0,8 SEND_MESSAGE=Play",
    ];

    [Authored] private SceneObject stageTemplate = null!;
    [Authored] private StoryStagePageLineView screen = null!;
    [Authored] private Transform list = null!;
    [Authored] private TextField line = null!;
    [Authored] private Label told = null!;
    private StoryStagePagePresenter presenter = null!;
    private SceneObject? stage;

    /// <summary>
    /// Null until StartAsync has instantiated the stage, so callers have to check for it.
    /// </summary>
    public DialogueScenePlaybackController? Stage => stage != null ? stage!.GetComponent<DialogueScenePlaybackController>() : null;

    public StoryStagePagePresenter Presenter => presenter;
    public StoryStagePageLineView Screen => screen;

    /// <summary>Performs a command as a story would, and comes back when the story would go on.</summary>
    public async Task RunAsync(string command)
    {
        // Set before the wait, so the label names the command while it still runs.
        told.Text = command;
        await presenter.PerformAsync(command);
    }

    /// <summary>
    /// Does not wait for the command to end, so another can be started while this one is still
    /// running.
    /// </summary>
    [Wired]
    public void RunLine() => RunAsync(line.Text).Forget();

    protected override void AddServices(ContainerBuilder builder)
    {
        StoryServices.AddSample(builder, Host);
    }

    protected override async Task StartAsync()
    {
        var instantiator = Services.Resolve<InjectableInstantiator>();
        instantiator.InjectSceneObject(SceneObject);

        stage = instantiator.Builder(stageTemplate).Instantiate()!;
        presenter = instantiator.New<StoryStagePagePresenter>("Presenter").SetParent(Transform).Instantiate()!;
        // Awaited so that the asset loaders are there before the first command. The presenter
        // starts with an empty list of them, and with that a command would collect no assets.
        await presenter.OpenAsync(Services);
        presenter.ConnectPlaybacks(stage);
        presenter.ConnectPlaybacks(screen.SceneObject);
        presenter.OnPlaybacksConnected();
        AddButtons();
        // Takes the same way as a button does. StartAsync ends only when this command's routines
        // have stopped.
        await RunAsync("BACKGROUND library in 0.5");
    }

    protected override void OnDestroyed()
    {
        // The view can go away before StartAsync has made the stage, hence the check.
        if (stage != null)
            stage!.DestroyNow();
        base.OnDestroyed();
    }

    /// <summary>
    /// Copies one template per entry into the list, in the order of the table, so a heading stands
    /// above the commands written after it.
    /// </summary>
    private void AddButtons()
    {
        var templates = Host.Part<TemplateLibrary>();
        foreach (var command in commands)
        {
            // The leading "# " makes an entry a heading and is cut from its text: "# Places"
            // becomes a heading "Places", while "FOCUS LEFT" becomes a button that keeps its whole
            // text.
            var isHeading = command.StartsWith("# ");
            var item = ObjectCopier.Copy(templates.Get(isHeading ? "Gallery/Heading" : "Widgets/SmallButton"), list);
            item.Name = isHeading ? command[2..] : command;
            item.GetComponentInChildren<Label>()!.Text = item.Name;
            // The loop variable is new for each entry, so each listener keeps its own command.
            if (!isHeading)
                item.GetComponent<Button>()!.OnClick.AddListener(() => RunAsync(command).Forget());
        }
    }
}
