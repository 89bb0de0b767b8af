using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A portrait as large as the screen, of the chosen character. The former one darkens; the next one comes in large, from the side on which it
/// is in the list, and settles slowly.
/// </summary>
public sealed class FullScreenPortraitEvent : BoundWidget<Task<Sprite?>>
{
    private const float FadeSeconds = 0.2f;
    private const float ZoomSeconds = 0.5f;

    /// <summary>A picture that is being loaded. A new one takes its place, however late the former comes.</summary>
    [Authored] private PropertyBindingReference<Task<Sprite?>> m_ImageTask = new();

    /// <summary>-1, 0 or 1: on which side of the former one the new one is.</summary>
    [Authored] private PropertyBindingReference<int> m_Direction = new();
    [Authored] private float scaleTimeSec = 10;
    private readonly LatestTask showing = new();
    private Image image = null!;
    private Task<Sprite?>? shown;
    private Tween? colour;
    private Tween? scale;

    protected override PropertyBindingReference<Task<Sprite?>> Reference => m_ImageTask;

    protected override void OnCreated()
    {
        image = GetComponent<Image>()!;
        image.Enabled = image.Sprite is not null;
        base.OnCreated();
    }

    protected override void OnDestroyed()
    {
        showing.Cancel();
        base.OnDestroyed();
    }

    protected override void OnValue(Task<Sprite?>? loading)
    {
        if (ReferenceEquals(loading, shown))
            return;
        shown = loading;
        ShowAsync(loading, showing.Begin(DestroyToken)).Forget();
    }

    private async Task ShowAsync(Task<Sprite?>? loading, CancellationToken cancel)
    {
        scale?.Cancel();
        var darkening = Tint(Color.Black);
        if (loading is null)
            return;
        var sprite = await loading;
        await darkening.WhenEnded;
        if (sprite is null || cancel.IsCancellationRequested)
            return;
        image.Sprite = sprite;
        image.Enabled = true;
        _ = Tint(Color.White);
        var frame = (RectTransform)image.Transform.Parent!;
        var direction = m_Direction.GetValueNoBinding(this);
        frame.Pivot = frame.Pivot with { X = direction == 0 ? 0.5f : 1 - (direction + 1) * 0.5f };
        frame.LocalScale = new(2, 2, 2);
        scale = Tween.Scale(frame, new Vector3(1.1f), ZoomSeconds).Ease("OutCirc")
            .Then(() => scale = Tween.Scale(frame, Vector3.One, scaleTimeSec).Ease("OutCirc"));
    }

    private Tween Tint(Color to)
    {
        colour?.Cancel();
        return colour = Tween.Colour(image, to, FadeSeconds);
    }
}
