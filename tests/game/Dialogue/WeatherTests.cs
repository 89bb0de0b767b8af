using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Rain over the stage, and characters who flicker.</summary>
public sealed class WeatherTests : IDisposable
{
    private readonly GalleryScene page = GalleryScene.Open("StoryStage");
    private readonly StoryStagePageView view;

    public WeatherTests()
    {
        view = page.Find<StoryStagePageView>("StoryStage");
        page.Host.Until(() => view.Stage?.DialogueScene?.BackgroundRenderer?.Sprite is not null);
    }

    public void Dispose() => page.Dispose();

    private RainfallController Rain => view.Stage!.GetComponent<RainfallController>()!;
    private bool IsPaneWet => Rain.Pane is not null;
    private int Curtains => view.Stage!.GetComponentsInChildren<RainfallSceneBackdrop>().Count();

    private void Perform(string command)
    {
        var performed = view.RunAsync(command);
        page.Host.Until(() => performed.IsCompleted);
        performed.GetAwaiter().GetResult();
        page.Run(0.1);
    }

    [Theory]
    [InlineData("RAIN heavy", "RainfallBackdrop_Heavy", true)]
    [InlineData("RAIN LIGHT DONT_USE_BACKDROP", null, true)]
    [InlineData("RAIN DONT_DISTORT_SCREEN MODERATE", "RainfallBackdrop_Moderate", false)]
    [InlineData("RAIN Cats", null, false)]
    public void Rain_falls_behind_the_people_and_on_the_pane_until_it_is_told_to_stop(string command, string? curtain, bool isOnPane)
    {
        Perform("RAIN MODERATE");
        Perform(command);
        Assert.Equal((curtain, isOnPane), (Rain.Backdrop?.SceneObject.Name, IsPaneWet));
        Perform("BACKGROUND harbour crossfade 0.2");
        if (curtain is not null)
            Assert.Equal(view.Stage!.DialogueScene!.BackgroundFrame!.FrameSize, Rain.Backdrop!.Size);
        Perform("RAIN");
        Assert.Equal((0, false), (Curtains, IsPaneWet));
    }

    [Fact]
    public void Rain_that_loads_when_it_is_over_never_comes()
    {
        Tell("RAIN HEAVY");
        Tell("RAIN");
        page.Run(0.5);
        Assert.Equal((0, false), (Curtains, IsPaneWet));

        Tell("RAIN LIGHT");
        Tell("RAIN HEAVY");
        page.Host.Until(() => Curtains > 0);
        page.Run(0.5);
        Assert.Equal((1, "RainfallBackdrop_Heavy"), (Curtains, Rain.Backdrop!.SceneObject.Name));

        void Tell(string command) => view.Presenter.CommandDispatcher.RunCommand(command, out _);
    }

    /// <summary>Transitions work from a button as from a story, and with a transition of another kind.</summary>
    [Fact]
    public void A_button_covers_the_screen_and_uncovers_it()
    {
        var receiver = page.Find<FullScreenEffectsReceiver>("StoryStage/Cover");
        var cover = page.Find<Image>("Cover/Colour");
        page.Click("Fades/Both");
        page.Run(0.7);
        Assert.Equal(1, cover.Color.A);
        page.Run(1);
        Assert.Equal(0, cover.Color.A);

        receiver.Receive(new FullScreenFadeMessage { Duration = 1 });
        page.Run(0.5);
        receiver.Receive(new FullScreenFadeMessage(false) { Duration = 1 });
        page.Run(0.1);
        Assert.InRange(cover.Color.A, 0.35f, 0.55f);

        Assert.Throws<InvalidOperationException>(() => receiver.StartTransition("Slide", 1, 0.5f));
        receiver.LoadedTransitions["Slide"] = page.Host.Part<TemplateLibrary>().Get("Dialogue/Transitions/Slide");
        var slide = receiver.StartTransition("Slide", 1, 0.5f);
        page.Run(0.3);
        Assert.InRange(slide.Value, 0.4f, 0.7f);
        page.Run(0.4);
        Assert.Equal((false, 1f), (slide.IsPlaying, slide.Value));
    }

    [Fact]
    public void Somebody_flickers_as_much_as_is_asked_for()
    {
        Perform("ACTOR Wes POS=Left");
        Perform("DIGITAL_GLITCH Nobody");
        Perform("DIGITAL_GLITCH Wes");
        var glitch = view.Stage!.GetComponentsInChildren<DigitalGlitch>().Single();
        Assert.Equal((0.3f, 0.2f, 1 / 60f), (glitch.Intensity, glitch.NegativeColorIntensity, glitch.UpdateInterval));
        Perform("DIGITAL_GLITCH Wes intensity=2 update_interval=0");
        Assert.Equal((1f, 0.2f, 1 / 60f), (glitch.Intensity, glitch.NegativeColorIntensity, glitch.UpdateInterval));
        var dummy = glitch.GetComponentInParent<DialogueDummySpriteController>()!;
        Assert.NotNull(dummy.OverrideMaterial);

        Perform("DIGITAL_GLITCH Wes CLEAR");
        Assert.Empty(view.Stage!.GetComponentsInChildren<DigitalGlitch>());
        Assert.Null(dummy.OverrideMaterial);
        Perform("DIGITAL_GLITCH Wes CLEAR");
        Perform("NL_SCENE Wes");
    }
}
