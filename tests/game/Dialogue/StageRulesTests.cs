using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>The stage's measures and choices, without a story.</summary>
public sealed class StageRulesTests : IDisposable
{
    private readonly Host host = new();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(FrameMatch.Expand, 0, 10.8f, 23.4f, 2160, 1440, 0.01625f)]
    [InlineData(FrameMatch.Shrink, 0, 10.8f, 23.4f, 2160, 1440, 0.005f)]
    [InlineData(FrameMatch.MatchWidthOrHeight, 0.5f, 20, 80, 10, 10, 4)]
    [InlineData(FrameMatch.MatchWidthOrHeight, -1, 20, 80, 10, 10, 2)]
    [InlineData(FrameMatch.MatchWidthOrHeight, 7, 20, 80, 10, 10, 8)]
    [InlineData(FrameMatch.Expand, 0, 20, 80, 0, 10, 1)]
    public void Pictures_of_any_shape_are_scaled_to_the_view(
        FrameMatch mode, float match, float width, float height, float pictureWidth, float pictureHeight, float expected) =>
        Assert.Equal(expected, DialogueFrame.CalculateScaleFactor(mode, match, new(width, height), new(pictureWidth, pictureHeight)), 1e-5f);

    [Fact]
    public void A_wide_place_gives_the_cameras_room_and_can_be_held_to_a_side()
    {
        var scene = NewScene();
        var frame = scene.BackgroundFrame!;
        frame.RectTransform.SizeDelta = new(21.6f, 23.4f);
        host.Step();
        Assert.Equal(new Vector2(21.6f, 23.4f), scene.GetConfinerSize());

        frame.AlignRight();
        Assert.Equal((-5.4f, 1), (frame.RectTransform.AnchoredPosition.X, frame.NormalizedPosition(0)));
        Assert.Equal(-16.2f, scene.GetPictureBounds().Min.X, 1e-4f);
        Assert.Equal(5.4f, scene.GetPictureBounds().Max.X, 1e-4f);
        Assert.Throws<ArgumentOutOfRangeException>(() => frame.SetNormalizedAlignment(2, 0));

        scene.ExtendCameraBoundaryOffset = new(100, 0, 0, 50);
        Assert.Equal((new Vector3(-11.8f, -12.2f, 0), new Vector3(10.8f, 11.7f, 0)), (scene.GetConfinerBounds().Min, scene.GetConfinerBounds().Max));
    }

    [Fact]
    public void Two_scenes_have_cameras_of_their_own()
    {
        var (first, second) = (NewScene(), NewScene());
        host.Step();
        Assert.Equal((1, 2), (first.MainCameraBrain!.ChannelMask, second.MainCameraBrain!.ChannelMask));
        Assert.Equal((first.DefaultVirtualCamera, second.DefaultVirtualCamera), (first.MainCameraBrain.Live, second.MainCameraBrain.Live));
    }

    [Fact]
    public void A_quiet_stage_allocates_nothing()
    {
        NewScene();
        host.Run(1);
        // The thread's caches may grow during one of the rounds.
        Assert.Equal(0, Enumerable.Range(0, 3).Min(_ => Garbage()));

        long Garbage()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            host.Run(1);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }

    [Theory]
    [InlineData("Default", 3, 10, -1, -1, 11)]
    [InlineData("Default", 10, 3, -1, 3, 11)]
    [InlineData("First", 3, 10, 11, -1, -1)]
    [InlineData("Nobody", 3, 10, 3, 10, 0)]
    public void The_chosen_camera_stands_above_all_others(string chosen, int first, int second, int firstAfter, int secondAfter, int mainAfter)
    {
        var scene = NewScene();
        var cameras = new[] { ("First", first), ("Second", second) }.Select(x =>
        {
            var camera = new SceneObject(x.Item1, scene.Transform).AddComponent<DialogueCamera>();
            camera.Priority = x.Item2;
            return camera;
        }).ToArray();
        scene.ObjectsManager.SelectCamera(chosen);
        Assert.Equal((firstAfter, secondAfter, mainAfter), (cameras[0].Priority, cameras[1].Priority, scene.DefaultVirtualCamera!.Priority));
    }

    [Fact]
    public void Blends_replace_each_other_and_leave_with_the_scene()
    {
        var scene = NewScene();
        var (brain, own) = (scene.MainCameraBrain!, new CustomBlends { Blends = { new("A", "B", new(BlendStyle.Linear, 1)) } });
        brain.CustomBlends = own;
        scene.CreateCameraBlend(new("*", "Near", new(BlendStyle.Linear, 1)));
        scene.CreateCameraBlend(new("*", "Near", new(BlendStyle.Cut, 0)));
        Assert.Equal(2, brain.CustomBlends.Blends.Count);
        scene.RemoveCameraBlend(new("*", "Near", new(BlendStyle.Linear, 1)));
        Assert.Equal(2, brain.CustomBlends.Blends.Count);
        scene.RemoveCameraBlend(new("*", "Near", new(BlendStyle.Cut, 9)));
        Assert.Equal("A", Assert.Single(brain.CustomBlends.Blends).From);
        Assert.NotSame(own, brain.CustomBlends);
    }

    private DialogueScene NewScene()
    {
        if (!host.Part<TemplateLibrary>().Names.Any())
            ContentFolder.Use(host, ContentFolder.Find());
        return ObjectCopier.Copy(host.Part<TemplateLibrary>().Get("Dialogue/StoryScene"), null).GetComponent<DialogueScene>()!;
    }
}
