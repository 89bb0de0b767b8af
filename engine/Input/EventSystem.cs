using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Passes all input on in its order: to the <see cref="Pointers"/>, or as keys and text to what is selected. It also knows where the keyboard is.</summary>
public sealed class EventSystem
{
    private const int MostRemembered = 16;

    /// <summary>Seconds in which a screen that opens or closes comes to rest.</summary>
    private const double ArrivalTime = 1;

    /// <summary>Seconds without input after which the player isn't on the way to a button.</summary>
    private const double StillTime = 1;

    /// <summary>Seconds between two searches for an answer button that appears later than its page.</summary>
    private const double LookEvery = 0.25;

    /// <summary>Seconds after which a faded object isn't expected to reappear soon.</summary>
    private const double FadeTime = 0.5;

    private readonly Host host;
    private readonly InputQueue queue;
    private readonly List<InputEvent> inputs = [];
    private readonly List<RaycastHit> hits = [];
    private readonly Pointers pointers;
    private readonly List<SceneObject> recent = [];
    private readonly Touches touches = new();
    private SceneObject? selected;
    private bool isPointerBlocked;
    private double lastInput;

    /// <summary>The object that Enter or Space pressed. Key repeats press only this one.</summary>
    private SceneObject? held;

    /// <summary>The last move by an arrow key. The opposite arrow leads back; the same arrow continues in the same row or column.</summary>
    private (SceneObject From, SceneObject To, Key Arrow, Rect Lane)? walk;

    /// <summary>The object that was selected automatically. It loses the selection if it fades, or if it is a way back and something else appears.</summary>
    private SceneObject? found;

    /// <summary>The time at which the selected object was last visible.</summary>
    private double lastSeen;

    /// <summary>Until this time, an object to select is searched for, because a screen has opened or closed.</summary>
    private double looksUntil;
    private double looksAgainAt;

    public EventSystem(Host host)
    {
        this.host = host;
        queue = host.Part<InputQueue>();
        pointers = new(host, this, touches);
        host.On(FrameStep.Input, DeliverInput);
        Blocks.Changed += () =>
        {
            if (Blocks.IsBlocked)
                LetGo();
            else
            {
                HasRefused = false;
                LookForPlace();
            }
        };
    }

    public InputBlocks Blocks { get; } = new();

    /// <summary>Drops touches and the wheel; keys still work.</summary>
    public bool IsPointerBlocked
    {
        get => isPointerBlocked;
        set
        {
            isPointerBlocked = value;
            if (value)
                LetGo();
        }
    }

    /// <summary>False during a block, and while a panel has just come that nobody can have read.</summary>
    public bool TakesTouches => !Blocks.IsBlocked && !Questions.Exists(static x => x.IgnoresTouches);

    /// <summary>Whether the player has pressed something during the current block.</summary>
    public bool HasRefused { get; private set; }

    /// <summary>Whether the player has paused, so that popups may open by themselves.</summary>
    public bool IsStill => touches.Active.Count == 0 && host.Time.UnscaledSeconds - lastInput >= StillTime;

    /// <summary>Whether the player uses the keyboard now, so that a ring must mark the selected object.</summary>
    public bool ShowsFocus { get; private set; }

    /// <summary>The shape of the mouse pointer where it is now. A press while the game takes no input shows the busy shape.</summary>
    public CursorKind Cursor
    {
        get
        {
            if (HasRefused)
                return CursorKind.Waiting;
            var pointed = FindTaker<ISelect>(PointerOf(0).Hovered);
            if (pointed?.GetComponent<Selectable>() is { IsInteractable: true } item && pointed.GetComponent<NotByTab>() is null or { HasHand: true })
                return item is TextField ? CursorKind.Caret : CursorKind.Hand;
            return pointed is null && PointerOf(0).Hovered.Live()?.GetComponent<TapShape>() is not null ? CursorKind.Hand : CursorKind.Arrow;
        }
    }

    /// <summary>Distance in screen units from which a press is a drag.</summary>
    public float DragThreshold { get; set; } = 20;

    /// <summary>Raised for Escape and the back button, unless the selected object used them.</summary>
    public event Action? Back;

    /// <summary>Raised when the player has selected an object by keys, or pressed it.</summary>
    public event Action<SceneObject>? Chosen;

