using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Which actors are on the stage, which of them can be seen, and how both are restored when going back to an earlier line.</summary>
public sealed class StageActorTests : IDisposable
{
    private readonly GalleryScene page = GalleryScene.Open("StoryStage");
    private readonly StoryStagePageView view;

    public StageActorTests()
    {
        view = page.Find<StoryStagePageView>("StoryStage");
        page.Host.Until(() => view.Stage?.DialogueScene?.BackgroundRenderer?.Sprite is not null);
        page.Host.Part<TemplateLibrary>().Add("Somebody", page.Host.Part<TemplateLibrary>().Parse(
            """<object id="a" name="Somebody" size="3 8"><DialogueActor/> <DialogueTransform/> <SpriteRenderer/> <DialogueActorSpriteRenderer spriteRenderer="@a"/></object>"""));
    }

    public void Dispose() => page.Dispose();

    private DialogueScenePlaybackController Stage => view.Stage!;
    private string Order => string.Join(' ', Stage.Cast.Actors.OrderBy(x => x.DialogueRenderer!.SortingOrder).Select(x => x.ActorKeyName));

    private DialogueActor Enter(string name, DialoguePositionSlot slot)
    {
        Load(name);
        return Place(name, slot);
    }

    private void Load(string name)
    {
        var loading = Stage.Cast.LoadActorAync(name, null, "Somebody");
        page.Host.Until(() => loading.IsCompleted);
    }

    private DialogueActor Place(string name, DialoguePositionSlot slot)
    {
        Assert.True(Stage.Cast.TryGetOrCreateActor<DialogueActor>(name, name, out var actor));
        actor.DialogueTransform!.SetPosition(DialogueObjectPosition.Default with { Slot = slot, Scale = 1 });
        return actor;
    }

    private void Run(string command)
    {
        var performed = view.RunAsync(command);
        page.Host.Until(() => performed.IsCompleted);
        performed.GetAwaiter().GetResult();
    }

    private (float, float, float) WeightsFor(string? speaker)
    {
        view.Presenter.CurrentLine = speaker is null ? null : new() { SelectedActor = speaker, LocalizedActorName = speaker };
        Stage.Focus.SetAutoCameraFocus();
        return Stage.DialogueScene!.GetFocusWeights();
    }

    [Fact]
    public void Whoever_is_cleared_is_gone_wherever_they_stood()
    {
        var wide = Enter("Wide", DialoguePositionSlot.Center);
        foreach (var place in new[] { "center-11", "center11", "left9", "right-9" })
        {
            Run($"MOVE Wide {place} 0");
            Run("CLEAR all 0");
            Assert.True(MathF.Abs(wide.Transform.LocalPosition.X) > 20, $"From {place} to {wide.Transform.LocalPosition.X}");
        }
    }

    [Fact]
    public void The_camera_looks_at_those_who_are_there_and_more_at_who_speaks()
    {
        Assert.Equal((0, 1, 0), WeightsFor(null));
        var wes = Enter("Wes", DialoguePositionSlot.Left);
        Enter("Dre", DialoguePositionSlot.Right);
        Assert.Equal((1, 1, 1), WeightsFor(null));
        Assert.Equal((2, 1, 1), WeightsFor("Wes"));
        wes.DialogueTransform!.Clear();
        Assert.Equal((0, 1, 1), WeightsFor("Wes"));
        wes.DialogueTransform.SetPosition(DialogueObjectPosition.Default with { IsCloseUp = true });
        Assert.Equal((0, 1, 0), WeightsFor("Dre"));
    }

    [Fact]
    public void Who_speaks_comes_to_the_front_and_one_may_stand_before_all()
    {
        foreach (var name in new[] { "Wes", "Dre", "Nik" })
            Enter(name, DialoguePositionSlot.Center);
        Assert.Equal("Wes Dre Nik", Order);
        Assert.Equal("Nik", Stage.Cast.CurrentActorKey);
        Stage.RunLine(new() { SelectedActor = "Wes", LocalizedActorName = "Wes" }, null);
        Assert.Equal("Dre Nik Wes", Order);
        Stage.RunLine(new() { SelectedActor = "Nik", LocalizedActorName = DialogueScriptConstants.OverrideNameTagNAR }, null);
        Assert.Equal("Dre Nik Wes", Order);
        Stage.Arrangement.SetDrawOrderAt("Wes", -3);
        Stage.Arrangement.ActorAlwaysOnTop = "Dre";
        Assert.Equal("Wes Nik Dre", Order);
        Assert.False(Stage.Cast.TryGetOrCreateActor<DialogueActor>("NAR", "Wes", out _));

        Stage.Cast.DestroyCurrentActor();
        Assert.Equal(("Wes Dre", null), (Order, Stage.Cast.CurrentActorKey));
    }

