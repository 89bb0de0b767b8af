using Nightlore.Engine;
using EasingFunction = Nightlore.Engine.Maths.Easing.EasingFunction;

namespace Brindle;

/// <summary>A value that passes several thresholds. The bar shows how far the value is between the last threshold and the next.</summary>
public sealed class ProgressValueTrack : Component
{
    [Authored] private List<float> m_Pages = [];
    [Authored] private float m_Progress;
    [Authored] private Image m_FillImage = null!;
    [Authored] private bool m_ApplyCompletedColor;
    [Authored] private Color m_DefaultColor = Color.White;
    [Authored] private Color m_CompletedColor = Color.White;

    private readonly LatestTask running = new();

    [field: Authored] public WiredEvent<float> AnimatedValueChangeEvent { get; private set; } = new();

    public List<float> Pages
    {
        get => m_Pages;
        set
        {
            m_Pages = value;
            Refresh();
        }
    }

    public float Progress
    {
        get => m_Progress;
        set
        {
            m_Progress = value;
            Refresh();
        }
    }

    /// <summary>Animates the bar to a value. A newer value ends the animation to an older one.</summary>
    public async Task AnimateProgressAsync(float progress, float duration, EasingFunction easing)
    {
        var cancel = running.Begin(DestroyToken);
        if (m_Pages.Count < 2)
        {
            AnimatedValueChangeEvent.Invoke(progress);
            m_FillImage.FillAmount = 0;
            ApplyColor(progress);
            return;
        }

        AnimateColor(progress, duration, easing, cancel);
        await Animations.AnimateAsync((float value) =>
        {
            m_Progress = value;
            m_FillImage.FillAmount = FillFor(value);
            AnimatedValueChangeEvent.Invoke(value);
        }, m_Progress, progress, duration, 0, easing, cancel);
    }

    protected override void OnEnabled() => Refresh();

    private void Refresh()
    {
        ApplyColor(m_Progress);
        m_FillImage.FillAmount = FillFor(m_Progress);
        AnimatedValueChangeEvent.Invoke(m_Progress);
    }

    private float FillFor(float value)
    {
        if (m_Pages.Count < 2)
            return 0;
        var next = m_Pages.FindIndex(x => x >= value);
        if (next <= 0)
            return next == 0 ? 0 : 1;
        var (from, to) = (m_Pages[next - 1], m_Pages[next]);
        return to == from ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);
    }

    private Color ColorFor(float value) => m_Pages.Count > 0 && value >= m_Pages[^1] ? m_CompletedColor : m_DefaultColor;

    private void ApplyColor(float value)
    {
        if (m_ApplyCompletedColor)
            m_FillImage.Color = ColorFor(value);
    }

    private void AnimateColor(float progress, float duration, EasingFunction easing, CancellationToken cancel)
    {
        var (from, to) = (m_FillImage.Color, ColorFor(progress));
        if (m_ApplyCompletedColor && from != to)
            Animations.AnimateAsync((float t) => m_FillImage.Color = Color.Lerp(from, to, t), 0, 1, duration, 0, easing, cancel).Forget();
    }
}
