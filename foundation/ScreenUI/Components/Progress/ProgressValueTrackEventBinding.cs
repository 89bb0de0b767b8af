using Nightlore.Engine;

namespace Brindle;

/// <summary>Binds a track to the view model. The first value appears at once; later values are animated.</summary>
[Requires(typeof(ProgressValueTrack))]
public sealed class ProgressValueTrackEventBinding : Component
{
    [Authored] private PropertyBindingReference<List<float>> m_PagesBinding = new();
    [Authored] private PropertyBindingReference<float> m_ProgressBinding = new();

    /// <summary>Receives every value that the track shows during an animation, for bindings below it. The view model's own property doesn't change.</summary>
    [Authored] private PropertyBindingReference<float> m_AnimatedProgressBindingRW = new();
    [Authored] private float m_AnimationDuration = 0.5f;
    private ProgressValueTrack m_ProgressTrack = null!;
    private int m_ProgressCount;

    private bool WritesBack => !string.IsNullOrEmpty(m_AnimatedProgressBindingRW.Binding);

    protected override void OnCreated() => m_ProgressTrack = GetComponent<ProgressValueTrack>()!;

    protected override void OnEnabled()
    {
        m_PagesBinding.Bind(this, OnPages);
        m_ProgressBinding.Bind(this, OnProgress);
        m_AnimatedProgressBindingRW.Bind(this);
        if (WritesBack)
            m_ProgressTrack.AnimatedValueChangeEvent.AddListener(WriteBack);
    }

    protected override void OnDisabled()
    {
        if (WritesBack)
            m_ProgressTrack.AnimatedValueChangeEvent.RemoveListener(WriteBack);
    }

    protected override void OnDestroyed()
    {
        m_PagesBinding.Unbind(OnPages);
        m_ProgressBinding.Unbind(OnProgress);
        m_AnimatedProgressBindingRW.Unbind();
    }

    private void OnPages(List<float>? pages) => m_ProgressTrack.Pages = pages ?? [];

    private void OnProgress(float value)
    {
        if (m_ProgressCount++ == 0)
            m_ProgressTrack.Progress = value;
        else
            m_ProgressTrack.AnimateProgressAsync(value, m_AnimationDuration, Maths.Easing.InOutSine).Forget();
    }

    private void WriteBack(float value) => m_AnimatedProgressBindingRW.SetValue(value);
}
