/*
 * Shows a bound list of rewards in turn on one panel, fading each in, holding it and fading it
 * out. The binding lasts while the component is enabled, and each change of the list starts the
 * loop again from its first entry. The loop runs until its token is cancelled, by OnDisabled, by a
 * newer list or through DestroyToken.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the featured rewards one after another.</summary>
public sealed class LimitedMissionFeatureAutoRotator : ObservableComponent
{
    private const float FadeTime = 0.5f;
    private const double SecondsInSight = 2.5;

    [Authored] private PropertyBindingReference<List<LimitedMissionFeaturedRewardViewModel>> m_BindAddress = new();

    private readonly LatestTask rotation = new();
    private LimitedMissionFeaturedRewardViewModel? featuredMission;

    public LimitedMissionFeaturedRewardViewModel? FeaturedMission { get => featuredMission; private set => SetProperty(ref featuredMission, value); }

    protected override void OnEnabled() => m_BindAddress.Bind(this, OnChanged);

    protected override void OnDisabled()
    {
        m_BindAddress.Unbind(OnChanged);
        rotation.Cancel();
    }

    private void OnChanged(List<LimitedMissionFeaturedRewardViewModel>? missions)
    {
        // Cancelled even when the new list is null or empty; otherwise the old loop would go on
        // fading the same panel.
        rotation.Cancel();
        if (missions is { Count: > 0 })
            RotateAsync(missions, rotation.Begin(DestroyToken)).Forget();
    }

    private async Task RotateAsync(List<LimitedMissionFeaturedRewardViewModel> missions, CancellationToken cancel)
    {
        var panel = SceneObject.GetOrAddComponent<CanvasGroup>();
        // Wraps at the end: three missions give 0, 1, 2, 0. The list must not be empty, which
        // OnChanged checks.
        for (var i = 0; !cancel.IsCancellationRequested; i = (i + 1) % missions.Count)
        {
            FeaturedMission = missions[i];
            await Animations.FadeVisualElementAsync(panel, 0, 1, FadeTime, 0, cancel);
            await Wait.Seconds(SecondsInSight, cancel);
            await Animations.FadeVisualElementAsync(panel, 1, 0, FadeTime, 0, cancel);
        }
    }
}
