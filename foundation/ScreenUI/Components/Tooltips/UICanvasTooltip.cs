/*
 * Places a text bubble next to an element and removes it again. Callers add texts first, then call
 * ShowAsChild, which chooses a text, measures the content, fits it into the screen and fades it
 * in; StartDestroyTimer is optional and ends in a fade and destruction. Two separate limits apply:
 * m_ScreenBoundsMargin shifts the tooltip when it is placed, while m_ScreenBounds destroys it if
 * it later moves too far out.
 */
using System.Collections;
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// A bubble with a short text at an element of the screen: above everything on its canvas, within the screen, gone after a time.
/// </summary>
public sealed class UICanvasTooltip : Component
{
    private const int SortingOrder = 1000;
    private const float FadeTime = 0.2f;
    /// <summary>
    /// Smaller overflows are ignored and don't move the tooltip.
    /// </summary>
    private const float LeastOverflow = 0.01f;

    [Authored] private LocalizeTextEvent m_TextEvent = null!;
    [Authored] private Canvas m_Canvas = null!;
    [Authored] private CanvasGroup m_CanvasGroup = null!;
    [Authored] private RectTransform m_Content = null!;
    [Authored] private Insets m_ScreenBoundsMargin;

    /// <summary>The margins of the screen that the tooltip must not enter, or it is destroyed. Null means no limit.</summary>
    [Authored] private Insets? m_ScreenBounds;

    private readonly List<(string Key, object?[]? Arguments)> m_Tips = [];
    /// <summary>
    /// Besides the delay, a value here tells OnDisabled that the tooltip has a timer.
    /// </summary>
    private float? destroyTimer;
    private Canvas? m_RootCanvas;
    private Routine? delayAndDestroy;

    public Canvas? RootCanvas
    {
        get
        {
            // The search starts at the parent, because the tooltip has a canvas of its own.
            // Without a parent the result stays null and is looked up again next time.
            if (m_RootCanvas == null)
                m_RootCanvas = Transform.Parent?.SceneObject.GetComponentInParent<Canvas>()?.Root;
            return m_RootCanvas;
        }
    }

    /// <summary>Adds a text. Of several texts, a random one is shown.</summary>
    public void AddText(string key, object?[]? arguments = null) => m_Tips.Add((key, arguments));

    public void SetScreenBoundaries(Insets bounds) => m_ScreenBounds = bounds;

    public void ShowAsChild(RectTransform parent, Vector2 offset = default)
    {
        ChooseText();
        var own = SceneObject.Rect;
        SceneObject.SetActive(true);
        own.SetParent(parent, worldPositionStays: false);
        var scheduler = Host.Part<CanvasScheduler>();
        // The text was just chosen, so the layout is rebuilt before the content's size is used for
        // the position.
        scheduler.RebuildNow(own);
        scheduler.RebuildNow(m_Content);
        own.SizeDelta = Vector2.Zero;

        // Takes the sorting layer of the surrounding canvas and overrides only the order within
        // it.
        if (parent.SceneObject.GetComponentInParent<Canvas>() is { } canvas)
            (m_Canvas.SortingLayer, m_Canvas.OverrideSorting, m_Canvas.SortingOrder) = (canvas.SortingLayer, true, SortingOrder);

        own.SetInsetAndSizeFromParentEdge(Edge.Left, 0, own.Width);
        own.SetInsetAndSizeFromParentEdge(Edge.Top, 0, own.Height);
        // Starts from the parent's top left corner. A parent 200 wide with pivot 0.5 adds 100 to
        // x, and content 40 high with pivot 0.5 adds 20 to y.
        var place = new Vector2(own.LocalPosition.X, own.LocalPosition.Y) + offset
            + new Vector2(parent.Width * parent.Pivot.X, m_Content.Height * m_Content.Pivot.Y);
        var area = ScreenIn(parent);
        // A smaller y afterwards means that the top edge overflowed. The place below then counts
        // the content's own offset twice to keep the same gap: parent 50, content 40 and offset 10
        // lower y by 50 + 40 + 20 = 110.
        var inside = KeepInside(place, area);
        // Without room above, the tooltip appears below its element, so that it doesn't cover it.
        if (inside.Y < place.Y)
            inside = KeepInside(place with { Y = place.Y - parent.Height - m_Content.Height - 2 * m_Content.AnchoredPosition.Y }, area);
        own.LocalPosition = new(inside, own.LocalPosition.Z);

        m_CanvasGroup.Alpha = 0;
        // Stops a fade still running on this group, which would work against the fade-in.
        Tween.CancelAll(m_CanvasGroup.SceneObject);
        Tween.Alpha(m_CanvasGroup, 1, FadeTime);
    }

