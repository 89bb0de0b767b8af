/*
 * Pins down when components are created, enabled, started, updated, disabled and destroyed, and
 * how transforms and rects react to changes. Witness components write each callback they receive
 * into one shared list, and the tests compare that list, joined by Take, with the expected order.
 * Family builds a detached parent and child, which stay silent until they are added to the active
 * scene. Meddler runs delegates inside its callbacks to change the hierarchy while it is being
 * walked. Starts, updates and delayed destruction happen in host.Step, while switching and
 * DestroyNow act at once.
 */
using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Objects;

public sealed class LifeCycleTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> told = [];

    public LifeCycleTests() => Witness.Told = told;

    public void Dispose() => host.Dispose();

    public sealed class Witness : Component
    {
        /// <summary>
        /// Static because AddComponent creates the component and leaves no way to hand it a list;
        /// one per thread keeps tests running in parallel from writing into each other's list.
        /// </summary>
        [ThreadStatic] public static List<string>? Told;
        [Authored] public string Fails = "";

        protected override void OnCreated() => Tell("created");
        protected override void OnEnabled() => Tell("enabled");
        protected override void OnStarted() => Tell("started");
        protected override void OnUpdate() => Tell("update");
        protected override void OnDisabled() => Tell("disabled");
        protected override void OnDestroyed() => Tell($"destroyed below {Transform.Parent?.Name}");
        protected override void OnRectChanged() => Tell($"size {SceneObject.Rect.Width}");

        private void Tell(string what)
        {
            // Recorded before the throw, so a failing callback still appears in the order.
            Told!.Add($"{Name} {what}");
            if (Fails == what)
                throw new InvalidOperationException("as asked");
        }
    }

    private SceneObject Family(string parentFails = "")
    {
        var parent = SceneObject.Detached("parent");
        parent.AddComponent<Witness>().Fails = parentFails;
        var child = SceneObject.Detached("child");
        child.AddComponent<Witness>();
        child.Transform.SetParent(parent.Transform, false);
        return parent;
    }

    /// <summary>
    /// Empties the list as well, so each check sees only what was told since the last one.
    /// </summary>
    private string Take()
    {
        var all = string.Join(", ", told);
        told.Clear();
        return all;
    }

    [Theory]
    [InlineData("")]
    [InlineData("created")]
    [InlineData("enabled")]
    public void One_activation_creates_all_then_enables_all_then_starts_all(string fails)
    {
        var logged = new List<LogEntry>();
        host.LogSink = logged.Add;
        var parent = Family(fails);
        Assert.Equal("", Take());

        host.Scenes.Active.Add(parent);
        Assert.Equal("parent created, child created, parent enabled, child enabled", Take());
        host.Step();
        Assert.Equal("parent started, child started, parent update, child update", Take());
        // An exception in one callback is logged once and holds up neither the child nor the later
        // callbacks of the same component; the order is identical in the three cases.
        Assert.Equal(fails == "" ? 0 : 1, logged.Count);

        parent.SetActive(false);
        parent.SetActive(true);
        host.Step();
        // There is no second "started": switching off and on repeats enabling, but starting
        // happens once in a component's life.
        Assert.Equal("parent disabled, child disabled, parent enabled, child enabled, parent update, child update", Take());
    }

    [Fact]
    public void A_destroyed_object_is_gone_for_everybody()
    {
        var parent = Family();
        host.Scenes.Active.Add(parent);
        var child = parent.Transform.GetChild(0).SceneObject;
        var witness = child.GetComponent<Witness>()!;
        var token = witness.DestroyToken;
        told.Clear();

        child.Destroy();
        // The comparison operators treat a destroyed object as null, so Assert.True with an
        // operator is used; Assert.NotNull would look only at the reference. Destroy takes effect
        // during the next step, after the child has still been started and updated.
        Assert.True(child != null);
        host.Step();

        // The parent's entries are cut out to leave the child's own sequence. The last one shows
        // that the link to the parent still exists during OnDestroyed.
        Assert.Equal("child started, child update, child disabled, child destroyed below parent",
            Take().Replace("parent started, ", "").Replace("parent update, ", ""));
        Assert.True(child == null);
        Assert.True(witness == null);
        // The cast bypasses the operator: the reference itself is not null, and Live turns it into
        // a real null.
        Assert.Null(((object)witness!).Live());
        Assert.True(token.IsCancellationRequested);
        Assert.Equal(0, parent.Transform.ChildCount);
        Assert.Throws<InvalidOperationException>(() => host.Scenes.Active.Add(child!));
        Assert.Throws<InvalidOperationException>(parent.Transform.Destroy);
    }

    private sealed class Meddler : Component
    {
        public Action? AtCreation, AtUpdate, AtEnd;
        protected override void OnCreated() => AtCreation?.Invoke();
        protected override void OnUpdate() => AtUpdate?.Invoke();
        /// <summary>
        /// Both ending callbacks run AtEnd, so a DestroyNow placed there is called again while the
        /// destruction is already under way.
        /// </summary>
        protected override void OnDisabled() => AtEnd?.Invoke();
        protected override void OnDestroyed() => AtEnd?.Invoke();
    }

    /// <summary>
    /// Its order places it ahead of Meddler. Added in the middle of an update, it shifts the
    /// sequence being walked, and Meddler must still be updated only once in that step.
    /// </summary>
    [ExecutionOrder(-1)]
    private sealed class Early : Component
    {
        protected override void OnUpdate() { }
    }

    [Fact]
    public void Callbacks_may_switch_destroy_and_add_what_is_being_told()
    {
        var parent = SceneObject.Detached("parent");
        var meddler = parent.AddComponent<Meddler>();
        // Family's root is itself named "parent", so in the expected text "parent" is this inner
        // object and "child" the one below it. The outer object carries no Witness and tells
        // nothing.
        var child = Family();
        child.Transform.SetParent(parent.Transform, false);
        // Switched off before its turn comes, the inner family isn't even created, hence the empty
        // list.
        meddler.AtCreation = () => child.SetActive(false);
        host.Scenes.Active.Add(parent);
        Assert.Equal("", Take());

        var updates = 0;
        meddler.AtUpdate = () =>
        {
            if (updates++ == 0)
                parent.AddComponent<Early>();
        };
        host.Step();
        Assert.Equal(1, updates);

        child.SetActive(true);
        Take();
        meddler.AtEnd = parent.DestroyNow;
        parent.SetActive(false);
        // Destruction goes from the deepest object upwards, and each is told once despite the
        // nested calls.
        Assert.Equal("child disabled, child destroyed below parent, parent disabled, parent destroyed below parent", Take());
        Assert.Empty(host.Scenes.Active.Roots);
    }

    [Fact]
    public void Whoever_clears_the_moved_flag_hears_of_the_next_move_of_an_ancestor()
    {
        var parent = new SceneObject("parent");
        var child = new SceneObject("child", parent.Transform).Transform;
        // The second round matters: nothing reads the world position in between, so a parent that
        // still counts as changed from the first move must nevertheless pass on the second.
        for (var x = 1; x < 3; x++)
        {
            child.HasChanged = false;
            parent.Transform.LocalPosition = new(x, 0, 0);
            Assert.True(child.HasChanged);
        }
    }

    [Fact]
    public void A_resize_tells_each_stretched_rect_once_and_reads_are_right_at_once()
    {
        var parent = Family();
        host.Scenes.Active.Add(parent);
        var child = parent.Transform.GetChild(0).SceneObject.Rect;
        child.Stretch(left: 10, right: 20);
        told.Clear();

        parent.Rect.SizeDelta = new(300, 50);
        // The margins take 10 + 20 from 300, leaving 270. The parent's left edge lies at -150, so
        // the child's lies at -140; after the move by 1000 it is at 860.
        Assert.Equal("parent size 300, child size 270", Take());
        Assert.Equal(new Vector2(270, 50), child.Size);
        Assert.Equal(-140, child.TransformPoint(new(child.Rect.X, 0, 0)).X);

        parent.Rect.SizeDelta = new(300, 50);
        parent.Rect.AnchoredPosition = new(1000, 0);
        // Setting an equal size or only moving tells nobody, as no size has changed.
        Assert.Equal("", Take());
        Assert.Equal(860, child.TransformPoint(new(child.Rect.X, 0, 0)).X);

        host.LogSink = _ => told.Add("refused");
        // A size that is not a number is logged and dropped, and the former width stays.
        parent.Rect.SizeDelta = new(float.NaN, 1);
        Assert.Equal("refused", Take());
        Assert.Equal(300, parent.Rect.Width);
    }

    [Fact]
    public void Moving_to_another_parent_keeps_the_place_in_the_world_on_request()
    {
        var a = new SceneObject("a", null);
        a.Transform.LocalPosition = new(10, 0, 0);
        a.Transform.LocalEulerAngles = new(0, 0, 90);
        a.Transform.LocalScale = new(2, 2, 1);
        var b = new SceneObject("b", null);
        b.Transform.Position = new(1, 2, 3);

        b.Transform.SetParent(a.Transform, worldPositionStays: true);
        Assert.True(Vector3.Distance(new(1, 2, 3), b.Transform.Position) < 1e-4);
        // Under a parent turned by 90 and scaled by 2, keeping the place in the world needs a
        // local turn of -90, given as 270, and a scale of 0.5.
        Assert.Equal(270, b.Transform.LocalEulerAngles.Z, 1e-3);
        Assert.Equal(0.5f, b.Transform.LocalScale.X, 1e-5);

        // A scale of 0 flattens the parent and leaves its matrix without an inverse. The point
        // lies in the remaining plane, so going there and back must still return it.
        a.Transform.LocalScale = new(2, 2, 0);
        Assert.True(Vector3.Distance(new(1, 2, 0), a.Transform.TransformPoint(a.Transform.InverseTransformPoint(new(1, 2, 0)))) < 1e-4);

        // b is below a at this point, so this would close a circle.
        Assert.Throws<InvalidOperationException>(() => a.Transform.SetParent(b.Transform));
        b.Transform.SetParent(null, worldPositionStays: false);
        Assert.Contains(b, host.Scenes.Active.Roots);
    }
}