    /// <summary>Returns the object selected before another screen covered this one: one of the list, one that will reappear soon, or null if it is gone.</summary>
    public Func<List<Selectable>, SceneObject?>? FormerPlace { get; set; }

    /// <summary>A function for each map: it returns the object at which the keyboard begins, or null while the map isn't on top.</summary>
    public List<Func<SceneObject?>> Entrances { get; } = [];

    /// <summary>Objects that were selected lately, the latest first.</summary>
    internal List<SceneObject> Recent => recent;

    /// <summary>Raised when the keyboard reaches an object, so that lists scroll it into view.</summary>
    public event Action<SceneObject>? Walked;

    /// <summary>Open panels with a question. A key that answers one of them does nothing else.</summary>
    internal List<AnswerByEnter> Questions { get; } = [];

    /// <summary>Raised for keys that the selected object didn't use and that answer no question. Components on a canvas below an open panel don't hear of them.</summary>
    public event Action<KeyInput>? KeyPressed;

    /// <summary>Raised for keys that no listener of <see cref="KeyPressed"/> used either.</summary>
    public event Action<KeyInput>? KeyLeft;

    /// <summary>Raised when a pointer is released, wherever it is.</summary>
    public event Action<PointerEvent>? Released;

    /// <summary>Raised when a button that isn't silent has carried out its action.</summary>
    public event Action<Button>? Pressed;

    public List<IWorldRaycaster> WorldRaycasters { get; } = [];

    /// <summary>Set by a listener that has used the key, so that nothing else uses it.</summary>
    public bool IsKeyUsed { get; set; }

    /// <summary>The touches in this frame, for components that follow fingers themselves, as a map does.</summary>
    public IReadOnlyList<Touch> Touches => touches.Active;

    public SceneObject? Selected
    {
        get => selected.Live();
        set
        {
            if (ReferenceEquals(selected, value))
                return;
            found = null;
            Select(value);
            if (value is not null)
                Chosen?.Invoke(value);
        }
    }

    /// <summary>The nearest object under a point of the screen.</summary>
    public RaycastHit? Hit(Vector2 screen)
    {
        hits.Clear();
        RaycastAll(screen, hits);
        return hits.Count > 0 ? hits[0] : null;
    }

    /// <summary>Everything under a point of the screen, nearest first.</summary>
    public void RaycastAll(Vector2 screen, List<RaycastHit> into)
    {
        host.Part<Reach>().FindHits(screen, into);
        foreach (var raycaster in WorldRaycasters)
            raycaster.Raycast(screen, into);
    }

    public PointerEvent PointerOf(int id) => pointers.Of(id);

    /// <summary>Selects an object as if the player had reached it by keys: it gets the ring and is scrolled into view.</summary>
    public void WalkTo(SceneObject item)
    {
        ShowsFocus = true;
        Selected = item;
        Walked?.Invoke(item);
    }

    /// <summary>Deselects an object that has been replaced, with its descendants. The keyboard doesn't return to them.</summary>
    public void Forget(SceneObject place)
    {
        recent.RemoveAll(x => !x.IsDestroyed && x.Transform.IsChildOf(place.Transform));
        if (Selected?.Transform.IsChildOf(place.Transform) == true)
            Selected = null;
    }

    /// <summary>Called when a screen shows something else: the keyboard continues where it was there before, or at the beginning.</summary>
    public void LookForPlace() => looksUntil = host.Time.UnscaledSeconds + ArrivalTime;

    /// <summary>Called when something has opened beside the selected object: the keyboard continues in it.</summary>
    public void WalkInto(SceneObject opened)
    {
        if (ShowsFocus && Navigation.FindEntrance(this, host, opened) is { } entrance)
            Selected = entrance;
    }

    /// <summary>Selects the nearest object in the arrow's direction, inside of another object or anywhere in view. Returns false if there is none.</summary>
    public bool WalkToward(Key arrow, SceneObject? within = null)
    {
        if (Selected is not { } from)
            return false;
        var lane = walk is { } last && ReferenceEquals(last.To, from) && last.Arrow == arrow ? last.Lane : (Rect?)null;
        if ((FindWayBack(from, arrow, within) ?? Navigation.FindToward(this, host.Part<Reach>(), from, arrow, within, lane)) is not { } next)
            return false;
        walk = (from, next, arrow, Navigation.FindLane(from, arrow, lane));
        WalkTo(next);
        return true;
    }

