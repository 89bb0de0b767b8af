/*
 * Checks tweens, held routines and animation curves. Apart from the curves, which are evaluated
 * directly, the tests drive a Host by hand: time moves only through host.Step, mostly by way of
 * Steps in tenths of a second, so expected values follow from the number of steps taken. The Host
 * is a field initialiser and therefore exists before the constructor makes the object that the
 * tweens act on. xunit builds a new instance for each case, so no state carries over.
 */
using System.Collections;
using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Motion;

public sealed class TweenTests : IDisposable
{
    private readonly Host host = new();
    private readonly SceneObject item;

    public TweenTests() => item = new SceneObject("Lamp");

    public void Dispose() => host.Dispose();

    private void Steps(int count)
    {
        for (var i = 0; i < count; i++)
            host.Step(0.1);
    }

    [Fact]
    public void Moves_evenly_from_where_the_object_stands_when_the_delay_is_over()
    {
        var ends = 0;
        // The start value is read when the delay is over, not when the tween is made. After three
        // steps 0.1 s of the 0.5 s has run, starting from 5, which gives 5 + 5 * 0.2 = 6.
        Tween.MoveLocal(item.Transform, new(10, 0, 0), 0.5f).After(0.2f).Then(() => ends++);
        Steps(1);
        item.Transform.LocalPosition = new(5, 0, 0);
        Steps(2);
        Assert.Equal(6, item.Transform.LocalPosition.X, 3);
        Steps(1);
        Assert.Equal((7, 0), (MathF.Round(item.Transform.LocalPosition.X, 3), ends));
        Steps(3);
        Assert.Equal((10, 1), (item.Transform.LocalPosition.X, ends));
        Assert.Equal(0, host.Part<Tweens>().Count);
    }

    [Fact]
    public void What_is_held_waits_with_all_below_it_and_then_goes_on()
    {
        var lamp = new SceneObject("Lamp", item.Transform).AddComponent<Lamp>();
        Tween.MoveLocalX(lamp.Transform, 10, 1);
        var waiting = lamp.StartRoutine(lamp.Wait(1));
        Steps(5);
        // The hold is set on the parent only, yet must stop both the tween and the routine of the
        // child. Twenty steps are two seconds, more than either has left.
        item.IsHeld = true;
        Steps(20);
        Assert.Equal((5, true), (MathF.Round(lamp.Transform.LocalPosition.X, 3), waiting.IsRunning));
        item.IsHeld = false;
        Steps(7);
        Assert.Equal((10, false), (lamp.Transform.LocalPosition.X, waiting.IsRunning));
    }

    private sealed class Lamp : Component
    {
        public IEnumerator Wait(double seconds)
        {
            yield return Pause.Seconds(seconds);
        }
    }

    /// <summary>
    /// Time left over from one pass goes into the next. With 0.25 s a pass, the third step lies
    /// 0.05 s into the second pass: Repeat gives 2, PingPong on its way back gives 10 - 2 = 8. The
    /// final pass stops at its exact end value.
    /// </summary>
    [Theory]
    [InlineData(0, false, "4 8 10")]
    [InlineData(1, false, "4 8 2 6 10")]
    [InlineData(1, true, "4 8 8 4 0")]
    [InlineData(2, true, "4 8 8 4 0 4 8 10")]
    public void Repeats_and_goes_back(int repeats, bool pingPong, string expected)
    {
        var values = new List<float>();
        var tween = Tween.Value(item, 0, 10, 0.25f, x => values.Add(MathF.Round(x, 3)));
        _ = pingPong ? tween.PingPong(repeats) : tween.Repeat(repeats);
        Steps(12);
        Assert.Equal(expected, string.Join(' ', values));
    }

    [Theory]
    [InlineData("end")]
    [InlineData("cancel")]
    [InlineData("cancel all")]
    [InlineData("destroy")]
    [InlineData("failure")]
    [InlineData("quit")]
    public void Whoever_awaits_is_released_and_only_a_real_end_is_told_as_one(string how)
    {
        var log = new List<string>();
        host.LogSink = x => log.Add(x.Message);
        var isOver = false;
        var completed = false;
        // Assigning to the discard makes the conditional with its throw a valid lambda body. The
        // first step already yields a value above 0, so "failure" throws there.
        var tween = Tween.Value(item, 0, 1, 0.3f, x => _ = how == "failure" && x > 0 ? throw new InvalidOperationException() : x).Then(() => completed = true);
        async Task Await()
        {
            await tween.WhenEnded;
            isOver = true;
        }
        Await().Forget();
        Steps(1);

        switch (how)
        {
            case "cancel": tween.Cancel(); break;
            case "cancel all": Tween.CancelAll(item); break;
            case "destroy": item.DestroyNow(); break;
            case "quit": host.Dispose(); break;
        }
        // After Dispose no step follows, so the release must happen within Dispose itself.
        if (how != "quit")
            Steps(4);
        Assert.Equal((true, false, how == "end"), (isOver, tween.IsRunning, completed));
        Assert.Equal(how == "failure" ? 1 : 0, log.Count);
    }

    [Fact]
    public void A_path_is_followed_at_an_even_pace_and_ends_at_its_last_point()
    {
        // The legs are 100 and 10 long, so an even pace covers about 11 a step. Equal time for
        // each leg would give 20 and then 2, far outside the allowed spread.
        Vector3[] points = [Vector3.Zero, new(100, 0, 0), new(100, 10, 0)];
        Tween.Along(item.Transform, points, 1).Ease("Linear");
        var places = new List<Vector3> { item.Transform.LocalPosition };
        for (var i = 0; i < 10; i++)
        {
            host.Step(0.1);
            places.Add(item.Transform.LocalPosition);
        }
        Assert.Equal((points[0], points[2]), (places[0], places[^1]));
        var ways = places.Zip(places.Skip(1), Vector3.Distance).ToArray();
        Assert.InRange(ways.Max() - ways.Min(), 0, 2.5f);
    }

    [Fact]
    public void Curves_are_read_from_text_and_mistakes_are_named()
    {
        var curve = AnimationCurve.Parse("0:0 OutCubic 1:10 Hold 2:4");
        // OutCubic at half time gives 1 - 0.5³ = 0.875, hence 8.75. Hold keeps 10 until the next
        // key is reached, and times outside the keys take the nearest end value.
        Assert.Equal([0, 8.75f, 10, 10, 4, 4], new float[] { -1, 0.5f, 1, 1.9f, 2, 9 }.Select(curve.Evaluate));
        Assert.Equal(3, AnimationCurve.Parse("3").Evaluate(7));
        // The input holds only the misspelt name, so the message must offer the correct one.
        Assert.Contains("OutCubic", Assert.Throws<FormatException>(() => AnimationCurve.Parse("0:0 OutCubik 1:1")).Message);
        Assert.Throws<FormatException>(() => AnimationCurve.Parse("1:0 0:1"));
    }
}
