using Nightlore.Engine;

namespace Brindle;

/// <summary>A bar that runs from one bound value to another whenever either changes.</summary>
public sealed class ProgressBarRangeEvent : Component
{
    [Authored] private Image? m_ProgressBar;
    [Authored] private float m_AnimTime = 0.5f;
    [Authored] private PropertyBindingReference<float> m_FromBinding = new();
    [Authored] private PropertyBindingReference<float> m_ToBinding = new();
    private readonly LatestTask change = new(), animation = new();
    private float from;
    private float to;

    public Image? Progress { get => m_ProgressBar; set => m_ProgressBar = value; }
    public float AnimTime { get => m_AnimTime; set => m_AnimTime = value; }

    /// <summary>Starts one animation for all changes of a frame.</summary>
    public void DelayAndAnimate() => AnimateNextFrameAsync(change.Begin(DestroyToken)).Forget();

    public async Task UpdateProgressAsync(float start, float end, float time, CancellationToken token)
    {
        if (time > 0)
            await FillAnimation.RunAsync(m_ProgressBar!, start, end, time, token);
        if (m_ProgressBar != null && !token.IsCancellationRequested)
            m_ProgressBar.FillAmount = end;
    }

    protected override void OnEnabled()
    {
        m_FromBinding.Bind(this, OnFrom);
        m_ToBinding.Bind(this, OnTo);
    }

    protected override void OnDisabled()
    {
        m_FromBinding.Unbind(OnFrom);
        m_ToBinding.Unbind(OnTo);
    }

    private void OnFrom(float value)
    {
        from = value;
        DelayAndAnimate();
    }

    private void OnTo(float value)
    {
        to = value;
        DelayAndAnimate();
    }

    private async Task AnimateNextFrameAsync(CancellationToken token)
    {
        await Wait.NextFrame(token);
        if (m_ProgressBar != null)
            await UpdateProgressAsync(from, to, m_AnimTime, animation.Begin(DestroyToken));
    }
}