    /// <summary>Whether the selected object is the last of a row inside of another object. Called after <see cref="WalkToward"/> has found nothing on that side.</summary>
    public bool IsAtEndOfRow(Key arrow, SceneObject within) =>
        Selected is { } from && Navigation.FindToward(this, host.Part<Reach>(), from, OppositeOf(arrow), within) is not null;

    private static Key OppositeOf(Key arrow) => arrow switch
    {
        Key.Left => Key.Right,
        Key.Right => Key.Left,
        Key.Up => Key.Down,
        _ => Key.Up,
    };

    private SceneObject? FindWayBack(SceneObject from, Key arrow, SceneObject? within) =>
        walk is { } last && ReferenceEquals(last.To, from) && last.Arrow == OppositeOf(arrow) && last.From.Live() is { Transform: RectTransform } start
            && (within is null || start.Transform.IsChildOf(within.Transform)) && Navigation.IsToward(host.Part<Reach>(), from, arrow, start) ? start : null;

    /// <summary>Selects an object after a list has scrolled by a page or to an end. Returns false if none can be reached.</summary>
    public bool WalkAfter(Key key, SceneObject view, Vector2 formerPlace)
    {
        if (Navigation.FindAfter(host.Part<Reach>(), key, view, formerPlace) is not { } next)
            return false;
        WalkTo(next);
        return true;
    }

    /// <summary>Up and down select these objects in turn, beginning with the first; after the last, the first follows.</summary>
    public void WalkRound(List<SceneObject> things, Key arrow)
    {
        IsKeyUsed = true;
        var at = things.IndexOf(Selected!);
        if (things.Count > 0)
            WalkTo(things[at < 0 ? 0 : (at + (arrow == Key.Up ? things.Count - 1 : 1)) % things.Count]);
    }

    /// <summary>Selects the next object in reading order; if none is selected, the last selected one or the first. Returns false if none can be reached.</summary>
    public bool WalkOn(bool backwards = false)
    {
        ShowsFocus = true;
        Navigation.SelectNext(this, host, backwards);
        if (Selected is not { } reached)
            return false;
        Walked?.Invoke(reached);
        return true;
    }

    /// <summary>If a panel asks a question, selects the neighbour of its answer in the arrow's direction, or else the answer. Without a question, begins as Tab does.</summary>
    public void WalkFromAnswer(Key arrow)
    {
        var reach = host.Part<Reach>();
        var selectables = reach.FindSelectables();
        if (Navigation.FindBeginning(Questions, selectables) is { } answer)
            WalkTo(Navigation.FindToward(this, reach, answer, arrow, within: null) ?? answer);
        else if (selectables.Count > 0)
            WalkOn();
    }

    /// <summary>Calls the components of this type on the object, or on the nearest ancestor that has one. Returns the object that was called.</summary>
    public static SceneObject? TellUp<T>(SceneObject? from, Action<T> tell) where T : class
    {
        var target = FindTaker<T>(from);
        Tell(target, tell);
        return target;
    }

