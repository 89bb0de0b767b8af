/*
 * Checks how components in templates run the commands of a view model, here the Till, and how
 * stored calls return values. The first half parses a template, copies it below the Till so that
 * its paths find that source, then presses or executes and compares what was bought. The second
 * half tests SerializedFuncEvent, which calls a method named in a template or stored by code,
 * using Counter and Scales as targets.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Bindings;

public sealed class CommandTests : IDisposable
{
    private readonly Host host = new();
    private readonly Till till;

    public CommandTests() => till = new SceneObject("Till").AddComponent<Till>();

    public void Dispose() => host.Dispose();

    private sealed class Till : ObservableComponent
    {
        private IRelayCommand? pay;
        private string item = "milk";

        public readonly List<string> Bought = [];
        /// <summary>
        /// Keeps Order running until a test completes it. Once completed it stays so, and later
        /// orders no longer wait.
        /// </summary>
        public TaskCompletionSource Delivery = new();
        public IRelayCommand? Pay { get => pay; set => SetProperty(ref pay, value); }
        public string Item { get => item; set => SetProperty(ref item, value); }
        /// <summary>
        /// Created on first use and then kept, so everyone who asks gets the same command. It
        /// refuses "air", which lets a test see whether the item is passed to the question as well.
        /// </summary>
        public IRelayCommand<string> Buy => field ??= new RelayCommand<string>(x => Bought.Add(x!), x => x != "air");
        /// <summary>
        /// An AsyncRelayCommand by default cannot execute while its last run is unfinished. The
        /// tests with two clicks rest on that.
        /// </summary>
        public IAsyncRelayCommand Order => field ??= new AsyncRelayCommand(async () =>
        {
            await Delivery.Task;
            Bought.Add("order");
        });
    }

    /// <summary>
    /// Closes the generic class over string, which gives the template a plain element name to use.
    /// </summary>
    internal sealed class RelayCommandTextEvent : RelayCommandTEvent<string>;

    private T Add<T>(string text) where T : Component
    {
        var template = host.Part<TemplateLibrary>().Parse(text);
        var component = ObjectCopier.Copy(template, till.Transform).GetComponent<T>()!;
        return component;
    }

    [Fact]
    public void A_button_follows_the_command_that_the_view_model_holds_now()
    {
        // The object starts inactive so that the listener is in place before the first
        // announcement. Pay is still null then, which is told as false.
        var command = Add<RelayCommandEvent>("""<object active="false"><RelayCommandEvent m_MethodName="Pay"/></object>""");
        var told = new List<bool>();
        command.CanExecuteChanged.AddListener(told.Add);
        command.SceneObject.SetActive(true);
        Assert.Equal([false], told);

        var isOpen = false;
        var first = new RelayCommand(() => till.Bought.Add("first"), () => isOpen);
        // A new command is announced at once, here as false because it is closed. The Execute that
        // follows buys nothing.
        till.Pay = first;
        command.Execute();
        isOpen = true;
        first.NotifyCanExecuteChanged();
        command.Execute();
        Assert.Equal([false, false, true], told);

        till.Pay = new RelayCommand(() => till.Bought.Add("second"));
        // The first command has been replaced, so its announcement must not add a fifth entry.
        first.NotifyCanExecuteChanged();
        command.SceneObject.SetActive(false);
        // On an inactive object the command still runs, and "second" is bought.
        command.Execute();
        Assert.Equal([false, false, true, true], told);
        Assert.Equal(["first", "second"], till.Bought);
    }

    [Fact]
    public void A_command_gets_the_bound_item_and_asks_about_it()
    {
        var command = Add<RelayCommandTextEvent>("""<object><RelayCommandTextEvent m_MethodName="Buy" m_Item="Item"/></object>""");
        command.Execute();
        // Item now holds "air", which the command refuses, so the next Execute is skipped and only
        // "milk" and "tea" are bought.
        till.Item = "air";
        Assert.False(command.CanExecute());
        command.Execute();
        till.Item = "tea";
        command.Execute();
        Assert.Equal(["milk", "tea"], till.Bought);
    }

    [Fact]
    public void A_button_hands_its_number_to_the_command_and_can_only_be_pressed_while_that_works()
    {
        var button = Add<Button>("""<object><Button/><ButtonCommand m_MethodName="Pay" number="3" followsCommand="true"/></object>""");
        // While Pay is null there is nothing to run, and with followsCommand the button is
        // disabled.
        Assert.False(button.Interactable);

        var isOpen = false;
        var command = new RelayCommand<int>(x => till.Bought.Add($"number {x}"), _ => isOpen);
        till.Pay = command;
        Assert.False(button.Interactable);
        isOpen = true;
        command.NotifyCanExecuteChanged();
        Assert.True(button.Interactable);
        button.OnSubmit();
        Assert.Equal(["number 3"], till.Bought);
    }

    /// <summary>
    /// Three ways to join a button to the same asynchronous command: through its click event to an
    /// async or a plain command event, or through ButtonCommand. All must behave alike.
    /// </summary>
    [Theory]
    [InlineData("""<object id="buy"><RelayCommandAsyncEvent m_MethodName="Order"/><Button/><on Button.Click="@buy.RelayCommandAsyncEvent.Execute"/></object>""")]
    [InlineData("""<object id="buy"><RelayCommandEvent m_MethodName="Order"/><Button/><on Button.Click="@buy.RelayCommandEvent.Execute"/></object>""")]
    [InlineData("""<object><Button/><ButtonCommand m_MethodName="Order"/></object>""")]
    public void Two_quick_clicks_buy_once(string text)
    {
        var template = host.Part<TemplateLibrary>().Parse(text);
        var button = ObjectCopier.Copy(template, till.Transform).GetComponent<Button>()!;
        button.OnSubmit();
        // The first order still waits for Delivery, so this click is refused.
        button.OnSubmit();
        till.Delivery.SetResult();
        host.Step();
        host.Step();
        Assert.Equal(["order"], till.Bought);

        // The order has ended, so the command accepts a click again, and with Delivery already
        // completed it finishes without waiting.
        button.OnSubmit();
        host.Step();
        Assert.Equal(["order", "order"], till.Bought);
    }

    [Fact]
    public void A_failed_order_is_logged_and_never_called_complete()
    {
        var log = new List<string>();
        host.LogSink = x => log.Add(x.Exception!.Message);
        var order = Add<RelayCommandAsyncEvent>("""<object><RelayCommandAsyncEvent m_MethodName="Order"/></object>""");
        var told = new List<string>();
        order.ExecuteStarted.AddListener(() => told.Add("started"));
        order.ExecuteCompleted.AddListener(() => told.Add("completed"));
        order.Execute();
        // Fails the running order. The error must reach the log, and ExecuteCompleted must stay
        // silent.
        till.Delivery.SetException(new InvalidOperationException("no cart"));
        host.Step();
        host.Step();
        Assert.Equal(["started"], told);
        Assert.Contains("no cart", log);
    }

    /// <summary>
    /// Offers one method for each argument mode, and two that must be refused: Secret is not marked
    /// as wired, and Wide returns a long where an int is asked for.
    /// </summary>
    internal sealed class Counter : Component
    {
        public int Given;
        [Wired] private int Count() => 3;
        [Wired] private int Double(int x) => x * 2;
        [Wired] private int Length(string x) => x.Length;
        [Wired] private int Children(RectTransform x) => x.ChildCount;
        private int Secret() => 13;
        [Wired] private long Wide() => 5;
        public int Listen(int x) => Given = x;
        public int Call() => Secret();
    }

    internal sealed class Asker : Component
    {
        [Authored] private SerializedFuncEvent<int, int> m_Count = new();
        public SerializedFuncEvent<int, int> Count => m_Count;
    }

    /// <summary>
    /// The event is invoked with 10. Double without a mode receives it and gives 20, while a stored
    /// argument of 4 replaces it and gives 8. Null means that the call is not invokeable: it is
    /// off, not wired, or its signature does not fit, as with Length, which would get a number.
    /// </summary>
    [Theory]
    [InlineData("""m_MethodName="Count" m_Mode="NoArgument" """, 3)]
    [InlineData("""m_MethodName="Double" """, 20)]
    [InlineData("""m_MethodName="Double" m_Mode="IntArgument"><m_Arguments m_IntArgument="4"/>""", 8)]
    [InlineData("""m_MethodName="Length" m_Mode="StringArgument"><m_Arguments m_StringArgument="four"/>""", 4)]
    [InlineData("""m_MethodName="Children" m_Mode="ObjectArgument"><m_Arguments m_ObjectArgument="@root"/>""", 1)]
    [InlineData("""m_MethodName="Count" m_Mode="NoArgument" m_CallState="Off" """, null)]
    [InlineData("""m_MethodName="Secret" m_Mode="NoArgument" """, null)]
    [InlineData("""m_MethodName="Wide" m_Mode="NoArgument" """, null)]
    [InlineData("""m_MethodName="Length" """, null)]
    public void A_template_names_the_wired_method_that_answers(string call, int? expected)
    {
        // A call with arguments has already closed its opening tag and needs an end tag. The
        // others are closed in place.
        var end = call.Contains('>') ? "</m_PersistentCall>" : "/>";
        var template = host.Part<TemplateLibrary>().Parse($"""
            <object id="root"><object/><Counter/><Asker><m_Count><m_PersistentCall m_Target="@root.Counter" {call}{end}</m_Count></Asker></object>
            """);
        var asker = ObjectCopier.Copy(template, null).GetComponent<Asker>()!;
        Assert.Equal(expected, asker.Count.Invokeable ? asker.Count.Invoke(10) : null);
    }

    [Fact]
    public void The_listener_of_the_code_answers_first_and_the_last_one_counts()
    {
        var counter = new SceneObject("Counter").AddComponent<Counter>();
        var ask = new SerializedFuncEvent<int, int>();
        Assert.Equal((false, 0), (ask.Invokeable, ask.Invoke(1)));
        // Listen is public but not wired, so it is not accepted as a stored call and the event
        // stays without one.
        ask.SetPersistentListener(counter.Listen);
        Assert.False(ask.Invokeable);

        ask.AddListener(_ => 1);
        // The later listener takes the place of the earlier: the result is 7 and not 1, and once
        // it is removed nothing is left to invoke.
        ask.AddListener(counter.Listen);
        Assert.Equal(7, ask.Invoke(7));
        // The listener of a destroyed component is not called. The result is the default 0, and
        // Given keeps its 7.
        counter.DestroyNow();
        Assert.Equal(0, ask.Invoke(8));
        Assert.Equal(7, counter.Given);
        ask.RemoveListener(counter.Listen);
        Assert.False(ask.Invokeable);
        // A lambda belongs to no component that a stored call could point to.
        Assert.Throws<ArgumentException>(() => ask.SetPersistentListener(x => x));
    }

    /// <summary>
    /// The results differ by argument type, so a wrong or missing argument shows in the number.
    /// </summary>
    internal sealed class Scales : Component
    {
        [Wired] public int One() => 1;
        [Wired] public int Int(int x) => x;
        [Wired] public int Float(float x) => (int)x;
        [Wired] public int Bool(bool x) => x ? 7 : 0;
        [Wired] public int Text(string x) => x.Length;
        [Wired] public int Object(SceneObject? x) => x is null ? -1 : x.Name.Length;
        public int Unwired(int x) => x;
    }

    [Fact]
    public void Code_can_store_a_call_with_its_argument()
    {
        var scales = new SceneObject("Scales").AddComponent<Scales>();
        var ask = new SerializedFuncEvent<int, int>();
        // All entries use the same event, so each stored call must replace the one before. Unwired
        // is refused, which leaves the call of One in force and gives 1 instead of 100. The last
        // entry is switched off and gives the default 0.
        foreach (var (store, expected) in new (Action, int)[]
        {
            (() => ask.AddVoidPersistentListener(scales.One), 1),
            (() => ask.AddIntPersistentListener(scales.Int, 4), 4),
            (() => ask.RegisterFloatPersistentListener(scales.Float, 5.5f), 5),
            (() => ask.AddBoolPersistentListener(scales.Bool, true), 7),
            (() => ask.RegisterStringPersistentListener(scales.Text, "letters"), 7),
            (() => ask.AddObjectPersistentListener(scales.Object, scales.SceneObject), 6),
            (() => ask.RegisterObjectPersistentListener<SceneObject>(scales.Object, null), -1),
            (() => ask.RegisterPersistentListener(scales.Int), 100),
            (() => ask.RegisterVoidPersistentListenerWithoutValidation(scales, "One"), 1),
            (() => ask.RegisterPersistentListener(scales.Unwired), 1),
            (() => ask.SetPersistentListener(scales.Int, FuncCallState.Off), 0),
        })
        {
            store();
            // The 100 reaches only a call stored without an argument of its own; the others use
            // their stored one, such as 5.5, which Float cuts to 5.
            Assert.Equal(expected, ask.Invoke(100));
        }
        Assert.Contains("requires a non null call",
            Assert.Throws<ArgumentNullException>(() => ask.AddObjectPersistentListener<SceneObject>(null!, null)).Message);
    }
}
