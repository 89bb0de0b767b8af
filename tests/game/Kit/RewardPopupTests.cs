using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class RewardPopupTests
{
    [Fact]
    public void Every_package_of_the_world_is_shown_with_its_picture_ground_and_name()
    {
        using var page = new KitScene("Rewards");
        page.SavePicture("rewards-page");
        var packages = page.Top<RewardsPageView>().ViewModel.Packages;
        Assert.True(packages.Count > 40);
        foreach (var package in packages)
        {
            RewardsLootView.Show(page.Popups, package.Payout);
            page.Scene.Run(3);
            var view = page.Top<RewardsLootView>();
            var cells = view.SceneObject.GetComponentsInChildren<PackageItemDataListElement>().Where(x => x.GetComponent<Canvas>()!.Enabled).ToList();
            Assert.NotEmpty(cells);
            foreach (var cell in cells)
            {
                var pictures = cell.SceneObject.GetComponentsInChildren<Image>().Where(x => x.Name != "Shade");
                Assert.All(pictures, x => Assert.True(x is { Sprite: not null, Enabled: true }, $"{package.Name}: {cell.Item!.ItemName} has no {x.Name}"));
                Assert.NotEqual("", cell.SceneObject.GetComponentsInChildren<Label>()[^1].Text);
            }
            if (package == packages[0])
                page.SavePicture("rewards");
            page.Scene.Click("Close");
            page.Scene.Run(0.5);
        }
        Assert.Empty(page.Complaints);
    }
}