    public static SceneObject? FindTaker<T>(SceneObject? from) where T : class
    {
        for (var at = from.Live()?.Transform; at is not null; at = at.Parent)
        {
            var components = at.SceneObject.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is T && components[i].IsRunning)
                    return at.SceneObject;
            }
        }
        return null;
    }

    /// <summary>Whether an object has a running component of this type. Objects on closed panels have none, even if they are still selected.</summary>
    private static bool Takes<T>(SceneObject? item) where T : class
    {
        var components = item?.Components ?? [];
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is T && components[i].IsRunning)
                return true;
        }
        return false;
    }

    internal void TellReleased(PointerEvent pointer) => Released?.Invoke(pointer);

    internal void TellPressed(Button button) => Pressed.Tell(button, "the press of a button");

    /// <summary>Calls every running component of this type on one object. If one fails, the others are still called.</summary>
    public static void Tell<T>(SceneObject? item, Action<T> tell) where T : class
    {
        if (item.Live() is not { } target)
            return;
        for (var i = 0; i < target.Components.Count; i++)
        {
            var component = target.Components[i];
            if (component is not T taker || !component.IsRunning)
                continue;
            try
            {
                tell(taker);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{component} taking {typeof(T).Name}");
            }
        }
    }

    /// <summary>Selects the pressed object, unless the selected one keeps the selection.</summary>
    internal void SelectPressed(SceneObject? pressed)
    {
        if (Selected?.GetComponent<ISelectionKeeper>() is not { KeepsSelection: true } || pressed?.GetComponent<ITextTaker>() is not null)
            Selected = pressed;
    }

    private void Select(SceneObject? value)
    {
        var former = selected.Live();
        (selected, lastSeen) = (value, host.Time.UnscaledSeconds);
        if (value is not null)
            Remember(value);
        Tell<IDeselect>(former, static x => x.OnDeselect());
        Tell<ISelect>(value, static x => x.OnSelect());
    }

    /// <summary>Selects an object automatically, so that the ring shows what Enter would press. <see cref="Chosen"/> isn't raised, as the player didn't choose it.</summary>
    private void FindPlace()
    {
        if (ShowsFocus && selected is { } shown && Reach.AlphaOf(shown.Transform) <= 0)
            LeaveFaded(shown);
        else
            lastSeen = host.Time.UnscaledSeconds;
        if (!ShowsFocus || selected is not null && !(ReferenceEquals(selected, found) && selected.GetComponent<IWayBack>() is not null) || Blocks.IsBlocked || !IsLooking())
            return;
        if ((selected is { } wayBack ? Navigation.FindLateEntrance(this, host, wayBack) : Navigation.FindPlace(this, host, mayWait: host.Time.UnscaledSeconds < looksUntil - ArrivalTime / 2)) is not { } place)
            return;
        StandAt(place);
    }

    private void StandAt(SceneObject place)
    {
        Select(place);
        found = place;
        Walked?.Invoke(place);
    }

    /// <summary>Selects another object instead of one that has faded. If there is none, the faded one stays selected, because it may reappear.</summary>
    private void LeaveFaded(SceneObject faded)
    {
        var now = host.Time.UnscaledSeconds;
        if (ReferenceEquals(faded, found))
        {
            Forget(faded);
            LookForPlace();
        }
        else if (!Blocks.IsBlocked && now >= lastSeen + FadeTime && now >= looksAgainAt && faded.GetComponent<Selectable>() is not null)
        {
            looksAgainAt = now + LookEvery;
            if (Navigation.FindPlace(this, host, mayWait: false) is { } place)
                StandAt(place);
        }
    }

    /// <summary>Whether to search for an object to select. On screens and panels the search continues, because their buttons may appear late.</summary>
    private bool IsLooking()
    {
        var now = host.Time.UnscaledSeconds;
        if (now >= looksUntil && (now < looksAgainAt || Questions.Count == 0))
            return false;
        looksAgainAt = now + LookEvery;
        return true;
    }

    /// <summary>Drops references to destroyed objects, which would keep closed screens in memory.</summary>
    private void ForgetDestroyed()
    {
        selected = selected.Live();
        if (ShowsFocus && selected is { ActiveInHierarchy: false })
            Selected = null;
        recent.RemoveAll(static x => x.IsDestroyed);
        pointers.ForgetDestroyed();
    }

    private void DeliverInput()
    {
        ForgetDestroyed();
        FindPlace();
        touches.StartFrame();
        queue.TakeAll(inputs);
        // While the wheel scrolls, the object under a resting mouse changes.
        if (pointers.IsWheelTurning)
            inputs.Insert(0, new PointerInput(PointerAction.Move, PointerOf(0).Position));
        foreach (var input in inputs)
        {
            if (input is not PointerInput { Action: PointerAction.Move } move || move.Position != PointerOf(move.Pointer).Position)
                lastInput = host.Time.UnscaledSeconds;
            if (Blocks.IsBlocked)
            {
                HasRefused |= input is BackInput or KeyInput { IsDown: true } or PointerInput { Action: PointerAction.Down };
                continue;
            }
            if (isPointerBlocked && input is (PointerInput or WheelInput))
                continue;
            try
            {
                Deliver(input);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"Taking {input}");
            }
        }
        inputs.Clear();
    }

    private void Deliver(InputEvent input)
    {
        switch (input)
        {
            case PointerInput pointer:
                ShowsFocus &= pointer.Action != PointerAction.Down;
                pointers.Deliver(pointer);
                break;
            case WheelInput wheel: pointers.Deliver(wheel); break;
            case KeyInput key: Deliver(key); break;
            case TextInput text: Tell<ITextTaker>(Selected, x => x.OnText(text.Text)); break;
            case CompositionInput composition: Tell<ITextTaker>(Selected, x => x.OnComposition(composition)); break;
            case BackInput: GoBack(); break;
        }
    }

    private void Remember(SceneObject item)
    {
        recent.Remove(item);
        if (recent.Count == MostRemembered)
            recent.RemoveAt(MostRemembered - 1);
        recent.Insert(0, item);
    }

    /// <summary>A block ends every press and drag, and clears the selection.</summary>
    private void LetGo()
    {
        pointers.LetGo();
        (Selected, held) = (null, null);
    }

    private void Deliver(KeyInput key)
    {
        var isUsed = false;
        Tell<IKeyTaker>(Selected, x => isUsed |= x.OnKey(key));
        if (isUsed || !key.IsDown)
            return;
        if (!key.IsRepeat)
            held = null;
        if (Questions.Exists(static x => x.HasJustCome))
            return;
        switch (key.Key)
        {
            case Key.Enter or Key.Space when ShowsFocus && Takes<ISubmit>(Selected):
                Submit(key);
                break;
            case Key.Enter or Key.Space:
                GoOn(key);
                break;
            case Key.Tab when Selected is null && IsTaken(key):
                break;
            case Key.Tab:
                WalkOn((key.Modifiers & KeyModifiers.Shift) != 0);
                break;
            default:
                if (!IsTaken(key))
                    KeyLeft?.Invoke(key);
                break;
        }
    }

    /// <summary>Handles Enter and Space without a ring: continues if there is nothing else to do, as in a story; otherwise only selects an object.</summary>
    private void GoOn(KeyInput key)
    {
        // If a held key has opened a panel, it must not answer it. Sliders can't be pressed.
        if (key.IsRepeat || ShowsFocus && Selected is { ActiveInHierarchy: true } marked && marked.GetComponent<Selectable>() is { IsRunning: true })
        {
            IsTaken(key);
            return;
        }
        // What the mouse pressed last isn't marked on the screen.
        var pressed = Selected;
        (ShowsFocus, Selected) = (true, null);
        var reachable = host.Part<Reach>().FindSelectables();
        var questions = Questions.FindAll(static x => !x.IsScreen);
        // The panel's answer button appears in a moment; nothing else must be selected until then.
        if (questions.Exists(x => x.IsNew && x.IsWaiting(reachable)))
            return;
        if (questions.Find(x => x.OnlyLeadsOn(reachable)) is { } news)
            Tell<ISubmit>(news.FindAnswer(reachable), static x => x.OnSubmit());
        else if (Navigation.FindBeginning(questions, reachable) is { } answer)
            WalkTo(answer);
        else if (!IsTaken(key) && Selected is null)
        {
            if (pressed.Live() is { } last && reachable.Exists(x => ReferenceEquals(x.SceneObject, last)))
                WalkTo(last);
            else if (Navigation.FindPlace(this, host, mayWait: false) is { } place)
                WalkTo(place);
            else
                WalkOn();
        }
    }

    private bool IsTaken(KeyInput key)
    {
        IsKeyUsed = false;
        foreach (var listener in Delegate.EnumerateInvocationList(KeyPressed))
        {
            if (listener.Target is not Component view || !IsBelowPanel(view))
                listener(key);
        }
        return IsKeyUsed;
    }

    private bool IsBelowPanel(Component view) => Questions.Exists(x => !x.IsScreen && host.Part<Reach>().IsAbove(x.Transform, view.Transform));

    /// <summary>A held key repeats the press only on the object on which it began.</summary>
    private void Submit(KeyInput key)
    {
        if (!key.IsRepeat)
            held = Selected;
        if (!ReferenceEquals(held, Selected))
            return;
        Chosen?.Invoke(held!);
        Tell<ISubmit>(held, static x => x.OnSubmit());
    }

    private void GoBack()
    {
        if (Questions.Exists(static x => x.HasJustCome))
            return;
        var isUsed = false;
        Tell<ICancel>(FindTaker<ICancel>(Selected), x => isUsed |= x.OnCancel());
        if (!isUsed)
            Back?.Invoke();
    }
}
