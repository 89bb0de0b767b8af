using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class RewardPopupTests
{
    [Fact]
    public void Every_package_of_the_world_is_shown_with_its_pictures_and_names()
    {
        using var page = new KitScene("Packages");
        var packages = page.Top<RewardsPageView>().ViewModel.Packages;
        Assert.True(packages.Count > 40);
        foreach (var package in packages)
        {
            RewardsLootView.Show(page.Popups, package.Payout);
            page.Scene.Run(3);
            var window = page.Top<RewardsLootView>().SceneObject;
            page.WaitFor(() => Missing(window).Count == 0);
            Assert.Empty(Missing(window).Select(x => $"{package.Name}: {x}"));
            if (package == packages[0])
                page.SavePicture("rewards");
            page.Scene.Click("Close");
            page.Scene.Run(0.5);
        }
        Assert.Empty(page.Complaints);
    }

    [Fact]
    public void A_player_of_a_real_world_sees_what_was_won()
    {
        using var game = new PlayedGame();
        game.Start();
        var popups = game.Services.Resolve<IPopupFactory>();
        game.Await(RewardsLootView.ShowAsync(popups, new PackagePayout { Mobs = ["CharAshAcademy"], Currency = new() { ["Gold"] = 50 } }));
        var window = ((RewardsLootView)popups.GetCurrentPopup()!).SceneObject;
        Assert.True(SpinWait.SpinUntil(() =>
        {
            game.Host.Step();
            return window.GetComponentsInChildren<PackageItemDataListElement>().Count == 2 && Missing(window).Count == 0;
        }, TimeSpan.FromSeconds(20)));
        Assert.True(game.Host.Part<StringTables>().Formatter.Has("timestamp"));
    }

    /// <summary>What a player would miss in the cells that are seen.</summary>
    private static List<string> Missing(SceneObject window)
    {
        var cells = window.GetComponentsInChildren<PackageItemDataListElement>().Where(x => x.GetComponent<Canvas>()!.Enabled).ToList();
        var missing = cells.Count == 0 ? ["any cell"] : new List<string>();
        foreach (var cell in cells)
        {
            missing.AddRange(cell.SceneObject.GetComponentsInChildren<Image>().Where(x => x is not { Sprite: not null, Enabled: true }).Select(x => $"{x.Name} of {cell.Item?.ItemName}"));
            missing.AddRange(cell.SceneObject.GetComponentsInChildren<Label>().Where(x => x.Text.Length == 0).Select(x => $"{x.Name} of {cell.Item?.ItemName}"));
        }
        return missing;
    }
}
