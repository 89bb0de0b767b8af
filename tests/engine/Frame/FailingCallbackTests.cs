/*
 * Runs callbacks that fail through input, window changes, ends, layout, text, animators and
 * tweens. Most tests hook up Hear twice: "first" throws after it is recorded, and "second" must
 * still be heard. Expect then compares everything heard so far, in order, and looks for the
 * failure in the log. The list is not cleared within a test, so later expectations repeat the
 * earlier names.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Frame;

/// <summary>A callback that fails is logged, and all others still run, in this frame and in the next.</summary>
public sealed class FailingCallbackTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> log = [];
    private readonly List<string> heard = [];

    /// <summary>
    /// The exception's own message is preferred, so that Expect finds "failed" whatever text is
    /// logged with it.
    /// </summary>
    public FailingCallbackTests() => host.LogSink = x => log.Add(x.Exception?.Message ?? x.Message);

    public void Dispose() => host.Dispose();

    /// <summary>Records the call. The first callback fails.</summary>
    private void Hear(string who)
    {
        // Recorded before the throw, so that the failing callback counts as heard too.
        heard.Add(who);
        if (who == "first")
            throw new InvalidOperationException("failed");
    }

    private sealed class Participant(Action done) : ICanvasParticipant
    {
        public Transform Transform { get; } = new SceneObject("Participant").Transform;
        public void Rebuild(CanvasStep step) { }
        public void LayoutComplete() => done();
        public void GraphicUpdateComplete() { }
    }

    private sealed class Behaviour(Action entered) : StateBehaviour
    {
        public override void OnStateUpdate(Animator animator, AnimatorStateInfo info, int layer) => entered();
    }

    [Fact]
    public void Input()
    {
        host.Part<EventSystem>().Back += () => Hear("first");
        host.Part<EventSystem>().KeyPressed += _ => Hear("second");
        host.Part<InputQueue>().Add(new BackInput());
        host.Part<InputQueue>().Add(new KeyInput(Key.A, IsDown: true));
        ExpectBoth();
        // The first step used up both inputs, so a further one must not deliver them again, not
        // even the one whose callback failed.
        host.Step();
        Assert.Equal(2, heard.Count);
    }

    [Fact]
    public void Whoever_hears_of_the_window()
    {
        host.SuspendedChanged += _ => Hear("first");
        host.SuspendedChanged += _ => Hear("second");
        // Suspend and FitTo call their listeners before they return, so no step is needed here.
        host.Suspend(true);
        Expect("first", "second");

        host.Part<GameScreen>().Resized += () => Hear("first");
        host.Part<GameScreen>().Resized += () => Hear("second");
        host.Part<GameScreen>().FitTo(1080, 1920);
        Expect("first", "second", "first", "second");
    }

    [Fact]
    public void Whoever_hears_of_an_end()
    {
        var item = new SceneObject("Item").AddComponent<Camera>();
        item.DestroyToken.Register(() => Hear("first"));
        // Destroying the object cancels its token at once. The failure of the registered callback
        // must not escape from this call.
        item.SceneObject.DestroyNow();
        host.ExitToken.Register(() => Hear("first"));
        host.Scenes.Unloaded += _ => Hear("second");
        // Disposing cancels the exit token before it unloads the scenes, which gives the expected
        // order. Dispose runs again after the test, so the host must bear a second call.
        host.Dispose();
        Expect("first", "first", "second");
    }

    /// <summary>Threads without a host of their own, such as those that read files.</summary>
    [Fact]
    public void Another_thread()
    {
        // Home is the host that receives messages from threads without one. They are held until
        // its next step, which is why the log is still empty after Join.
        Log.Home = host;
        var thread = new Thread(static () => Log.Error("The file is empty."));
        thread.Start();
        thread.Join();
        Assert.Empty(log);
        host.Step();
        Assert.Contains("The file is empty.", log);
    }

    [Fact]
    public void Layout()
    {
        host.Part<CanvasScheduler>().Register(new Participant(() => Hear("first")));
        host.Part<CanvasScheduler>().Register(new Participant(() => Hear("second")));
        ExpectBoth();
    }

    [Fact]
    public void Text()
    {
        foreach (var name in new[] { "first", "second" })
        {
            var item = new SceneObject(name);
            item.AddComponent<RectTransform>();
            item.AddComponent<Label>().LaidOut += x => Hear(x.Name);
        }
        ExpectBoth();
    }

    [Fact]
    public void Animators()
    {
        foreach (var name in new[] { "first", "second" })
        {
            var state = new AnimationState(new("State", [], []), [new Behaviour(() => Hear(name))]);
            new SceneObject(name).AddComponent<Animator>().Controller = new(name, [], [new("Base", 1, [state], "State", [])]);
        }
        ExpectBoth();
        // States update in every frame, so both names are heard again: a failure does not switch
        // its animator off.
        host.Step();
        Assert.Equal(["first", "second", "first", "second"], heard);
    }

    [Fact]
    public void Tweens()
    {
        // A delay of zero still needs a step to end. The failing callback must neither keep Ended
        // from being raised nor turn the WhenEnded task into a failed one.
        var tween = Tween.Delay(null, 0, () => Hear("first"));
        tween.Ended += () => Hear("second");
        var end = tween.WhenEnded;
        ExpectBoth();
        Assert.True(end.IsCompletedSuccessfully);
    }

    private void ExpectBoth()
    {
        host.Step();
        Expect("first", "second");
    }

    private void Expect(params string[] who)
    {
        Assert.Equal(who, heard);
        Assert.Contains(log, x => x.Contains("failed"));
    }
}
