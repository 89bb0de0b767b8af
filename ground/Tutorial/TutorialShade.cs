using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Darkens the screen but for one thing, and lets touches through to that alone. Without one it takes every touch, as a wish to read on.
/// </summary>
public sealed class TutorialShade : Graphic, IPointerClick
{
    private const float Margin = 12;

    /// <summary>Where the guide only leads back, the player wants to see what came of it all.</summary>
    private const float ShadeOnTheWayBack = 0.3f;

    /// <summary>That of the ring.</summary>
    private const float Radius = 32;

    /// <summary>Lies round the hole.</summary>
    [Authored] private RectTransform ring = null!;
    private Rect hole;

    /// <summary>The hole without its edge, below which the target's neighbours may begin.</summary>
    private Rect open;
    private VectorPath? around;
    private VectorPath? beside;
    private (Rect All, Rect Hole, Rect Surroundings) shaped;

    /// <summary>Without an event by keys.</summary>
    public event Action<PointerEvent?>? Tapped;

    /// <summary>What is to be pressed.</summary>
    public RectTransform? Target { get; set; }

    /// <summary>In the own space; empty without a target.</summary>
    public Rect Hole => Target != null ? hole : default;

    /// <summary>What belongs to the target can be read, but takes no touches.</summary>
    public Rect Surroundings { get; set; }

    public override bool IsHit(Vector2 local) => !open.Contains(local);

    /// <summary>Whoever presses the edge of the light means what is in it.</summary>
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

    /// <summary>By keys as by touch: on, or on what is to be pressed.</summary>
    private void OnKey(KeyInput key)
    {
        if (key is not { IsRepeat: false, Key: Key.Enter or Key.Space } || SceneObject.GetComponentInParent<CanvasGroup>() is { BlocksRaycasts: false })
            return;
        if (Target == null)
            Tapped?.Invoke(null);
        else
            PressTarget();
        Host.Part<EventSystem>().IsKeyUsed = true;
    }

    private void PressTarget() => EventSystem.Tell<ISubmit>(Target!.SceneObject, static x => x.OnSubmit());

    /// <summary>Once a frame, before anything is placed by the hole.</summary>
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

    /// <summary>As far as it is seen, in the own space; empty for what lies beside the screen.</summary>
    public Rect AreaOf(RectTransform target, float margin = 0)
    {
        var (rect, theirs, own) = (target.Rect, ScreenMapping.CameraOf(target), ScreenMapping.CameraOf(Transform));
        var corners = (ScreenMapping.ToScreen(target.TransformPoint(new(rect.Min, 0)), theirs), ScreenMapping.ToScreen(target.TransformPoint(new(rect.Max, 0)), theirs));
        if (!ScreenMapping.TryToLocal(Transform, own, corners.Item1, out var min) || !ScreenMapping.TryToLocal(Transform, own, corners.Item2, out var max))
            return default;
        var all = Rect.Rect;
        min = Vector2.Clamp(min - new Vector2(margin), all.Min, all.Max);
        max = Vector2.Clamp(max + new Vector2(margin), all.Min, all.Max);
        return max.X > min.X && max.Y > min.Y ? Engine.Rect.FromMinMax(min, max) : default;
    }
}
