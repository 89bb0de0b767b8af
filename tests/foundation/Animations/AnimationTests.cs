/*
 * Checks the timing of Brindle's animations and routines by running a host for chosen times and
 * reading the values in between. The constructor puts a view with a CanvasGroup into the active
 * scene, and most tests animate that group or the view's rectangle. The time that counts is the
 * host's, so an expected value follows from the seconds run so far.
 */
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
        // Half of the 0.1 seconds gives 0.2 + 0.5 * 0.5 = 0.45. The next 0.06 go past the end, and
        // the value still stops at 0.7.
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
        // This one is still waiting out its delay when it is cancelled, so alpha is left to the
        // other fade, which stands at 1 - 0.1 / 0.16 = 0.375.
        var delayed = Brindle.Animations.FadeVisualElementAsync(group, 0, 1, 1, delay: 1, cancel.Token);
        var fade = Brindle.Animations.FadeVisualElementAsync(group, 1, 0, 0.16f, 0, cancel.Token);
        host.Step(0.1);
        cancel.Cancel();
        host.Step(0.1);
        Assert.True(delayed.IsCompletedSuccessfully && fade.IsCompletedSuccessfully);
        Assert.Equal(0.375, group.Alpha, 1e-3);

        var scale = Brindle.Animations.ScaleVisualElementAsync(view.Rect, Vector3.Zero, Vector3.One, 1);
        // Destroying the target ends the animation as cancelling does: the task completes without
        // an exception.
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

        // Unlike the Vector2 above, the number is told its start within the call and its end at
        // the next step.
        var number = Brindle.Animations.AnimateAsync((float x) => told.Add(x), 3, 4, 0);
        Assert.Equal(3f, told[^1]);
        host.Step();
        Assert.Equal(4f, told[^1]);
        Assert.True(number.IsCompleted);
    }

    [Fact]
    public void A_new_view_grows_in_once_the_old_one_has_faded()
    {
        var old = new SceneObject("Old").AddComponent<CanvasGroup>();
        var change = Brindle.Animations.FadeThroughTransition(group, view.Rect, old, null);
        // The new view is hidden and slightly small within the call. It stays hidden at 0.05
        // seconds while the old one fades, is on its way at 0.15 and done by 0.35.
        Assert.Equal((0f, 0.92f), (group.Alpha, view.Rect.LocalScale.X));
        host.Run(0.05);
        Assert.InRange(old.Alpha, 0.01f, 0.99f);
        Assert.Equal(0, group.Alpha);
        host.Run(0.1);
        Assert.Equal(0, old.Alpha);
        Assert.InRange(group.Alpha, 0.01f, 0.99f);
        host.Run(0.2);
        Assert.Equal((1f, 1f, true), (group.Alpha, view.Rect.LocalScale.X, change.IsCompletedSuccessfully));
    }

    [Theory]
    [InlineData(0.5f, 5)]
    [InlineData(1.5f, 10)]
    public void A_number_on_its_way_stands_for_its_goal(float interpolation, float expected)
    {
        // 10 is the goal and 0 the start. Evaluate goes half the way to 5 and holds 1.5 at the
        // goal; the conversion to float ignores the way.
        var number = new FloatAnim(10f, 0f, interpolation);
        Assert.Equal(expected, number.Evaluate());
        Assert.Equal(10f, (float)number);
    }

    [Fact]
    public void Routines_fade_count_and_wait_until_they_are_cancelled()
    {
        var cancel = new RoutineCancellationTokenSource(group);
        cancel.Start();
        var told = new List<float>();
        System.Collections.IEnumerator Steps()
        {
            yield return RoutineAnimations.SimpleCanvasGroupFade(group, 1, 0, 0.1f);
            yield return RoutineAnimations.LinearTween(told.Add, 0, 10, 0.1f);
            yield return new RoutineAnimations.WaitForSeconds(60, cancel.Token);
            group.Alpha = 0.5f;
        }
        group.StartRoutine(Steps());
        host.Step(0.05);
        Assert.Equal(0.5f, group.Alpha, 0.01f);
        host.Run(0.3);
        Assert.Equal((0f, 0f), (group.Alpha, told[0]));
        // The tween may tell a value past its end: one frame of 1/60 second too many gives 10 *
        // 0.11667 / 0.1 = 11.67.
        Assert.InRange(told[^1], 10, 11.7f);
        // Far less than the 60 seconds have passed, so the alpha of 0.5 shows that cancelling ends
        // the wait and lets the routine go on.
        cancel.Cancel();
        host.Run(0.1);
        Assert.Equal(0.5f, group.Alpha);
    }
}
