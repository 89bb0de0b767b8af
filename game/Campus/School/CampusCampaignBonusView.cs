/*
 * Shows the names and descriptions of a bound list of campaigns for as long as the component is
 * enabled, and makes the group transparent when that list is null or empty. If a delay is set, one
 * timed slide later moves the panel out to the left while fading it. Both paths write the group's
 * alpha, and isAway keeps later list changes from showing the panel again.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows tonight's bonus. Above other things it slides away after a while.</summary>
public sealed class CampusCampaignBonusView : Component
{
    private const float SecondsOfWay = 1;

    [Authored] private PropertyBindingReference<List<CampusCampaign>> m_Campaigns = new();
    [Authored] private Label titles = null!;
    [Authored] private Label abouts = null!;

    /// <summary>Seconds until it slides away; 0 means never.</summary>
    [Authored] private float hideDelay;
    [Inject] private ILocalization localization = null!;

    private bool isAway;

    private CanvasGroup Group => GetComponent<CanvasGroup>()!;

    protected override void OnEnabled() => m_Campaigns.Bind(this, Tell);

    protected override void OnDisabled() => m_Campaigns.Unbind(Tell);

    protected override void OnStarted()
    {
        if (hideDelay > 0)
            SlideAwayAsync().Forget();
    }

    private void Tell(List<CampusCampaign>? campaigns)
    {
        Group.Alpha = campaigns is { Count: > 0 } && !isAway ? 1 : 0;
        (titles.Text, abouts.Text) = (Lines(""), Lines("About"));

        string Lines(string what) => string.Join('\n', (campaigns ?? []).Select(x => localization.GetLocalizedString($"UI/Campaign{x.Name}{what}")));
    }

    private async Task SlideAwayAsync()
    {
        await Wait.Seconds(hideDelay, DestroyToken);
        isAway = true;
        var rect = SceneObject.Rect;
        var (at, shown) = (rect.AnchoredPosition, Group.Alpha);
        await Animations.AnimateAsync(Slide, 0, 1, SecondsOfWay, ease: Maths.Easing.OutExpo, token: DestroyToken);

        // At t = 1 the X position is minus the width, wherever it began: from 20 with a width of
        // 300 it ends at -300.
        void Slide(float t) => (rect.AnchoredPosition, Group.Alpha) = (at with { X = at.X - t * (at.X + rect.Rect.Width) }, shown * (1 - t));
    }
}
