using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Specials;

public sealed class BonusPageTests : IDisposable
{
    private readonly PlayedScreen played = new("Home");

    private GalleryScene Scene => played.Scene;

    public void Dispose() => played.Dispose();

    [Fact]
    public void Each_rank_has_its_present_until_none_is_left()
    {
        var track = Open<InvestmentBonusSubscriptionShopController>("StairwayTrack", "RankTrack").ViewModel;
        played.Until(() => track.Items.Count > 0);
        played.Until(() => played.Game.Host.Part<AssetLibrary>().IsIdle);
        Scene.Run(1);
        played.SavePicture("special-ranks");
        Assert.Equal([2, 5, 10, 15, 20, 25], track.Items.Where(static x => x.IsClaimable).Select(static x => x.Requirement));
        Assert.True(HasDot());

        // A locked reward can be viewed, but not claimed.
        Scene.Click("6 Rank");
        played.Until(() => played.Current is RewardsCheckView);
        Scene.Run(1);
        Scene.Click("RewardPreview/Content/Panel/Close");
        played.Until(() => played.Current is SpecialView);
        Scene.Run(0.5);
        Scene.Click("1 Rank");
        CloseRewards();
        Assert.Equal(2, track.Items.Find(static x => x.IsClaimable)!.Requirement);
        foreach (var other in new[] { 0, 2, 3, 4, 5 })
        {
            Assert.True(HasDot());
            Scene.Click($"{other} Rank");
            CloseRewards();
        }
        Assert.Equal(6, track.Items.Count(static x => x.IsClaimed));
        Assert.False(HasDot());
        Assert.Empty(played.Complaints);

        bool HasDot() => played.Get<SpecialsService>().Specials.Find(static x => x.Name == "StairwayTrack")!.HasNotification;
    }

    [Fact]
    public void Who_is_expected_can_be_invited_and_the_way_back_leads_home()
    {
        var guest = Open<OwnCharBonusView>("MoonGuest", "Guest").ViewModel;
        played.Until(() => guest.Details is not null);
        played.Until(() => played.Game.Host.Part<AssetLibrary>().IsIdle);
        Scene.Run(1);
        played.SavePicture("special-guest");
        Assert.Equal(("FSCharCasAcademy", "CharCasAcademyTitle", "MoonInvitation"), (guest.ImageAddress, guest.SubtitleAddress, guest.Details!.Name));
        Scene.Click("Ways/Invite");
        played.Until(() => played.Current is SummonView);
        Scene.Run(1);
        Scene.Back();
        played.Until(() => played.Current is HomeCanvasView);
        Assert.Empty(played.Complaints);
    }

    private T Open<T>(string special, string page) where T : class
    {
        played.Get<PopupNavigation>().Navigate("Specials?" + special);
        played.Until(() => Scene.Has(page));
        return Scene.Find<T>(page);
    }

    private void CloseRewards()
    {
        played.Until(() => played.Current is RewardsLootView);
        Scene.Run(1);
        Scene.Click("Rewards/Content/Panel/Close");
        played.Until(() => played.Current is SpecialView);
        Scene.Run(0.3);
    }
}
