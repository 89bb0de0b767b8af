/*
 * Checks property bindings from the path text to the value a widget is told. The constructor puts
 * a Shop, the observable source, into a fresh host, and Bind places a Widget below it that records
 * each value and collection change. Tests then alter the models (Person, Hero, the goods) and
 * compare the records, or ask BindingUtility and the binding's handle directly. The log collects
 * what the engine reports, so a test can also demand silence or one certain message. The later
 * tests leave widgets aside and check value conversion, task properties, deferred notifications
 * and the change hooks of components.
 */
using System.Collections.Specialized;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Bindings;

public sealed class BindingTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so host, log and shop are never
    /// shared between tests.
    /// </summary>
    private readonly Host host = new();
    private readonly List<string> log = [];
    private readonly Shop shop;

    /// <summary>
    /// The sink is set before the Shop is created, so that whatever is logged while the scene is
    /// built lands in the log as well.
    /// </summary>
    public BindingTests()
    {
        host.LogSink = x => log.Add($"{x.Message} {x.Exception?.Message}");
        shop = new SceneObject("Shop").AddComponent<Shop>();
    }

    public void Dispose() => host.Dispose();

    private class Person : ObservableObject
    {
        private string name = "";
        private int level;
        private Person? friend;

        /// <summary>
        /// Counts the calls of the Level getter, also those that come through Title and Broken,
        /// since both read the property and not the field.
        /// </summary>
        public int Reads;
        public string Name { get => name; set => SetProperty(ref name, value); }
        public int Level { get { Reads++; return level; } set => SetProperty(ref level, value); }
        public Person? Friend { get => friend; set => SetProperty(ref friend, value); }
        public string Title() => $"{Name} the {Level}th";
        /// <summary>
        /// Nothing announces a change of Broken itself. A test that alters Level must call
        /// Tell(null) afterwards to have it read again.
        /// </summary>
        public string Broken => Level > 1 ? throw new InvalidOperationException("no such level") : "fine";
        /// <summary>
        /// Announces a change without making one. By convention a null name means that all
        /// properties may have changed.
        /// </summary>
        public void Tell(string? property) => OnPropertyChanged(property);
    }

    private sealed class Hero : Person
    {
        /// <summary>
        /// Exists on Hero only, so a path that ends here has a value or none depending on the class
        /// of the present owner.
        /// </summary>
        public string Deed => "Fetched the milk";

        /// <summary>Hides the base's member of another type.</summary>
        public new int Title() => 7;
    }

    private sealed class Shop : ObservableComponent
    {
        private Person? owner;
        private ListModel<string>? goods;

        public Person? Owner { get => owner; set => SetProperty(ref owner, value); }
        public ListModel<string>? Goods { get => goods; set => SetProperty(ref goods, value); }
        /// <summary>
        /// The second key contains the dot that otherwise separates path members, so it is found
        /// only if quoted keys are kept whole.
        /// </summary>
        public Dictionary<string, int> Prices { get; } = new() { ["Milk"] = 3, ["A.B"] = 4 };
    }

    /// <summary>Records everything that its binding reports.</summary>
    private class Widget : Component
    {
        /// <summary>
        /// Asks for object, so values arrive unconverted and a test can tell the number 7 from the
        /// text "7".
        /// </summary>
        public readonly PropertyBindingReference<object> Value = new();
        /// <summary>
        /// Holds the values in the order they were told, including the one told on binding. Repeats
        /// are kept, so the length matters as much as the content.
        /// </summary>
        public readonly List<object?> Shown = [];
        public readonly List<NotifyCollectionChangedAction> Changes = [];
        /// <summary>
        /// Runs inside the notification but after the value is recorded, so a reaction that throws
        /// or changes the model cannot lose the entry.
        /// </summary>
        public Action<object?>? Doing;

        /// <summary>
        /// The callbacks are attached once and outlive every Unbind, so a widget that is enabled
        /// again goes on filling the same lists.
        /// </summary>
        protected override void OnCreated()
        {
            Value.OnValueChanged += x =>
            {
                Shown.Add(x);
                Doing?.Invoke(x);
            };
            Value.OnCollectionChanged += x => Changes.Add(x.Action);
        }

        protected override void OnEnabled() => Value.Bind(this);

        protected override void OnDisabled() => Value.Unbind();
    }

    /// <summary>
    /// Puts a new widget under the given component, or under the shop if none is given, and binds
    /// it there. The path becomes part of the object's name, which the log test looks for. The path
    /// is known only after AddComponent, hence the explicit Bind here.
    /// </summary>
    private Widget Bind(string path, Component? below = null)
    {
        var widget = new SceneObject($"Shows {path}", (below ?? shop).Transform).AddComponent<Widget>();
        widget.Value.Binding = path;
        widget.Value.Bind(widget);
        return widget;
    }

    /// <summary>
    /// Throws on an empty list, so a widget that was never told anything fails the test instead of
    /// passing as null.
    /// </summary>
    private static object? Last(Widget widget) => widget.Shown[^1];

    [Fact]
    public void Widgets_follow_a_path_through_objects_that_come_go_and_change_their_class()
    {
        var name = Bind("Owner.Name");
        var friend = Bind("Owner.Friend.Name");
        var title = Bind("Owner.Title");
        var deed = Bind("Owner.Deed");
        // The shop has no owner yet. A path that breaks off at null still tells the widget null at
        // once.
        Assert.Equal([null, null, null, null], new[] { name, friend, title, deed }.Select(Last));

        // One assignment must update all four paths. Title is a method and gets called, while Deed
        // is missing on a plain Person and gives null.
        shop.Owner = new() { Name = "Wes", Level = 4, Friend = new() { Name = "Ada" } };
        Assert.Equal(["Wes", "Ada", "Wes the 4th", null], new[] { name, friend, title, deed }.Select(Last));

        // First a member changes deep in the path, then the object that holds it is replaced. Both
        // must reach the widget, which adds "Ida" and "Eve" to the null and "Ada" it had.
        shop.Owner.Friend.Name = "Ida";
        shop.Owner.Friend = new() { Name = "Eve" };
        Assert.Equal([null, "Ada", "Ida", "Eve"], friend.Shown);

        var former = shop.Owner;
        // Hero has its own Title that returns an int, so the result 7 shows that members are
        // looked up on the class of the new object and not kept from the former one.
        shop.Owner = new Hero { Name = "Kim" };
        Assert.Equal(["Kim", null, 7, "Fetched the milk"], new[] { name, friend, title, deed }.Select(Last));

        // The former owner is still alive and still announces changes, but the binding must have
        // stopped listening to it.
        former.Name = "nobody looks";
        shop.Owner = new() { Name = "Lee" };
        Assert.Equal(["Lee", null, "Lee the 0th", null], new[] { name, friend, title, deed }.Select(Last));
        Assert.DoesNotContain("nobody looks", name.Shown);
        Assert.Empty(log);
    }

    [Fact]
    public void Only_what_a_live_widget_uses_is_read()
    {
        var person = new Person { Level = 3 };
        shop.Owner = person;
        var widget = Bind("Owner.Level");
        // Taken after binding, so the reads that binding itself needs do not count.
        var reads = person.Reads;

        person.Name = "Wes";
        Assert.Equal(reads, person.Reads);
        // One change costs exactly one read. The change of Name before it cost none, as the path
        // does not use Name.
        person.Level = 4;
        Assert.Equal(reads + 1, person.Reads);

        // Deactivating the object runs OnDisabled, which unbinds. From then on neither a new level
        // nor a swapped owner may call the getter.
        widget.SceneObject.SetActive(false);
        reads = person.Reads;
        person.Level = 5;
        shop.Owner = null;
        shop.Owner = person;
        Assert.Equal(reads, person.Reads);

        // Enabling binds again and fetches the present value, so the level set in the meantime is
        // not lost.
        widget.SceneObject.SetActive(true);
        Assert.Equal(5, Last(widget));
    }

    [Fact]
    public void Numbers_are_told_anew_and_equal_texts_are_not()
    {
        shop.Owner = new() { Name = "Wes", Level = 3 };
        var level = Bind("Owner.Level");
        var name = Bind("Owner.Name");

        // No value changes in these three calls. Level is told on binding, for its own name and
        // for null, which makes three times 3. Name is announced twice too, but its text equals
        // the last one told and is held back.
        shop.Owner.Tell(nameof(Person.Level));
        shop.Owner.Tell(nameof(Person.Name));
        shop.Owner.Tell(null);

        Assert.Equal([3, 3, 3], level.Shown);
        Assert.Equal(["Wes"], name.Shown);
    }

    /// <summary>
    /// The word "unbound" stands for IsBound being false, because null is a proper result: Goods[5]
    /// lies beyond the two items and gives null on a binding that holds. The source may stand
    /// before or after the path, with a colon or an equals sign, and a type and a place can be
    /// combined. A binding without a path does not bind.
    /// </summary>
    [Theory]
    [InlineData("Goods[1]", "tea")]
    [InlineData("Goods[5]", null)]
    [InlineData("Goods.Count", 2)]
    [InlineData("Prices[\"Milk\"]", 3)]
    [InlineData("Prices[\"A.B\"]", 4)]
    [InlineData("Prices[\"Gold\"]", null)]
    [InlineData("Owner.Nothing.There", null)]
    [InlineData("Source: Shop, Goods[0]", "milk")]
    [InlineData("Source = root , Goods[0]", "milk")]
    [InlineData("Goods[0], Source: ObservableComponent, Source: Root", "milk")]
    [InlineData("Goods[0], Source: Person", "unbound")]
    [InlineData("Goods[0], Source: Children", "unbound")]
    [InlineData("Source: Shop", "unbound")]
    [InlineData("", "unbound")]
    public void A_binding_names_members_items_keys_and_its_source(string binding, object? expected)
    {
        shop.Goods = ["milk", "tea"];
        shop.Owner = new();
        var widget = Bind(binding);
        Assert.Equal(expected, widget.Value.IsBound ? Last(widget) : "unbound");
        // Only a missing member and a source that is not found by its type name are logged, once
        // each. An index out of range, an absent key, Source: Children and an absent path stay
        // silent.
        Assert.Equal(binding.Contains("Nothing") || binding.Contains("Person") ? 1 : 0, log.Count);
    }

    /// <summary>
    /// Covers an empty member, an index that is neither a number nor quoted, a negative index, an
    /// open quote, text right after a bracket and a leading dot. The message must repeat the path
    /// so that its author can find it.
    /// </summary>
    [Theory]
    [InlineData("A..B")]
    [InlineData("A[x]")]
    [InlineData("A[-1]")]
    [InlineData("A[\"x]")]
    [InlineData("A[0]B")]
    [InlineData(".A")]
    public void A_malformed_path_is_refused_by_name(string path) =>
        Assert.Contains(path, Assert.Throws<FormatException>(() => Bind(path)).Message);

    [Fact]
    public void The_nearest_source_wins_unless_another_one_is_named()
    {
        shop.Owner = new() { Name = "outer" };
        // The inner shop sits below the outer one, so a widget under it has two sources to choose
        // from.
        var inner = new SceneObject("Inner", shop.Transform).AddComponent<Shop>();
        inner.Owner = new() { Name = "inner" };

        Assert.Equal("inner", Last(Bind("Owner.Name", inner)));
        Assert.Equal("outer", Last(Bind("Owner.Name, Source: Root", inner)));
        // This widget shares its object with the inner shop. Parents starts above that object, so
        // the inner shop is passed over.
        var own = inner.SceneObject.AddComponent<Widget>();
        own.Value.Binding = "Owner.Name, Source: Parents";
        own.Value.Bind(own);
        Assert.Equal("outer", Last(own));

        // Both successful searches append to this one list, which is why it ends up holding the
        // shop twice. The search for ancestors finds nothing, though the one for the parent does.
        var found = new List<IBindingSourceProvider>();
        Assert.True(BindingUtility.TryTraverseParent(own.Transform, nameof(ObservableComponent), found));
        Assert.False(BindingUtility.TryTraverseAncestor(own.Transform, null, []));
        Assert.True(BindingUtility.TryTraverseRoot(own.Transform, null, found));
        Assert.Equal([shop, shop], found);
        // The predicate refuses the inner shop, and the search goes on to the outer one instead of
        // giving up.
        Assert.True(BindingUtility.TryGetBindingDataContextProviderByPredicate(own.Transform, SourceType.Local,
            x => !ReferenceEquals(x, inner), out var accepted));
        Assert.Same(shop, accepted);
    }

    [Fact]
    public void One_failing_getter_or_widget_harms_no_other_and_not_the_setter()
    {
        // Level 1 is the highest at which Broken still answers, so the widget starts with "fine".
        var person = new Person { Name = "Wes", Level = 1 };
        shop.Owner = person;
        var broken = Bind("Owner.Broken");
        var angry = Bind("Owner.Name");
        // Bound after the angry widget to the same property, so it shows whether an exception in
        // one observer keeps the next from being told.
        var name = Bind("Owner.Name");
        angry.Doing = _ => throw new InvalidOperationException("don't like it");

        // Level alone does not touch Broken. Tell(null) has it read again, the getter throws, and
        // the widget is told null while the error goes to the log. Setting Name must not throw
        // either, although angry does.
        person.Level = 2;
        person.Tell(null);
        person.Name = "Kim";
        Assert.Equal(["fine", null], broken.Shown);
        Assert.Equal("Kim", Last(name));
        Assert.Contains(log, x => x.Contains("Owner.Broken") && x.Contains("no such level"));
        Assert.Contains(log, x => x.Contains("Shows Owner.Name") && x.Contains("don't like it"));

        // A getter that failed once is not given up: as soon as it answers again, its value is
        // told.
        person.Level = 0;
        person.Tell(null);
        Assert.Equal("fine", Last(broken));
    }

    [Fact]
    public void Observers_may_bind_unbind_and_change_values_while_they_are_told()
    {
        shop.Owner = new() { Name = "a" };
        shop.Goods = [];
        var first = Bind("Owner.Name");
        var second = Bind("Owner.Name");
        var third = Bind("Owner.Name");
        // Setting "b" tells first, which unbinds second before its turn and sets "c" within the
        // running notification. Second therefore keeps only "a", and third must end on "c" and not
        // on a stale "b".
        first.Doing = x =>
        {
            second.Value.Unbind();
            if (x is "b")
                shop.Owner.Name = "c";
        };
        shop.Owner.Name = "b";
        Assert.Equal(["a"], second.Shown);
        Assert.Equal("c", Last(first));
        Assert.Equal("c", Last(third));

        var list = Bind("Goods");
        var other = Bind("Goods");
        // One observer adds bindings to the list while its change is being told, the other drops
        // its own. So list hears both additions and other only the first.
        list.Value.OnCollectionChanged += _ => Bind("Goods");
        other.Value.OnCollectionChanged += _ => other.Value.Unbind();
        shop.Goods.Add("milk");
        shop.Goods.Add("tea");
        Assert.Equal([NotifyCollectionChangedAction.Add, NotifyCollectionChangedAction.Add], list.Changes);
        Assert.Single(other.Changes);

        // The reaction alters the new list while it is still being announced. The widget bound
        // last must nevertheless get that same list.
        list.Doing = _ => shop.Goods.Add("salt");
        var late = Bind("Goods");
        shop.Goods = ["tea"];
        Assert.Same(shop.Goods, Last(late));
        Assert.Empty(log);
    }

    [Fact]
    public void A_quiet_binding_tells_the_present_value_and_no_change_that_it_causes()
    {
        shop.Owner = new() { Name = "Wes" };
        var widget = Bind("Owner.Name");
        // Unbinding and clearing leaves in Shown only what the second Bind tells.
        widget.Value.Unbind();
        widget.Shown.Clear();
        widget.Doing = _ => shop.Owner.Name = "Kim";
        // The widget is told "Wes" and sets "Kim" in reply. That change falls within the quiet
        // Bind and is not told, so "Wes" stays the only entry.
        widget.Value.Bind(widget, disableBindNotification: true);
        Assert.Equal(["Wes"], widget.Shown);
        // Without this the reaction would set "Kim" again as soon as "Lee" is told.
        widget.Doing = null;
        shop.Owner.Name = "Lee";
        Assert.Equal("Lee", Last(widget));
    }

    [Fact]
    public void A_binding_knows_its_way_and_its_source()
    {
        shop.Owner = new() { Name = "Wes", Friend = new() { Name = "Ada", Level = 2 } };
        var state = Bind("Owner.Friend.Name").Value.Handle!;
        // A path is contained if it is the whole bound path or its end, cut between members; the
        // empty one counts as such an end. A beginning, a path with a gap and one that includes
        // the source do not match.
        foreach (var (path, expected) in new[] { ("Owner.Friend.Name", true), ("Friend.Name", true), ("", true), ("Owner.Friend", false),
            ("Owner.Name", false), ("Shop.Owner.Friend.Name", false) })
        {
            Assert.Equal(expected, state.ContainsPropertyPath(path));
        }
        Assert.Same(shop.SourceBinding, BindingUtility.GetSourceBindingMetadata(state));
        state.Dispose();
        // After Dispose not even the empty path matches.
        Assert.False(state.ContainsPropertyPath(""));

        Assert.True(BindingUtility.TryGetRuntimeTarget(shop, "Owner.Friend.Name", out var target) && target is "Ada");
        // With a count of 2 the walk stops after Owner and Friend, so the result is the friend and
        // not the name.
        Assert.True(BindingUtility.TryGetRuntimeTarget(shop, "Owner.Friend.Name", out target, count: 2) && target == shop.Owner.Friend);
        // Three ways to fail: a missing member, an item of a list that is null, and a getter that
        // throws because the friend's level is 2. Each must return false and leave the target
        // null.
        foreach (var path in new[] { "Owner.Nothing", "Goods[0]", "Owner.Friend.Broken" })
            Assert.False(BindingUtility.TryGetRuntimeTarget(shop, path, out target) || target is not null, path);
    }

    [Fact]
    public void A_changed_path_shows_at_once_and_a_destroyed_source_lets_go_of_its_model()
    {
        var person = new Person { Name = "Wes", Level = 9 };
        shop.Owner = person;
        var widget = Bind("Owner.Name");
        // Assigning Binding on a bound widget binds it anew and tells the value, whereas
        // SetBindingPath with dontUpdateBind waits for the next Bind.
        widget.Value.Binding = "Owner.Level";
        Assert.Equal(["Wes", 9], widget.Shown);

        // "Name" is also the end of the path bound before, but as a path of its own it leads to another value.
        widget.Value.SetBindingPath("Owner.Friend.Name", dontUpdateBind: true);
        widget.Value.Bind(widget);
        widget.Value.SetBindingPath("Name", dontUpdateBind: true);
        widget.Value.Bind(widget);
        Assert.Equal("Shop", Last(widget));

        // Takes the widget out from under the shop, so that it is not below the object that is
        // destroyed next and its binding can still be examined.
        widget.Transform.SetParent(null);
        var count = widget.Shown.Count;
        shop.SceneObject.DestroyNow();
        Assert.False(widget.Value.IsBound);
        person.Name = "Kim";
        Assert.Equal(count, widget.Shown.Count);
    }

    [Fact]
    public void Values_become_what_the_widget_asks_for()
    {
        shop.Owner = new() { Name = "12", Level = 4 };
        shop.Goods = ["milk"];
        Assert.Equal("4", Read<string>("Owner.Level"));
        Assert.Equal(12, Read<int>("Owner.Name"));
        Assert.Equal(4f, Read<float>("Owner.Level"));
        Assert.True(Read<bool>("Owner.Level"));
        // A Person cannot become a number and gives the default 0. A text that is no number, like
        // "milk" below, throws instead.
        Assert.Equal(0, Read<int>("Owner"));
        Assert.Equal(["milk"], Read<List<object>>("Goods")!);
        Assert.Null(Read<List<object>>("Nothing"));
        Assert.Throws<ToldMistakeException>(() => Read<DayOfWeek>("Owner.Level"));
        Assert.Throws<FormatException>(() => Read<int>("Goods[0]"));

        // Reads the value once, straight from the shop, without a widget and without listening for
        // changes.
        T? Read<T>(string path) => new PropertyBindingReference<T>(path).GetValueNoBinding(shop);
    }

    [Fact]
    public void A_task_is_announced_again_when_it_ends_unless_another_took_its_place()
    {
        var loading = new SceneObject("Loading").AddComponent<Loading>();
        var (first, second) = (new TaskCompletionSource(), new TaskCompletionSource());

        loading.Work = first.Task;
        loading.Work = first.Task;
        // Setting the same task twice counts once, so three assignments make two announcements.
        loading.Work = second.Task;
        Assert.Equal(2, loading.Told);
        // The first task was replaced before it ended. Its callback still runs, but Work is not
        // announced for it, hence (2, 1). The Step gives the continuation its turn.
        first.SetResult();
        host.Step();
        Assert.Equal((2, 1), (loading.Told, loading.Ended));
        // A failed task counts as ended just like a successful one, and being the current one it
        // is announced again.
        second.SetException(new InvalidOperationException());
        host.Step();
        Assert.Equal((3, 2), (loading.Told, loading.Ended));
        // Null has nothing to wait for, so the announcement and the callback both happen within
        // the setter, without a Step.
        loading.Work = null;
        Assert.Equal((4, 3), (loading.Told, loading.Ended));
    }

    private sealed class Page(string name, List<string> told) : ObservableModel
    {
        public int Number
        {
            get;
            // The entry is made after SetProperty returns, so its place in the list shows whether
            // listeners were told within the setter or later.
            set
            {
                if (SetProperty(ref field, value))
                    told.Add($"{name} {value}");
            }
        }
    }

    [Fact]
    public void Models_keep_silent_until_the_last_lock_is_released()
    {
        var told = new List<string>();
        var (left, right) = (new Page("left", told), new Page("right", told));
        left.PropertyChanged += (_, e) => told.Add($"left tells {e.PropertyName}");
        right.PropertyChanged += (_, _) => throw new InvalidOperationException("right falls");
        left.PropertyChanged += (_, _) => told.Add("and is heard");

        var outer = DeferredObservableState.UpdateScope();
        // The inner scope ends here, but the outer one still holds the lock, so only the entries
        // of the setters appear.
        using (DeferredObservableState.UpdateScope())
            (right.Number, left.Number) = (1, 2);
        Assert.Equal(["right 1", "left 2"], told);
        // Releasing the last lock tells right first, as it changed first, and its listener throws.
        // Left and both its listeners are still served before the exception comes out of Dispose.
        Assert.Equal("right falls", Assert.Throws<InvalidOperationException>(outer.Dispose).Message);
        Assert.Equal(["right 1", "left 2", "left tells Number", "and is heard"], told);

        // Disposing a scope twice must not release a second lock.
        outer.Dispose();
        Assert.False(DeferredObservableState.IsLocked);
        // Without a lock the listeners run inside the setter, so their entries now come before
        // "left 3".
        left.Number = 3;
        Assert.Equal(["left tells Number", "and is heard", "left 3"], told[^3..]);
    }

    [Fact]
    public void A_component_hears_its_own_changes_also_when_nobody_else_listens()
    {
        var clock = new SceneObject("Clock").AddComponent<Clock>();
        clock.Hour = 3;
        // The same value again triggers neither hook, so Told holds a single pair.
        clock.Hour = 3;
        Assert.Equal(["Hour changes", "Hour has changed"], clock.Told);
    }

    private sealed class Clock : ObservableComponent
    {
        public readonly List<string> Told = [];
        private int hour;

        public int Hour { get => hour; set => SetProperty(ref hour, value); }

        protected override void OnPropertyChanging(System.ComponentModel.PropertyChangingEventArgs e) => Told.Add($"{e.PropertyName} changes");

        protected override void OnPropertyChanged(System.ComponentModel.PropertyChangedEventArgs e) => Told.Add($"{e.PropertyName} has changed");
    }

    private sealed class Loading : ObservableComponent
    {
        /// <summary>
        /// Remembers the current task, so that on completion it can be told whether that task was
        /// replaced meanwhile.
        /// </summary>
        private TaskNotifier? work;

        public int Ended;

        /// <summary>Derived classes hear of every change, even while nobody listens.</summary>
        public int Told;
        public Task? Work { get => work; set => SetPropertyAndNotifyOnCompletion(ref work, value, _ => Ended++); }

        protected override void OnPropertyChanged(System.ComponentModel.PropertyChangedEventArgs e) => Told++;
    }
}
