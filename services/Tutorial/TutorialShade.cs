using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Darkens the screen except for one button, and lets touches through to that alone. Without a button every touch reads on.
/// </summary>
public sealed class TutorialShade : Graphic, IPointerClick
{
    private const float Margin = 12;

    /// <summary>Lighter when the guide points at a way back, so that the result stays visible.</summary>
    private const float ShadeOnTheWayBack = 0.3f;

    /// <summary>The corner radius of the ring around the button.</summary>
    private const float Radius = 32;

    /// <summary>The ring around the button.</summary>
    [Authored] private RectTransform ring = null!;
    private Rect hole;

    /// <summary>The hole without its margin, which may reach over neighbours of the button.</summary>
    private Rect open;
    private VectorPath? around;
    private VectorPath? beside;
    private (Rect All, Rect Hole, Rect Surroundings) shaped;

    /// <summary>The argument is null for a key press.</summary>
    public event Action<PointerEvent?>? Tapped;

    /// <summary>The button to press.</summary>
    public RectTransform? Target { get; set; }

    /// <summary>The bright area around the button, in this object's space; empty without one.</summary>
    public Rect Hole => Target != null ? hole : default;

    /// <summary>The area around the button that stays readable, but takes no touches.</summary>
    public Rect Surroundings { get; set; }

    public override bool IsHit(Vector2 local) => !open.Contains(local);

    /// <summary>A press on the edge of the bright area presses the button in it.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (Target == null)
            Tapped?.Invoke(e);
        else if (ScreenMapping.TryToLocal(Transform, ScreenMapping.CameraOf(Transform), e.Position, out var local) && hole.Contains(local))
            PressTarget();
    }

    protected override void OnEnabled() => Host.Part<EventSystem>().KeyPressed += OnKey;

    protected override void OnDisabled() => Host.Part<EventSystem>().KeyPressed -= OnKey;

    protected override void OnDestroyed()
    {
        around?.Dispose();
        beside?.Dispose();
    }

    /// <summary>Enter and Space read on, or press the button. Arrows do nothing, since "Skip" is all that they could reach.</summary>
    private void OnKey(KeyInput key)
    {
        if (SceneObject.GetComponentInParent<CanvasGroup>() is { BlocksRaycasts: false })
            return;
        switch (key)
        {
            case { Key: Key.Left or Key.Right or Key.Up or Key.Down }: break;
            case { IsRepeat: false, Key: Key.Enter or Key.Space } when Target == null: Tapped?.Invoke(null); break;
            case { IsRepeat: false, Key: Key.Enter or Key.Space }: PressTarget(); break;
            default: return;
        }
        Host.Part<EventSystem>().IsKeyUsed = true;
    }

    private void PressTarget() => EventSystem.Tell<ISubmit>(Target!.SceneObject, static x => x.OnSubmit());

    /// <summary>Follows the button. Call it once a frame, before placing anything beside <see cref="Hole"/>.</summary>
    public void Follow()
    {
        (hole, open) = Target != null ? (AreaOf(Target!, Margin), AreaOf(Target!)) : default;
        ring.SceneObject.SetActive(hole.Width > 0);
        if (hole.Width <= 0)
            return;
        var pulse = 1 + 0.5f * (float)Math.Sin(Host.Time.Seconds * 5);
        ring.SizeDelta = hole.Size + new Vector2(8 * pulse);
        ring.AnchoredPosition = hole.Center - Rect.Rect.Center;
    }

    protected override void Draw(Painter painter)
    {
        var all = Rect.Rect;
        if (hole.Width <= 0)
        {
            painter.FillRect(all, Color with { A = Color.A * 0.5f });
            return;
        }
        if (around is null || shaped != (all, hole, Surroundings))
        {
            around?.Dispose();
            beside?.Dispose();
            shaped = (all, hole, Surroundings);
            around = new VectorPath { EvenOdd = true }.AddRect(all).AddRounded(Surroundings, Radius);
            beside = new VectorPath { EvenOdd = true }.AddRounded(Surroundings, Radius).AddRounded(hole, Radius);
        }
        var shade = Target!.GetComponent<IWayBack>() is null ? Color : Color with { A = Color.A * ShadeOnTheWayBack };
        painter.FillPath(around, shade);
        painter.FillPath(beside!, Color with { A = Color.A * 0.3f });
    }

    /// <summary>The visible part of a rectangle in this object's space; empty when it is off the screen.</summary>
    public Rect AreaOf(RectTransform target, float margin = 0)
    {
        var (rect, theirs, own) = (target.Rect, ScreenMapping.CameraOf(target), ScreenMapping.CameraOf(Transform));
        var corners = (ScreenMapping.ToScreen(target.TransformPoint(new(rect.Min, 0)), theirs),
            ScreenMapping.ToScreen(target.TransformPoint(new(rect.Max, 0)), theirs));
        if (!ScreenMapping.TryToLocal(Transform, own, corners.Item1, out var min) || !ScreenMapping.TryToLocal(Transform, own, corners.Item2, out var max))
            return default;
        var all = Rect.Rect;
        min = Vector2.Clamp(min - new Vector2(margin), all.Min, all.Max);
        max = Vector2.Clamp(max + new Vector2(margin), all.Min, all.Max);
        return max.X > min.X && max.Y > min.Y ? Engine.Rect.FromMinMax(min, max) : default;
    }
}
