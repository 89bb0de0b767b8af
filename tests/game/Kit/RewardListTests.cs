using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

/// <summary>The list of rewards in a screen of its own.</summary>
public sealed class RewardListTests : IDisposable
{
    private readonly KitScene page = new("Packages");

    public void Dispose() => page.Dispose();

    [Fact]
    public void Rows_are_revealed_one_by_one_and_then_given_free()
    {
        var list = AddList("""autoScroll="true" """);
        var told = new List<float>();
        var finished = 0;
        list.Scrolled.AddListener(told.Add);
        list.ScrollFinished.AddListener(() => finished++);
        list.BuildFromPackage(Rows(5));
        Assert.True(list.BlockDrag);
        var most = 0;
        for (var i = 0; i < 20 && finished == 0; i++)
        {
            page.Scene.Run(0.1);
            Assert.InRange(Cells(list).Count, most, most + 1);
            most = Cells(list).Count;
        }
        Assert.InRange(most, 2, 4);

        page.Scene.Run(10);
        Assert.Equal([0, 0.2f, 0.4f, 0.6f, 0.8f, 1, 1], told);
        Assert.Equal((1, 5, false), (finished, Cells(list).Count, list.BlockDrag));
        Assert.All(Cells(list), x => Assert.Equal(1, x.GetComponent<CanvasGroup>()?.Alpha ?? 1));
    }

    [Fact]
    public void A_reveal_can_be_cut_short_replaced_and_closed()
    {
        var list = AddList("""autoScroll="true" m_AnimateElements="true"><m_Animation fadeDuration="0.2" initialOnly="false"/""");
        var finished = 0;
        list.ScrollFinished.AddListener(() => finished++);
        list.BuildFromPackage(Rows(5));
        page.Scene.Run(1);
        list.ScrollToEnd();
        page.Scene.Run(5);
        Assert.Equal((1, 5), (finished, Cells(list).Count));
        Assert.All(Cells(list), x => Assert.Equal(1, x.GetComponent<CanvasGroup>()!.Alpha));

        // The second payout comes while the first one is still being revealed: one reveal continues, and no missing row is requested.
        list.BuildFromPackage(Rows(5));
        page.Scene.Run(1);
        list.BuildFromPackage(Rows(2));
        page.Scene.Run(8);
        Assert.Equal((2, 2), (finished, Cells(list).Count));

        list.BuildFromPackage(Rows(5));
        page.Scene.Run(1);
        list.SceneObject.Destroy();
        page.Scene.Run(8);
        Assert.Equal(2, finished);
        Assert.Empty(page.Complaints);
    }

    [Fact]
    public void The_template_decides_about_the_order_the_cells_and_the_gems()
    {
        var list = AddList("""m_categorySortPriority="Gems,Mobs" m_MobsItemTemplate="Rewards/Character" """, "<GemPackageItemDataExtension/>");
        list.BuildFromPackage(new()
        {
            Mobs = ["CharAshAcademy"],
            Currency = new() { ["Gold"] = 7 },
            Gems = new() { ["GemEmber3"] = 2, ["GemMoss1"] = 0 },
        });
        page.Scene.Run(0.1);
        Assert.Equal(["GemEmber3 1", "GemEmber3 1", "CharAshAcademy 1", "Gold 7"], Cells(list).Select(x => $"{x.Item!.ItemName} {x.Item.Quantity}"));
        Assert.Equal(["Item", "Item", "Character", "Item"], Cells(list).Select(x => x.Template == list.ItemTemplate ? "Item" : "Character"));

        list.OnMultiplierChanged(3);
        page.Scene.Run(0.1);
        Assert.Equal((21, "×21"), (Cells(list)[3].QuantityScaled, Cells(list)[3].SceneObject.GetComponentInChildren<Label>()!.Text));
        list.OnMultiplierChanged(-1);
        Assert.Equal(7, Cells(list)[3].QuantityScaled);

        // A cell of another kind is never used for a row, but one of the same kind is used again.
        var person = Cells(list)[2].SceneObject;
        list.BuildFromPackage(Rows(1));
        page.Scene.Run(0.1);
        Assert.Equal(list.ItemTemplate, Assert.Single(Cells(list)).Template);
        list.BuildFromPackage(new() { Mobs = ["CharMaxAcademy"] });
        page.Scene.Run(0.1);
        Assert.Same(person, Assert.Single(Cells(list)).SceneObject);
    }

    [Fact]
    public void A_chest_has_a_dot_while_the_player_can_open_it()
    {
        var list = AddList("");
        var player = Autofac.ResolutionExtensions.Resolve<OwnedThings>(page.Game.Services);
        player.Chests["Free"] = (new() { Name = "Free" }, 1);
        player.Chests["Locked"] = (new() { Name = "Locked", Key = "HammerSR" }, 1);
        var purse = Autofac.ResolutionExtensions.Resolve<ShellPagePurse>(page.Game.Services);
        Assert.True(Has("Free") && Has("Locked") && Has("SelectPostCardChestA"));
        purse.Amount = 0;
        Assert.True(Has("Free") && !Has("Locked") && !Has("Unknown"));
        Assert.False(list.NotificationBubbleStatus(new() { ItemName = "Free", CollectionName = "Gems" }));

        bool Has(string chest) => list.NotificationBubbleStatus(new() { ItemName = chest, CollectionName = "Chests" });
    }

    private PackageItemDataContentProvider AddList(string fields, string more = "")
    {
        var item = page.Add($"""
            <use id="list" template="Widgets/List" size="984 1200">{more}
              <PackageItemDataContentProvider m_ContentLayoutTransform="@list/Content" m_ItemTemplate="Rewards/Item" {fields}{(fields.Contains('<') ? "></PackageItemDataContentProvider>" : "/>")}
            </use>
            """);
        page.Scene.Run(0.1);
        return item.GetComponent<PackageItemDataContentProvider>()!;
    }

    private static PackagePayout Rows(int count) => new() { Capital = [.. Enumerable.Range(1, count).Select(x => $"{x}K")] };

    private static List<PackageItemDataListElement> Cells(PackageItemDataContentProvider list) =>
        [.. list.SceneObject.GetComponentsInChildren<PackageItemDataListElement>().Where(x => x.GetComponent<Canvas>()!.Enabled).OrderBy(x => x.Index)];
}
