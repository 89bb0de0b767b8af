using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>What home tells, and where it leads.</summary>
public sealed class HomeHubTests
{
    [Fact]
    public void Invitations_take_turns_and_follow_the_finger()
    {
        using var played = new PlayedScreen("HomeHub");
        var scene = played.Scene;
        var banner = scene.Find<FeatureBannerRotationEvent>("Buttons/Banner");
        played.Until(() => banner.Shown is not null);
        var first = banner.Shown!.Name;
        played.Until(() => banner.Shown.Name != first);
        var second = banner.Shown.Name;

        scene.Drag("Buttons/Banner", new(150, 0));
        scene.Run(0.2);
        Assert.Equal(first, banner.Shown.Name);
        scene.Drag("Buttons/Banner", new(-150, 0));
        scene.Run(0.2);
        Assert.Equal(second, banner.Shown.Name);

        scene.Click("Buttons/Banner");
        played.Until(() => played.Popups.GetCurrentPopup() is SummonView);
        Assert.Empty(played.Complaints);
    }
}
