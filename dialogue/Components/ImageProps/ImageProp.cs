using System.Collections;
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A framed picture over the stage, in the middle of its parent and never larger than it.</summary>
public sealed class ImageProp : Component
{
    private const float FadeTime = 0.2f;

    [Authored] public CanvasGroup CanvasGroup = null!;
    [Authored] public LinearGroup Layout = null!;
    [Authored(Optional = true)] public Drawable? Border;
    [Authored(Optional = true)] public Drawable? Backing;
    [Authored] public Image Image = null!;
    private Vector2 imageSize;
    private Routine? showRoutine;

    public string Key { get; set; } = "";
    public bool PreserveAspect { get => Image.KeepAspect; set => Image.KeepAspect = value; }

    private RectTransform Rect => (RectTransform)Transform;

    public void Show(bool enable)
    {
        SceneObject.SetActive(true);
        Transform.Parent?.SceneObject.SetActive(true);
        this.StartRoutine(Fade(enable), ref showRoutine);
    }

    public void SetSize(float width, float height)
    {
        imageSize = new(width, height);
        UpdateRect();
    }

    public void SetLeftPadding(float value) => Layout.Inset = Layout.Inset with { Left = (int)value };

    public void SetRightPadding(float value) => Layout.Inset = Layout.Inset with { Right = (int)value };

    public void SetTopPadding(float value) => Layout.Inset = Layout.Inset with { Top = (int)value };

    public void SetBottomPadding(float value) => Layout.Inset = Layout.Inset with { Bottom = (int)value };

    public void SetNativeSize() => Image.SetNativeSize();

    public void SetPosition(float x, float y) => Rect.AnchoredPosition = new(x, y);

    protected override void OnEnabled() => StartRoutine(UpdateRectLater());

    protected override void OnRectChanged() => UpdateRect();

    protected override void OnDisabled() => this.StopAndNullRoutine(ref showRoutine);

    private IEnumerator UpdateRectLater()
    {
        yield return null;
        UpdateRect();
    }

    private void UpdateRect()
    {
        if (!IsActiveAndEnabled)
            return;
        var size = Fit(imageSize, (Transform.Parent as RectTransform)?.Size ?? default);
        (Rect.AnchorMin, Rect.AnchorMax) = (new(0.5f), new(0.5f));
        (Rect.AnchoredPosition, Rect.SizeDelta) = (default, size);
    }

    /// <summary>Keeps its shape where it has to shrink.</summary>
    internal static Vector2 Fit(Vector2 wanted, Vector2 room)
    {
        if (wanted.X <= room.X && wanted.Y <= room.Y)
            return wanted;
        var ratio = wanted is { X: > 0, Y: > 0 } ? wanted.X / wanted.Y : 1;
        return room.Y * ratio > room.X ? new(room.X, room.X / ratio) : new(room.Y * ratio, room.Y);
    }

    private IEnumerator Fade(bool enable)
    {
        UpdateRect();
        if (enable)
            CanvasGroup.Alpha = 0;
        yield return RoutineAnimations.SimpleCanvasGroupFade(CanvasGroup, CanvasGroup.Alpha, enable ? 1 : 0, FadeTime);
        showRoutine = null;
    }
}