    [Theory]
    [InlineData(null, "Dre")]
    [InlineData("CharDreName", "Dre")]
    [InlineData("Stranger", "Dre")]
    [InlineData("CharWesName", null)]
    public void Nobody_on_stage_speaks_the_line_of_somebody_elsewhere(string? nameTag, string? speaker)
    {
        Enter("Dre", DialoguePositionSlot.Center);
        view.Presenter.NameTagOverride.Value = nameTag;
        var line = new DialogueLocalizedLine();
        Stage.OnBeforeModifyLocalizedLine(line);
        Assert.Equal(speaker, line.SelectedActor);
    }

    [Fact]
    public void Whoever_comes_between_others_covers_no_face_and_they_come_back_afterwards()
    {
        Run("ACTOR Wes POS=left0.8");
        Run("ACTOR Dre POS=right-0.8");
        var apart = Faces();
        Run("ACTOR Nik POS=Center");
        var (left, middle, right) = (Faces()[0], Faces()[2], Faces()[1]);
        Assert.True(middle - left > 3.5f && right - middle > 3.5f, $"{left} {middle} {right}");
        Assert.True(left > -4.5f && right < 4.5f, $"{left} {right}");

        Run("CLEAR Nik 0");
        Assert.Equal(apart, Faces()[..2]);

        float[] Faces()
        {
            Stage.RunLine(new() { SelectedActor = "Wes", LocalizedActorName = "Wes" }, null);
            page.Run(1);
            return [.. new[] { "Wes", "Dre", "Nik" }.Where(x => Stage.Cast.TryGetActor<DialogueActor>(x, out _))
                .Select(x => MathF.Round(Stage.Cast.Actors.Find(actor => actor.ActorKeyName == x)!.Transform.LocalPosition.X, 2))];
        }
    }

    [Fact]
    public void Whoever_fades_out_while_walking_neither_jumps_nor_comes_back()
    {
        foreach (var name in new[] { "Wes", "Dre", "Nik" })
            Run($"ACTOR {name} POS=Left");
        Stage.RunLine(new() { SelectedActor = "Wes", LocalizedActorName = "Wes" }, null);
        page.Run(1);
        Assert.True(Stage.Cast.TryGetActor<DialogueTransform>("Wes", out var wes));
        var place = wes.Transform.LocalPosition.X;
        Run("MOVE Wes Left 1 FADE_OUT=0.5 WAIT=false");
        Assert.Equal(place, wes.Transform.LocalPosition.X, 0.2);
        page.Run(1.5);
        Assert.True(wes.CurrentPositionInfo.Cleared);
    }

    [Fact]
    public void Who_is_sent_away_in_a_pose_comes_back_at_rest()
    {
        Run("ACTOR Wes POS=Left ANIMATION=lean");
        page.Run(1);
        Assert.True(Stage.Cast.TryGetActor<DialogueLayeredModelController>("Wes", out var wes));
        Assert.Equal(AnimationStateType.State, wes.GetCurrentAnimation(0).Type);

        Run("ACTOR Dre POS=LeftClear");
        page.Run(1);
        Assert.True(wes.GetComponent<IDialogueTransform>()!.CurrentPositionInfo.Cleared);
        Assert.Equal(AnimationStateType.Default, wes.GetCurrentAnimation(0).Type);
    }

