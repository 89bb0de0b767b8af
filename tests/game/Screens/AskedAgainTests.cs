using Duskmere;
using Microsoft.AspNetCore.Http;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Screens;

public sealed class AskedAgainTests
{
    /// <summary>Nobody should have to leave the page and come back.</summary>
    [Theory]
    [InlineData("Shop", nameof(PackageRequest), "0 Trade")]
    [InlineData("Specials?PatientEgg", nameof(ImprovingEggRequest), "Ways/Warm")]
    [InlineData("Specials?StairwayTrack", nameof(IAPListRequest), "0 Rank")]
    [InlineData("Specials?StairwayTrack", nameof(PackageRequest), "0 Rank")]
    [InlineData("Event", nameof(EventsRequest), "Sail")]
    [InlineData("CampusMilestones", nameof(PackageRequest), "Claim")]
    [InlineData("Arena", nameof(ArenaRequest), "Challenge")]
    [InlineData("HouseRankings", nameof(LeaderboardRequest), "0 House")]
    [InlineData("WarEntry", nameof(WarCommandRequest), "Towns")]
    [InlineData("Specials?LuckyLantern", nameof(TimedCumulativeBonusPackageRequest), "Free/Take")]
    public void A_page_fills_after_one_refused_answer_and_its_notice(string page, string request, string button)
    {
        using var played = new PlayedScreen("Home");
        var refused = 0;
        played.Game.Trouble = (http, next) =>
        {
            if (!http.Request.Path.Value!.EndsWith(request, StringComparison.Ordinal) || refused++ > 0)
                return next();
            http.Response.StatusCode = StatusCodes.Status500InternalServerError;
            return Task.CompletedTask;
        };
        played.Get<PopupNavigation>().Navigate(page);
        played.Until(() => Notice() is not null);
        played.Scene.Run(1);
        Assert.False(IsThere());
        Notice()!.DoConfirm();
        played.Until(IsThere);
        played.Scene.Run(1);
        Assert.Null(Notice());
        Assert.True(IsThere());

        GenericOneButtonPopupView? Notice() => played.Popups.AllPinnedPopups.Select(static x => x.View).OfType<GenericOneButtonPopupView>().FirstOrDefault();
        bool IsThere() => played.Scene.Has(button) && played.Scene.Object(button).GetComponentInChildren<Button>() is { IsInteractable: true };
    }
}
