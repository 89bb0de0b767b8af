using Nightlore.Engine;

namespace Brindle;

/// <summary>A bar that shows a value from 0 to 1. A 0 that comes later means that the bar filled up and starts again.</summary>
public sealed class ProgressBarEvent : BoundWidget<float>
{
    [Authored] private Image? m_ProgressBar;
    [Authored] private float m_AnimTime;
    [Authored] private float initTime = 0.1f;
    [Authored] private bool animateFirstValue;
    [Authored] private PropertyBindingReference<float> m_AmountBinding = new();
    private bool firstValueInitialized;
    private bool initialized;
    private CancellationTokenSource? cancellationToken;
    private float currentFinal;

    public Image? Progress { get => m_ProgressBar; set => m_ProgressBar = value; }
    public float AnimTime { get => m_AnimTime; set => m_AnimTime = value; }

    protected override PropertyBindingReference<float> Reference => m_AmountBinding;

    /// <summary>Waits for the initial period, in which values appear without an animation unless the first one is animated too.</summary>
    public async Task InitAsync()
    {
        await Wait.Seconds(initTime);
        initialized = true;
    }

    public Task UpdateProgressAsync(float from, float to, float time, CancellationToken token) => UpdateProgressAsync(from, to, time, to, token);

    public async Task UpdateProgressAsync(float from, float to, float duration, float final, CancellationToken token)
    {
        currentFinal = final;
        if (duration > 0)
            await FillAnimation.RunAsync(m_ProgressBar!, from, to, duration, token);
        if (m_ProgressBar != null && !token.IsCancellationRequested)
            m_ProgressBar.FillAmount = final;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        InitAsync().Forget();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        cancellationToken?.Cancel();
    }

    protected override void OnValue(float value)
    {
        if (m_ProgressBar == null)
            return;
        if (!initialized && !animateFirstValue)
        {
            m_ProgressBar.FillAmount = currentFinal = value;
            firstValueInitialized = true;
            return;
        }
        // A bar that is shown again receives its value again. If it was empty and the value is 0, it hasn't filled up in the meantime.
        if (firstValueInitialized && value == 0 && currentFinal == 0)
            return;

        var time = firstValueInitialized ? m_AnimTime : 0;
        firstValueInitialized = true;
        if (cancellationToken is { } running)
        {
            running.Cancel();
            m_ProgressBar.FillAmount = currentFinal;
        }
        cancellationToken = new();
        UpdateProgressAsync(m_ProgressBar.FillAmount, value == 0 ? 1 : value, time, value, cancellationToken.Token).Forget();
    }
}
