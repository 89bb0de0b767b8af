using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Motion;

public sealed class AnimatorTests : IDisposable
{
    private const string Door = """
        <animator>
          <bool name="IsOpen"/>
          <trigger name="Knock"/>
          <layer name="Base">
            <state name="Closed"/>
            <state name="Open" length="0.4">
              <key on="Wing" property="Transform.LocalPosition.X" at="0:0 0.4:40"/>
              <call at="0.4" method="Tell" with="open"/>
            </state>
            <state name="Shake" length="0.2">
              <key on="Wing" property="Transform.LocalPosition.X" at="5"/>
              <key on="Bell" property="Active" at="0"/>
              <call method="Tell" with="knock"/>
            </state>
            <move from="Closed" to="Open" when="IsOpen" seconds="0.2"/>
            <move from="Open" to="Closed" when="!IsOpen"/>
            <move to="Shake" when="Knock"/>
            <move from="Shake" to="Closed" exit="1"/>
          </layer>
          <layer name="Light" weight="0.5">
            <state name="Idle" length="0.2" loop="true">
              <key on="Lamp" property="Transform.LocalScale.Y" at="0:1 0.2:3"/>
              <call at="0.1" method="Tell" with="tick"/>
            </state>
          </layer>
        </animator>
        """;

    private readonly Host host = new();
    private readonly SceneObject root;
    private readonly SceneObject wing;
    private readonly SceneObject bell;
    private readonly SceneObject lamp;
    private readonly Animator animator;
    private readonly Listener listener;

    private sealed class Listener : Component
    {
        public List<string> Told { get; } = [];

        [Wired]
        private void Tell(string what) => Told.Add(what);
    }

    public AnimatorTests()
    {
        root = new SceneObject("Door");
        (wing, bell, lamp) = (new("Wing", root.Transform), new("Bell", root.Transform), new("Lamp", root.Transform));
        wing.Transform.LocalPosition = new(100, 7, 0);
        listener = root.AddComponent<Listener>();
        animator = root.AddComponent<Animator>();
        animator.Controller = AnimationLibrary.Read("Door", Door);
    }

    public void Dispose() => host.Dispose();

    private float X => MathF.Round(wing.Transform.LocalPosition.X, 2);

    [Fact]
    public void A_switch_leads_over_in_seconds_and_back_to_what_was_there_before()
    {
        host.Step(0.1);
        Assert.Equal(100, X);
        animator.SetBool("IsOpen", true);
        host.Step(0.1);
        Assert.Equal("Open", animator.GetCurrentState().Name);
        Assert.Equal(100, X);
        host.Step(0.1);
        Assert.Equal(100 + (10 - 100) * 0.5f, X);
        host.Step(0.1);
        Assert.Equal(20, X);
        for (var i = 0; i < 6; i++)
            host.Step(0.1);
        Assert.Equal(40, X);
        Assert.Equal(2, animator.GetCurrentState().NormalizedTime, 3);
        Assert.Equal(["open"], listener.Told.Where(x => x != "tick"));

        animator.SetBool("IsOpen", false);
        host.Step(0.1);
        Assert.Equal((100, 7), (X, wing.Transform.LocalPosition.Y));
    }

    [Fact]
    public void A_trigger_works_once_and_a_state_ends_by_itself()
    {
        animator.SetTrigger("Knock");
        host.Step(0.1);
        Assert.Equal((5, false, false), (X, bell.ActiveSelf, animator.GetBool("Knock")));
        host.Step(0.1);
        host.Step(0.1);
        Assert.Equal(("Closed", 100, true), (animator.GetCurrentState().Name, X, bell.ActiveSelf));
        Assert.Equal(["knock"], listener.Told.Where(x => x != "tick"));
    }

    [Fact]
    public void Upper_layers_cover_by_weight_and_loops_call_in_every_run()
    {
        for (var i = 0; i < 5; i++)
            host.Step(0.1);
        Assert.Equal(1 + (2 - 1) * 0.5f, lamp.Transform.LocalScale.Y, 3);
        Assert.Equal(["tick", "tick", "tick"], listener.Told);
        Assert.Equal(2.5f, animator.GetCurrentState(1).NormalizedTime, 3);
        animator.SetLayerWeight(1, 0);
        host.Step(0.1);
        Assert.Equal((1, 0), (lamp.Transform.LocalScale.Y, animator.GetLayerWeight(7)));
    }

    [Fact]
    public void A_state_can_be_played_by_its_hash_from_its_end_and_is_current_at_once()
    {
        animator.Play(Animator.HashOf("Base.Open"), 0, 1);
        Assert.Equal((Animator.HashOf("Base.Open"), 1), (animator.GetCurrentState().FullPathHash, animator.GetCurrentState().NormalizedTime));
        animator.SetBool("IsOpen", true);
        animator.Update(0);
        Assert.Equal(40, X);

        root.SetActive(false);
        root.SetActive(true);
        Assert.Equal("Closed", animator.GetCurrentState().Name);
        animator.KeepStateOnDisable = true;
        animator.Play("Open");
        root.SetActive(false);
        root.SetActive(true);
        Assert.Equal("Open", animator.GetCurrentState().Name);
    }

    [Theory]
    [InlineData("<animator/>", "no layer")]
    [InlineData("<animator><layer name='A'/></animator>", "'A' has no state")]
    [InlineData("<animator><bool name='Open'/><layer name='A'><state name='B'/>\n<move to='B' when='Opn'/></layer></animator>",
        "line 2): no parameter is called 'Opn', did you mean 'Open'?")]
    [InlineData("<animator><layer name='A'><state name='B'><kye/></state></layer></animator>", "'kye' is neither key")]
    public void Mistakes_in_files_are_named(string text, string expected) =>
        Assert.Contains(expected, Assert.Throws<FormatException>(() => AnimationLibrary.Read("Door", text)).Message);

    [Fact]
    public void What_a_clip_can_not_find_is_told_and_the_rest_moves()
    {
        var log = new List<string>();
        host.LogSink = x => log.Add(x.Message);
        animator.Controller = AnimationLibrary.Read("Door", """
            <animator><layer name="Base"><state name="Open">
              <key on="Wing" property="Transform.LocalPosition.X" at="3"/>
              <key on="Wing" property="Transform.Nonsense" at="3"/>
              <key on="Nobody" property="Active" at="3"/>
            </state></layer></animator>
            """);
        host.Step(0.1);
        Assert.Equal(3, X);
        Assert.Equal(2, log.Count);
    }
}
