/*
 * Drives dialogue actors on a stage, frame by frame, and checks their motions, places, fades, held
 * parameters, tints and materials. xUnit makes a new instance for each test case, so the
 * constructor builds a fresh host, stage and first actor, and Dispose takes the host down. Tests
 * give orders to the model or to Place, let game time pass with MotionAfter or Run, then read the
 * state. Those that look at parameters, layers or pixels first step tiny frames until the model
 * has loaded.
 */
using System.Collections;
using System.Numerics;
using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class ActorTests : IDisposable
{
    private readonly Host host = new();
    private readonly RenderTextureProvider provider;
    private readonly RenderTextureFadeService fades;
    private readonly Injector injector;
    private readonly DialogueScene scene;
    private readonly DialogueActor actor;
    private readonly DialogueLayeredModelController model;

    public ActorTests()
    {
        ContentFolder.Use(host, ContentFolder.Find());
        provider = new();
        fades = new(provider);
        // The same instance goes into the container below, so what injected objects ask of it is
        // handled in the late ticks of the frames that this host steps.
        host.On(FrameStep.LateTicks, fades.PostLateTick);
        var builder = new ContainerBuilder();
        builder.RegisterInstance(fades);
        builder.RegisterInstance(provider);
        injector = new(builder.Build());
        var stage = host.Part<TemplateLibrary>().Get("Dialogue/Stage");
        // Both go before the stage is instantiated, so that the copy comes without them.
        stage.GetComponent<DialogueScenePlaybackController>()?.DestroyNow();
        stage.GetComponent<RainfallController>()?.DestroyNow();
        scene = injector.Instantiate(stage, null).GetComponent<DialogueScene>()!;
        actor = Create("ActorCharWesAcademy");
        model = (DialogueLayeredModelController)actor.DialogueRenderer!;
        host.Part<GameScreen>().FitTo(1080, 2040);
        host.Step();
    }

    private DialogueTransform Place => (DialogueTransform)actor.DialogueTransform!;

    public void Dispose() => host.Dispose();

    private DialogueActor Create(string template)
    {
        var created = injector.Instantiate(host.Part<TemplateLibrary>().Get(template), scene.Transform).GetComponent<DialogueActor>()!;
        created.OnActorCreated(1, template);
        return created;
    }

    /// <summary>
    /// Runs frames of 0.02 s and returns the name of the motion at index 0 afterwards: 0.7 s makes
    /// 35 frames. Without the rounding, a product a hair above a whole number would add a frame.
    /// </summary>
    private string? MotionAfter(double seconds)
    {
        for (var i = 0; i < Math.Round(seconds * 50); i++)
            host.Step(0.02);
        return model.GetAnimationName(0);
    }

    /// <summary>
    /// Doesn't wait for the routine to end: with fewer seconds than it takes, it is still under way
    /// when this returns.
    /// </summary>
    private void Run(IEnumerator steps, double seconds)
    {
        actor.StartRoutine(steps);
        MotionAfter(seconds);
    }

    [Fact]
    public void Motions_wait_for_each_other_unless_one_clears_the_line()
    {
        model.SetAnimation(0, "Nod");
        // This is queued like a motion but acts as a pause: nod is still the current name at 0.7
        // s, and jump has taken over at 1 s.
        model.QueueAnimation("0.5", 0);
        model.QueueAnimation("m_jump", 0);
        Assert.Equal("m_nod", MotionAfter(0.7));
        Assert.Equal("m_jump", MotionAfter(0.3));

        model.QueueAnimation("sigh", 0);
        model.QueueAnimation("laugh", 0);
        model.QueueAnimation("lean", 0, cleared: true);
        Assert.Equal("m_lean", MotionAfter(0.1));
        model.QueueAnimation("return", 0);
        Assert.Equal("m_lean", MotionAfter(0.2));
        Assert.Equal("m_lean_return", MotionAfter(0.3));

        model.SetAnimation(0, "bow");
        // No frame lies between the two calls. Bow is expected to return to m_taiki, unlike lean
        // with its m_lean_return, and an unknown name then changes nothing.
        model.SetAnimation(0, "return");
        Assert.Equal("m_taiki", model.GetAnimationName(0));
        model.SetAnimation(0, "nonsense");
        Assert.Equal("m_taiki", MotionAfter(0.1));
    }

    /// <summary>
    /// At a width of 1080, the scale follows the height up to 2040 and no further: 1920 / 2040 =
    /// 0.941176, while 2340 stays at 1.
    /// </summary>
    [Theory]
    [InlineData(1080, 2040, 1)]
    [InlineData(1080, 1920, 0.941176f)]
    [InlineData(1080, 2340, 1)]
    public void Actors_keep_their_size_on_tall_screens_and_shrink_a_little_on_wide_ones(float width, float height, float scale)
    {
        host.Part<GameScreen>().FitTo(width, height);
        host.Step();
        Place.SetPositionLeft();
        Assert.Equal(scale, Place.Transform.LocalScale.X, 4);
        Assert.Equal(scene.StageFloorLeft!.Position.X, Place.Transform.Position.X, 4);
        Place.Clear();
        Assert.Equal(scene.StageFloorLeft.Position.X - 20, Place.Transform.Position.X, 4);
        Place.FlipX = true;
        Assert.Equal(-scale, Place.Transform.LocalScale.X, 4);
    }

    [Fact]
    public void Whoever_is_called_back_while_fading_out_stays_and_the_others_leave()
    {
        var other = Create("ActorCharQuiAcademy");
        Place.SetPositionLeft();
        other.DialogueTransform!.SetPositionRight();
        actor.StartRoutine(model.StartFadeOutRoutine(0.4f, default, null));
        other.StartRoutine(other.DialogueRenderer!.StartFadeOutRoutine(0.4f, default, null));
        MotionAfter(0.2);
        // Both fade-outs are half way here. The fade-in has to keep the first one from clearing
        // the place at its end, while the 0.6 s take the other past its end, which clears it.
        Run(model.StartFadeInRoutine(0.4f, default), 0.6);
        Assert.Equal((false, true), (Place.CurrentPositionInfo.Cleared, other.DialogueTransform.CurrentPositionInfo.Cleared));

        // The end of a fade-out clears the place, but with this option the actor turns invisible
        // and keeps it.
        Run(model.StartFadeOutRoutine(0.2f, default, new() { DisableFadeOutClearing = true }), 0.4);
        Assert.Equal((false, 0), (Place.CurrentPositionInfo.Cleared, model.Opacity));
    }

    [Fact]
    public void A_walk_ends_where_it_leads_unless_somebody_is_sent_elsewhere_meanwhile()
    {
        Place.SetPositionLeft();
        var right = new DialogueObjectMovement { Destination = DialogueObjectPosition.Default with { Slot = DialoguePositionSlot.Right }, Duration = 1 };
        Run(Place.Move(right, default), 0.5);
        Assert.InRange(Place.Transform.Position.X, -1, 1);
        MotionAfter(0.6);
        Assert.Equal(scene.StageFloorRight!.Position.X, Place.Transform.Position.X, 4);

        // The copy keeps the duration of 1 s, so Clear comes in the middle of the walk. If the
        // walk still set its destination at the end, the place would no longer be cleared.
        Run(Place.Move(right with { Destination = DialogueObjectPosition.Default }, default), 0.4);
        Place.Clear();
        MotionAfter(1);
        Assert.True(Place.CurrentPositionInfo.Cleared);
    }

    [Fact]
    public void Held_parameters_win_over_motions_and_speech_until_they_are_let_go()
    {
        var pose = model.LayeredModel.Pose;
        while (model.LayeredModel.IsLoading)
            host.Step(0.001);
        // Mouth input and the shake motion compete with the held values, which are compared after
        // every second frame for 0.8 s.
        actor.GetComponent<IDialogueMouth>()!.SetAutoMouthInput(1);
        model.SetParam("Mouth", 0.5f);
        model.SetParam("HeadX", 33);
        model.SetAnimation(0, "shake");
        for (var i = 0; i < 20; i++)
        {
            MotionAfter(0.04);
            Assert.Equal((0.5f, 33), (pose.Find("Mouth")!.Shown, pose.Find("HeadX")!.Shown));
        }
        model.ResetParam("HeadX");
        MotionAfter(0.1);
        Assert.NotEqual(33, pose.Find("HeadX")!.Shown);
        actor.OnLineContinued();
        Assert.False(pose.Mouth.IsMumbling);
    }

    /// <summary>
    /// Without a filter, all three watched layers are tinted. A mark joined to a name leaves out
    /// that layer, while a mark standing alone, in front or behind, limits the tint to the names
    /// beside it, so with no names it tints none.
    /// </summary>
    [Theory]
    [InlineData("", "Body Face HairFront")]
    [InlineData("! HairFront Face", "Face HairFront")]
    [InlineData("!HairFront", "Body Face")]
    [InlineData("HairFront !", "HairFront")]
    [InlineData("!", "")]
    public void A_colour_meets_the_layers_that_its_filter_means(string filter, string tinted)
    {
        while (model.LayeredModel.IsLoading)
            host.Step(0.001);
        // Empty text becomes null, which is no filter at all. Pure red has no green, so a
        // multiplied green of 0 tells a tinted layer.
        model.SetColorOption(new(new(1, 0, 0), Filter: filter.Length > 0 ? filter.Split(' ') : null));
        string[] watched = ["Body", "Face", "HairFront"];
        Assert.Equal(tinted,
            string.Join(' ', model.LayeredModel.Pose.Layers.Where(x => watched.Contains(x.Name) && x.Multiply.G == 0).Select(static x => x.Name)));
    }

    [Fact]
    public void Whoever_isnt_spoken_to_is_grey_and_whoever_is_framed_fits()
    {
        while (model.LayeredModel.IsLoading)
            host.Step(0.001);
        var appearance = actor.SceneObject.AddComponent<DialogueObjectAppearanceController>();
        appearance.SetAppearance(Duskmere.DialogueObjectLifetimeType.Destroy);
        Assert.All(model.LayeredModel.Pose.Layers, x => Assert.Equal(appearance.InactiveColor, x.Color));
        appearance.SetAppearance(Duskmere.DialogueObjectLifetimeType.Focus);
        Assert.All(model.LayeredModel.Pose.Layers, static x => Assert.Equal(Color.White, x.Color));

        var frame = new SceneObject("Frame").AddComponent<RectTransform>();
        var framed = new SceneObject("Framed", frame).AddComponent<DialogueObjectFrameScaler>();
        // The scale is the height times 25 / 24: 1920 gives 2000 and 480 gives 500. A frame
        // without width gets 1, although it has a height.
        foreach (var (width, height, scale) in new[] { (1080, 1920, 2000f), (1080, 480, 500f), (0, 480, 1f) })
        {
            frame.SizeDelta = new(width, height);
            host.Step();
            Assert.Equal(scale, framed.Transform.LocalScale.X, 0.01f);
        }
    }

    [Fact]
    public void A_material_draws_the_whole_actor_until_the_last_one_is_taken_away()
    {
        Place.SetPositionCenter();
        var (pixelate, memory) = (host.Part<EffectLibrary>().Make("Pixelate"), host.Part<EffectLibrary>().Make("Memory"));
        while (model.LayeredModel.IsLoading)
            host.Step(0.001);
        // A tuple is evaluated from left to right, so the plain picture is taken before the dummy
        // sprite is asked for.
        var (plain, dummy) = (See(), actor.GetOrCreateDummySpriteComponent());
        Assert.InRange(Difference(), 0, 2);
        // Memory is pushed twice but counts once: it stays in charge although pixelate comes
        // later, and a single pop hands over to pixelate.
        dummy.PushOverrideMaterial(memory);
        dummy.PushOverrideMaterial(memory);
        dummy.PushOverrideMaterial(pixelate);
        Assert.InRange(Difference(), 20, 255);
        Assert.Equal((memory, 1), (dummy.OverrideMaterial, provider.Count));
        dummy.PopOverrideMaterial(memory);
        Assert.Equal(pixelate, dummy.OverrideMaterial);
        dummy.PopOverrideMaterial(pixelate);
        Assert.InRange(Difference(), 0, 2);
        Assert.Equal(0, provider.Count);

        // Actors breathe, so that two pictures are never quite equal: a difference of up to 2 counts as none.
        int Difference() => See().Zip(plain, static (a, b) => Math.Abs(a - b)).Max();

        // Draws a frame at a tenth of the 1080 x 2040 screen. The tiny step keeps the breathing
        // between two pictures small, and the picture has to be ended before its pixels are read.
        byte[] See()
        {
            host.Step(1e-7);
            using var picture = new RenderTexture(108, 204, 1);
            var painter = picture.Begin(Color.Black);
            painter.Scale(new(0.1f, 0.1f));
            host.Part<SceneRenderer>().DrawFrame(painter);
            picture.End();
            return picture.ReadPixels();
        }
    }

    [Theory]
    [InlineData("SmallCharWesAcademy")]
    [InlineData("FSCharWesAcademy")]
    public void Small_figures_and_plain_pictures_act_too(string template)
    {
        var other = Create(template);
        other.DialogueTransform!.SetPositionCenter();
        (other.DialogueRenderer as IDialogueActorAnimator)?.SetAnimation(0, "Wave", null);
        other.DialogueRenderer!.Opacity = 0.5f;
        other.DialogueRenderer.SortingLayer = "Foreground";
        host.Step();
        Assert.Equal((0.5f, SortingLayers.Foreground), (other.DialogueRenderer.Opacity, other.DialogueRenderer.SortingLayerID));
        Assert.Equal(new Vector3(0, scene.StageFloorCenter!.Position.Y, 0), other.Transform.Position);
    }
}
