using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells whether a deal of the loyalty tiers was claimed. The feature of those deals implements it.</summary>
public interface ILoyaltyDeals
{
    bool IsClaimed(string package);
}

public sealed class CalendarCampaignBonusView : UICanvasComponentView<CalendarCampaignBonusViewModel>
{
    [Authored] private string m_VIP3DealName = "VIPDealReward3-1";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.InitializeAsync(m_VIP3DealName).Forget();
    }
}

[DefaultListElement(typeof(CampusCampaignElement))]
public sealed class CampusCampaignsContentProvider : ListModelContentProvider<CampusCampaign>
{
    [Inject] private ShardService shards = null!;
    [Inject] private PlayerProfile player = null!;

    public DayOfWeek Today => shards.DayOnShard(player.Shard);

    public bool IsCampaignActive(CampusCampaign campaign) => campaign.IsActive(Today);
}