    /// <summary>Shows the tooltip at the element under the finger, if that element can be pressed.</summary>
    public void ShowAsChildOfButtonUnderTouch(Vector2 offset = default)
    {
        var input = Host.Part<EventSystem>();
        if (input.Hit(input.PointerOf(0).Position)?.Object.GetComponentInParent<Selectable>() is { } selectable)
            ShowAsChild(selectable.SceneObject.Rect, offset);
    }

    public void StartDestroyTimer(float seconds)
    {
        // Set before the routine starts, because DelayAndDestroy reads it.
        destroyTimer = seconds;
        this.StartRoutine(DelayAndDestroy(), ref delayAndDestroy);
    }

    public void FadeAndDestory()
    {
        Tween.CancelAll(m_CanvasGroup.SceneObject);
        Tween.Alpha(m_CanvasGroup, 0, FadeTime).Then(SceneObject.Destroy);
    }

    public void DestroyImmediate()
    {
        // The routine is stopped first, so that it can't start a fade on the destroyed object.
        this.StopAndNullRoutine(ref delayAndDestroy);
        SceneObject.DestroyNow();
    }

    /// <summary>
    /// Destroys a tooltip that has a timer, because the timer stops with the object, and the tooltip would stay when the object is shown again.
    /// </summary>
    protected override void OnDisabled()
    {
        if (destroyTimer is not null)
            SceneObject.Destroy();
    }

    protected override void OnLateUpdate()
    {
        // Checks only after the transform has changed, and clears the flag for the next frame.
        if (m_ScreenBounds is not { } bounds || RootCanvas == null || !Transform.HasChanged)
            return;
        Transform.HasChanged = false;
        var screen = Host.Part<GameScreen>().Area;
        var inset = BrindleRectTransformUtility.GetCanvasPadding(RootCanvas);
        var camera = ScreenMapping.CameraOf(RootCanvas.Transform);
        // The limits are taken in screen units and converted into the content's space. With a
        // screen starting at 0, no inset and a left margin of 50, content reaching left of 50 is
        // destroyed.
        if (!ScreenMapping.TryToLocal(m_Content, camera, screen.Min + inset + new Vector2(bounds.Left, bounds.Bottom), out var min)
            || !ScreenMapping.TryToLocal(m_Content, camera, screen.Max - inset - new Vector2(bounds.Right, bounds.Top), out var max))
            return;
        var own = m_Content.Rect;
        if (own.X < min.X || own.Y < min.Y || own.XMax > max.X || own.YMax > max.Y)
            SceneObject.Destroy();
    }

    private void ChooseText()
    {
        // Without texts, the text component keeps what it had.
        if (m_Tips.Count == 0)
            return;
        var (key, arguments) = m_Tips[m_Tips.Count == 1 ? 0 : Host.Random.Next(m_Tips.Count)];
        m_TextEvent.SetTextWithArgs(key, LocalizeTextEvent.CreateVariableDictionaryFromArrayArgs(arguments));
    }

    private Rect ScreenIn(RectTransform parent)
    {
        var camera = ScreenMapping.CameraOf(parent);
        var (margin, seen) = (m_ScreenBoundsMargin, Host.Part<GameScreen>().Area);
        // If the screen can't be converted, the area reaches a million units each way, so in
        // practice nothing is shifted. Otherwise the margins are subtracted in the parent's units,
        // after the conversion.
        if (!ScreenMapping.TryToLocal(parent, camera, seen.Min, out var min) || !ScreenMapping.TryToLocal(parent, camera, seen.Max, out var max))
            return new(-1e6f, -1e6f, 2e6f, 2e6f);
        return Rect.FromMinMax(min + new Vector2(margin.Left, margin.Bottom), max - new Vector2(margin.Right, margin.Top));
    }

    /// <summary>
    /// Computes the content's edges from its pivot and shifts the place by what sticks out. Content
    /// 100 wide with pivot 0.5 and its pivot at x 30 starts at -20; in an area from 0, the place
    /// moves right by 20.
    /// </summary>
    private Vector2 KeepInside(Vector2 place, Rect area)
    {
        var (size, pivot) = (m_Content.Size, m_Content.Pivot);
        var middle = place + m_Content.AnchoredPosition;
        var (min, max) = (middle - size * pivot, middle + size * (Vector2.One - pivot));
        return new(place.X + Correction(area.X - min.X, max.X - area.XMax), place.Y + Correction(area.Y - min.Y, max.Y - area.YMax));
    }

    /// <summary>
    /// The left or bottom edge takes precedence if both sides overflow, so content larger than the
    /// area is aligned there.
    /// </summary>
    private static float Correction(float before, float behind) => before > LeastOverflow ? before : behind > LeastOverflow ? -behind : 0;

    /// <summary>
    /// Without a timer value, the fade starts without a wait.
    /// </summary>
    private IEnumerator DelayAndDestroy()
    {
        if (destroyTimer is { } seconds)
            yield return Pause.Seconds(seconds);
        FadeAndDestory();
    }
}
