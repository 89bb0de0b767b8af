using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class PriceTests
{
    [Theory]
    [InlineData(0, "Gold")]
    [InlineData(3, "Ring Hammer")]
    [InlineData(4, "Ring Recipe 75")]
    [InlineData(5, "The Last Lamp")]
    public void A_press_explains_what_a_price_asks_for_and_how_much_of_it_there_is(int row, string title)
    {
        using var page = new KitScene("Prices");
        var cells = page.Scene.Object("List").GetComponentsInChildren<PricesPageCell>();
        cells[row].SceneObject.Name = "Chosen";
        page.Scene.Click("Chosen");
        page.WaitFor(() => page.Scene.Has("ItemInfo") && page.Scene.Find<Image>("Picture/Image").Enabled);
        page.Scene.Run(0.5);
        page.SavePicture($"price-{row}");

        Assert.Equal(row == 5, page.Popups.GetCurrentPopup() is MaestroBrushTokenInfoView);
        Assert.Equal((title, "Owned: 3,420"), (page.Scene.Text("ItemInfo/Content/Panel/Title"), page.Scene.Text("Owned")));
        Assert.Empty(page.Complaints);
        page.Scene.Click("Close");
        page.Scene.Run(0.5);
        Assert.False(page.Scene.Has("ItemInfo"));
    }
}