    [Fact]
    public void An_object_stays_on_somebodys_face_and_groups_take_in_who_is_named()
    {
        Run("ACTOR Wes POS=Left");
        Run("OBJECT Fireflies PIN_ACTOR=Wes/Face OFFSET_POSITION=0,1");
        page.Run(0.2);
        Assert.True(Stage.Cast.TryGetActor<DialogueActor>("Wes", out var wes));
        var figure = wes!.GetComponentInChildren<LayeredFigure>()!;
        var fireflies = Stage.ObjectsManager.GetObject("Fireflies")!;
        IsOnFace();
        Run("MOVE Wes Right 0.3 WAIT=false");
        page.Run(0.1);
        IsOnFace();
        page.Run(0.4);
        IsOnFace();
        Run("OBJECT Fireflies CLEAR_PIN_ACTOR=true");
        Run("MOVE Wes Left 0.2");
        Assert.True(figure.TryFindPart("Face", out var gone) && gone.X < fireflies.Transform.Position.X - 1);

        page.Host.Part<TemplateLibrary>().Add("Group", page.Host.Part<TemplateLibrary>().Parse(
            """<object name="Group" size="0 0"><TargetGroup/> <SceneObjectTargetGroup/></object>"""));
        Run("""OBJECT Both AS=@Group Add=["StageFloorLeft,2",StageFloorRight]""");
        var group = Stage.ObjectsManager.GetObject("Both")!.GetComponent<TargetGroup>()!;
        Assert.Equal([("StageFloorLeft", 2f), ("StageFloorRight", 1f)], group.Members.Select(x => (x.Target!.Name, x.Weight)));
        Run("OBJECT Both Remove=StageFloorLeft");
        Assert.Single(group.Members);

        void IsOnFace()
        {
            page.Host.Step();
            Assert.True(figure.TryFindPart("Face", out var face));
            Assert.True((face + new System.Numerics.Vector3(0, 1, 0) - fireflies.Transform.Position).Length() < 0.001f,
                $"The face is at {face}, the fireflies at {fireflies.Transform.Position}.");
        }
    }

    [Fact]
    public void Clearing_a_place_sends_away_whoever_stands_there_but_one()
    {
        var (wes, dre, nik) = (Enter("Wes", DialoguePositionSlot.Left), Enter("Dre", DialoguePositionSlot.Left), Enter("Nik", DialoguePositionSlot.Right));
        var clearing = Stage.StartRoutine(Stage.Cast.ClearActorsAt(DialoguePositionSlot.Left, 0.25f, "Wes", default));
        Assert.True(clearing.IsRunning);
        page.Host.Until(() => !clearing.IsRunning);
        Assert.Equal([false, true, false], new[] { wes, dre, nik }.Select(x => x.DialogueTransform!.CurrentPositionInfo.Cleared));
        Stage.Cast.DestroyClearedActors();
        Assert.Equal("Wes Nik", Order);
    }

    [Fact]
    public void An_earlier_line_finds_the_stage_as_it_was()
    {
        var story = """
            == Start
            > BACKGROUND harbour
            > ENTER Wes
            First. @s1
            > BACKGROUND forest
            > SCREEN NOISE boat 0.5 0
            > ENTER Dre
            Second. @s2
            > WAIT 1000
            """;
        Load("Wes");
        Load("Dre");
        view.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("ENTER"), x =>
        {
            Stage.Cast.CurrentActor = Place(x.Command.ValueAt(0)!, DialoguePositionSlot.Center);
            x.Success = true;
        }));
        view.Presenter.Open(StoryCompiler.Compile(story, "Test.story"));
        view.Presenter.StartScript();
        page.Host.Until(() => Stage.Cast.Actors.Count == 2 && Stage.Cast.CurrentActorKey == "Dre");
        page.Run(0.5);
        Assert.Equal("uibg_forest", Stage.Background.BackgroundSprite!.Sprite!.Name);

        view.Screen.HoldsLines = true;
        Assert.True(view.Presenter.StartReplayAtLine("line:s1"));
        page.Run(0.2);
        Assert.Equal(("uibg_harbour", 1), (Stage.Background.BackgroundSprite.Sprite!.Name, Stage.DialogueScene!.GetBackgroundAlpha()));
        Assert.Null(Stage.DialogueScene.Noise!.Profile);
        Assert.Equal("Wes", Stage.Cast.CurrentActor!.ActorKeyName);
        Assert.False(Stage.Cast.TryGetActor<DialogueTransform>("Dre", out _));
        Assert.True(Stage.Cast.TryGetActor<DialogueTransform>("Wes", out var wes) && !wes.CurrentPositionInfo.Cleared);
    }

    private sealed record Word(string CommandName) : IStoryCommandKey
    {
        public string[] Aliases => [];
    }
}
