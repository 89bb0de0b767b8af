using System.Numerics;

namespace Nightlore.Engine;

/// <summary>One pointer's doings; the same object from press to release, so that handlers can pass it on.</summary>
public sealed class PointerEvent
{
    public int Pointer { get; init; }
    public int Button { get; internal set; }

    /// <summary>In the engine's screen units, from the lower left. A handler that changes it to pass the event on must restore it.</summary>
    public Vector2 Position { get; set; }
    public Vector2 Delta { get; set; }
    public Vector2 PressPosition { get; set; }

    /// <summary>Notches of the wheel: up and right are positive.</summary>
    public Vector2 ScrollDelta { get; set; }

    /// <summary>The camera through which the pressed thing is seen; none for overlays.</summary>
    public Camera? PressCamera { get; internal set; }
    public SceneObject? PointerPress { get; internal set; }
    public SceneObject? PointerDrag { get; set; }

    /// <summary>The object under the pointer now.</summary>
    public SceneObject? Hovered { get; internal set; }
    public bool IsDragging { get; set; }
    public bool IsScrolling { get; set; }
    public bool UseDragThreshold { get; set; } = true;

    /// <summary>A hold or a drag says here that the release is no click.</summary>
    public bool EligibleForClick { get; set; }
    public int ClickCount { get; internal set; }
    public double PressTime { get; internal set; }

    /// <summary>Seconds between what the hand did and the frame that tells of it.</summary>
    public double Age { get; internal set; }

    internal readonly List<SceneObject> Entered = [];
    internal SceneObject? ClickTarget;

    /// <summary>The object under the last press, and the press's place.</summary>
    internal SceneObject? Pressed;
    internal Vector2 FormerPress;

    internal void ForgetDestroyed()
    {
        (PointerPress, PointerDrag, Hovered, ClickTarget, Pressed) = (PointerPress.Live(), PointerDrag.Live(), Hovered.Live(), ClickTarget.Live(), Pressed.Live());
        if (PressCamera is { IsDestroyed: true })
            PressCamera = null;
        for (var i = Entered.Count - 1; i >= 0; i--)
        {
            if (Entered[i].IsDestroyed)
                Entered.RemoveAt(i);
        }
    }
}

public interface IPointerEnter
{
    void OnPointerEnter(PointerEvent e);
}

public interface IPointerExit
{
    void OnPointerExit(PointerEvent e);
}

public interface IPointerDown
{
    void OnPointerDown(PointerEvent e);
}

public interface IPointerUp
{
    void OnPointerUp(PointerEvent e);
}

public interface IPointerClick
{
    void OnPointerClick(PointerEvent e);
}

/// <summary>Told at the press, before anybody knows whether it becomes a drag.</summary>
public interface IInitializePotentialDrag
{
    void OnInitializePotentialDrag(PointerEvent e);
}

public interface IBeginDrag
{
    void OnBeginDrag(PointerEvent e);
}

public interface IDrag
{
    void OnDrag(PointerEvent e);
}

public interface IEndDrag
{
    void OnEndDrag(PointerEvent e);
}

public interface IScroll
{
    void OnScroll(PointerEvent e);
}

public interface ISelect
{
    void OnSelect();
}

public interface IDeselect
{
    void OnDeselect();
}

/// <summary>While it says so, presses elsewhere leave it selected; only another taker of text replaces it.</summary>
public interface ISelectionKeeper
{
    bool KeepsSelection { get; }
}

/// <summary>Enter on the selected thing.</summary>
public interface ISubmit
{
    void OnSubmit();
}

/// <summary>Back or Escape; true when it was used up here.</summary>
public interface ICancel
{
    bool OnCancel();
}

/// <summary>Keys go to the selected thing first; true when it used one.</summary>
public interface IKeyTaker
{
    bool OnKey(KeyInput key);
}

/// <summary>Takes typed text while it is selected.</summary>
public interface ITextTaker
{
    void OnText(string text);
    void OnComposition(CompositionInput composition);
}
