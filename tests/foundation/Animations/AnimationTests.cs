using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.AnimationsOfViews;

public sealed class AnimationTests : IDisposable
{
    private readonly Host host = new();
    private readonly SceneObject view;
    private readonly CanvasGroup group;

    public AnimationTests()
    {
        view = new("view", SceneObject.Detached("parent").Transform);
        host.Scenes.Active.Add(view);
        group = view.AddComponent<CanvasGroup>();
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_fade_starts_within_the_call_and_ends_exactly()
    {
        var fade = Brindle.Animations.FadeVisualElementAsync(group, 0.2f, 0.7f, 0.1f);
        Assert.Equal(0.2f, group.Alpha);
        host.Step(0.05);
        Assert.Equal(0.45, group.Alpha, 1e-3);
        host.Step(0.06);
        Assert.Equal(0.7f, group.Alpha);
        Assert.True(fade.IsCompletedSuccessfully);
    }

    [Fact]
    public void Cancelled_or_destroyed_ends_quietly_where_it_was()
    {
        using var cancel = new CancellationTokenSource();
        var delayed = Brindle.Animations.FadeVisualElementAsync(group, 0, 1, 1, delay: 1, cancel.Token);
        var fade = Brindle.Animations.FadeVisualElementAsync(group, 1, 0, 1, 0, cancel.Token);
        host.Step(0.1);
        cancel.Cancel();
        host.Step(0.1);
        Assert.True(delayed.IsCompletedSuccessfully && fade.IsCompletedSuccessfully);
        Assert.Equal(0.9, group.Alpha, 1e-3);

        var scale = Brindle.Animations.ScaleVisualElementAsync(view.Rect, Vector3.Zero, Vector3.One, 1);
        view.DestroyNow();
        host.Step(0.1);
        Assert.True(scale.IsCompletedSuccessfully);
    }

    [Fact]
    public void Values_of_no_time_show_their_end()
    {
        var told = new List<object>();
        Assert.True(Brindle.Animations.AnimateAsync(x => told.Add(x), Vector2.Zero, Vector2.One, 0).IsCompleted);
        Assert.Equal([Vector2.One], told);

        var number = Brindle.Animations.AnimateAsync((float x) => told.Add(x), 3, 4, 0);
        Assert.Equal(3f, told[^1]);
        host.Step();
        Assert.Equal(4f, told[^1]);
        Assert.True(number.IsCompleted);
    }
}
