using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the player has read of tonight, on whichever screen.</summary>
public sealed class ToldTonight
{
    public string Campaigns { get; set; } = "";
}

/// <summary>Tells once what tonight is good for, one campaign after the other, then slides away.</summary>
public sealed class CampusCampaignBonusView : Component
{
    private const float SecondsBefore = 0.6f;
    private const float SecondsEach = 3;
    private const float SecondsOfWay = 0.35f;

    [Authored] private PropertyBindingReference<List<CampusCampaign>> m_Campaigns = new();
    [Authored] private Label title = null!;
    [Authored] private Label about = null!;
    [Inject] private ILocalization localization = null!;

    private CanvasGroup Group => GetComponent<CanvasGroup>()!;

    protected override void OnEnabled()
    {
        Group.Alpha = 0;
        m_Campaigns.Bind(this, Tell);
    }

    protected override void OnDisabled() => m_Campaigns.Unbind(Tell);

    private void Tell(List<CampusCampaign>? campaigns)
    {
        var (told, names) = (Host.Part<ToldTonight>(), string.Join(' ', (campaigns ?? []).Select(static x => x.Name)));
        if (campaigns is not { Count: > 0 } || told.Campaigns == names)
            return;
        told.Campaigns = names;
        TellAsync(campaigns).Forget();
    }

    private async Task TellAsync(List<CampusCampaign> campaigns)
    {
        var rect = (RectTransform)Transform;
        var place = rect.AnchoredPosition;
        var away = place with { X = place.X + rect.Rect.Width + 100 };
        await Wait.Seconds(SecondsBefore, DestroyToken);
        foreach (var campaign in campaigns)
        {
            title.Text = localization.GetLocalizedString($"UI/Campaign{campaign.Name}") ?? "";
            about.Text = localization.GetLocalizedString($"UI/Campaign{campaign.Name}About") ?? "";
            rect.AnchoredPosition = away;
            _ = Tween.Alpha(Group, 1, SecondsOfWay);
            _ = Tween.MoveAnchored(rect, place, SecondsOfWay);
            await Wait.Seconds(SecondsEach, DestroyToken);
            _ = Tween.Alpha(Group, 0, SecondsOfWay);
            _ = Tween.MoveAnchored(rect, away, SecondsOfWay);
            await Wait.Seconds(SecondsOfWay, DestroyToken);
        }
    }
}
