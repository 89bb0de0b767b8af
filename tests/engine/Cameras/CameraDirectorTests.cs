using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Cameras;

public sealed class CameraDirectorTests : IDisposable
{
    private readonly Host host = new();
    private readonly CameraBrain brain;

    public CameraDirectorTests()
    {
        brain = new SceneObject("Output").AddComponent<Camera>().SceneObject.AddComponent<CameraBrain>();
        brain.OutputCamera!.Aspect = 0.5f;
        brain.DefaultBlend = new(BlendStyle.Linear, 1);
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_highest_priority_is_shown_and_of_equals_the_one_that_came_last()
    {
        var (first, second, foreign) = (Shot("First", 0), Shot("Second", 0), Shot("Foreign", 0));
        (foreign.Priority, foreign.Channel, brain.ChannelMask) = (50, 2, 1);
        host.Step();
        Assert.Same(second, brain.Live);

        first.Priority = 3;
        host.Step();
        Assert.Same(first, brain.Live);

        first.IsPriorityEnabled = false;
        host.Step();
        Assert.Same(second, brain.Live);
        second.SceneObject.SetActive(false);
        host.Step();
        Assert.Same(first, brain.Live);
    }

    [Fact]
    public void A_change_blends_and_one_on_the_way_goes_on_from_the_picture_reached()
    {
        var (_, second, third) = (Shot("First", 0, size: 4), Shot("Second", 10, -1, size: 8), Shot("Third", 100, -1));
        host.Step();
        Assert.Equal((0, 4), (X, brain.OutputCamera!.OrthographicSize));

        second.Priority = 1;
        host.Step();
        host.Run(0.5);
        Assert.Equal(5, X, 1e-3f);
        Assert.Equal(6, brain.OutputCamera.OrthographicSize, 1e-3f);

        third.Priority = 2;
        host.Step();
        Assert.Equal(5, X, 1e-3f);
        host.Run(0.5);
        Assert.Equal(52.5f, X, 0.1f);
        host.Run(0.6);
        Assert.Equal((100, false), (X, brain.IsBlending));
    }

    [Theory]
    [InlineData("First", "Second", true)]
    [InlineData(CustomBlends.AnyCamera, "Second", true)]
    [InlineData("First", CustomBlends.AnyCamera, true)]
    [InlineData("Second", "First", false)]
    public void Custom_blends_go_before_the_usual_one(string from, string to, bool fits)
    {
        var (_, second) = (Shot("First", 0), Shot("Second", 10, -1));
        brain.CustomBlends = new() { Blends = { new(from, to, new(BlendStyle.Cut, 0)) } };
        host.Step();
        second.Priority = 1;
        host.Step();
        Assert.Equal(fits ? 10 : 0, X, 0.2f);
    }

    [Fact]
    public void A_followed_object_takes_its_place_in_the_picture()
    {
        var shot = Shot("Shot", 0);
        var composer = shot.SceneObject.AddComponent<PositionComposer>();
        var target = new SceneObject("Target").Transform;
        (shot.Follow, target.Position, composer.ScreenPosition) = (target, new(20, 0, 0), new(0.25f, 0));
        host.Step();
        // 10 units high, 5 wide: a quarter of the width to the right of the middle.
        Assert.Equal(18.75f, X, 1e-4f);

        target.Position = new(22, 0, 0);
        host.Run(0.5);
        Assert.InRange(X, 20.4f, 20.7f);
        host.Run(2);
        Assert.Equal(20.75f, X, 1e-2f);

        target.Position = new(0, 0, 0);
        shot.PreviousStateValid = false;
        host.Step();
        Assert.Equal(-1.25f, X, 1e-4f);
    }

    [Fact]
    public void A_group_stands_amid_its_members_by_their_weights()
    {
        var group = new SceneObject("Group").AddComponent<TargetGroup>();
        foreach (var (x, weight) in new[] { (-4f, 1f), (0f, 0f), (4f, 3f) })
        {
            var member = new SceneObject("Member").Transform;
            member.Position = new(x, 0, 0);
            group.AddMember(member, weight, 1);
        }
        host.Step();
        Assert.Equal(2, group.Transform.Position.X);
        group.PositionMode = GroupPosition.GroupCenter;
        host.Step();
        Assert.Equal(0, group.Transform.Position.X);
        foreach (var member in group.Members)
            member.Weight = 0;
        group.Transform.Position = new(9, 0, 0);
        host.Step();
        Assert.Equal(9, group.Transform.Position.X);
    }

    [Fact]
    public void Noise_and_impulses_move_the_picture_within_their_reach_and_leave_the_camera_where_it_stands()
    {
        var shot = Shot("Shot", 0);
        var noise = shot.SceneObject.AddComponent<CameraNoise>();
        noise.Profile = new("Ship", [new(new(2, 1), default, default), new(new(7, 0.5f), default, default)]);
        var (least, most) = (0f, 0f);
        for (var i = 0; i < 300; i++)
        {
            host.Step();
            (least, most) = (Math.Min(least, X), Math.Max(most, X));
        }
        Assert.InRange(most - least, 0.5f, 1.5f);
        Assert.InRange(most, 0, noise.Profile.Reach.X);
        Assert.Equal(0, shot.Transform.Position.X);

        noise.Profile = null;
        shot.SceneObject.AddComponent<ImpulseListener>();
        var source = new SceneObject("Knock").AddComponent<ImpulseSource>();
        (source.Direction, source.ImpulseDuration) = (new(2, 0), 0.3f);
        source.Generate(2);
        host.Step();
        Assert.NotEqual(0, X);
        host.Run(0.3);
        Assert.Equal(0, X);
    }

    [Fact]
    public void Zoom_and_roll_are_applied_last()
    {
        var recomposer = Shot("Shot", 0).SceneObject.AddComponent<Recomposer>();
        (recomposer.ZoomScale, recomposer.Dutch) = (0.5f, 90);
        host.Step();
        Assert.Equal(2.5f, brain.OutputCamera!.OrthographicSize);
        Assert.Equal(1, brain.OutputCamera.Transform.Right.Y, 1e-4f);
    }

    private float X => brain.OutputCamera!.Transform.Position.X;

    private static VirtualCamera Shot(string name, float x, int priority = 0, float size = 5)
    {
        var shot = new SceneObject(name).AddComponent<VirtualCamera>();
        shot.Transform.Position = new(x, 0, -10);
        (shot.Priority, shot.Lens) = (priority, shot.Lens with { OrthographicSize = size });
        return shot;
    }
}
