using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class PickerTests : IDisposable
{
    private readonly KitScene kit = new("Pickers");

    private GalleryScene Scene => kit.Scene;
    private string Chosen => Scene.Text("Chosen");

    public void Dispose()
    {
        kit.Dispose();
        Assert.Empty(kit.Complaints);
    }

    [Fact]
    public void Filter_by_element_sort_by_power_tap_and_the_choice_comes_back()
    {
        Open("Character");
        var list = Scene.Find<MonsterInstanceDetailsContentProvider>("People");
        Assert.Equal(64, list.Count);
        Scene.Click("Fire");
        Choose("Sort", 1);
        Scene.Click("Turn");
        Scene.Run(0.1);
        Assert.All(list.List!, x => Assert.Equal(Brindle.Battle.Element.Fire, x.Element));
        Assert.Equal(list.List!.Select(x => x.Power).Order(), list.List!.Select(x => x.Power));

        var wanted = list.List!.Index().First(x => !x.Item.HasError);
        Scene.Click($"{wanted.Index} Character");
        Scene.Run(1);
        Assert.Equal(Scene.Host.Part<StringTables>().Get("Monsters", wanted.Item.NameKey), Chosen);
        Assert.IsType<PickersPageView>(kit.Popups.GetCurrentPopup());

        // Opened again for another purpose, the picker starts without the former filter and order.
        Open("Many");
        list = Scene.Find<MonsterInstanceDetailsContentProvider>("People");
        Assert.Equal((500, false), (list.Count, Scene.Find<Toggle>("Fire").IsOn));
        Assert.Equal(0, Scene.Find<Dropdown>("Sort").Value);
        Choose("Names", 3);
        Scene.Run(0.1);
        Assert.Single(list.List!.Select(x => x.NameKey).Distinct());
        kit.SavePicture("picker");

        Assert.False(Scene.Has("Nothing"));
        Scene.Click(Enum.GetValues<Brindle.Battle.Element>().First(x => list.List!.All(y => y.Element != x)).ToString());
        Scene.Run(0.1);
        kit.SavePicture("picker-nobody");
        Assert.Equal((0, true), (list.Count, Scene.Has("Nothing")));
    }

    [Fact]
    public void Somebody_who_is_busy_is_chosen_only_after_a_question()
    {
        Open("Character");
        var list = Scene.Find<MonsterInstanceDetailsContentProvider>("People").List!;
        var busy = list.Index().First(x => x.Item.HasError).Index;
        Scene.Click($"{busy} Character");
        Scene.Run(1);
        Scene.Click("Cancel");
        Scene.Run(1);
        Assert.Equal("", Chosen);
        Assert.IsType<GenericCharacterSelectView>(kit.Popups.GetCurrentPopup());

        Scene.Click($"{busy} Character");
        Scene.Run(1);
        Scene.Click("Confirm");
        Scene.Run(1);
        Assert.Equal(Scene.Host.Part<StringTables>().Get("Monsters", list[busy].NameKey), Chosen);
    }

    [Theory]
    [InlineData("Accessory", "1 Accessory")]
    [InlineData("PostCard", "1 PostCard")]
    [InlineData("Spirit", "1 Spirit")]
    public void Equipment_is_marked_explained_and_then_confirmed(string picker, string cell)
    {
        Open(picker);
        Assert.False(Scene.Find<Button>("Confirm").Interactable);
        Scene.Click(cell);
        Scene.Run(0.2);
        Assert.NotEqual("", Scene.Text("Details/Head/Name"));
        kit.SavePicture($"picker-{picker}");
        Scene.Click("Confirm");
        Scene.Run(1);
        Assert.NotEqual("", Chosen);
        Assert.IsType<PickersPageView>(kit.Popups.GetCurrentPopup());
    }

    [Theory]
    [InlineData("Gem", "0 Gem")]
    [InlineData("Snapshot", "0 Snapshot")]
    public void One_tap_is_enough_for_what_is_quickly_changed(string picker, string cell)
    {
        Open(picker);
        Scene.Click(cell);
        Scene.Run(1);
        Assert.NotEqual("", Chosen);
    }

    [Fact]
    public void Postcards_linked_to_their_owner_come_first_then_what_fits()
    {
        Open("PostCard");
        var owner = new PickerSamples(PlayerRig.Content).Characters(64)
            .First(x => PlayerRig.Content.GetAll<Brindle.Battle.PostCard>().Any(y => y.LinkTarget == x.Name));
        kit.Top<GenericPostCardSelectView>().ViewModel.OwningMob = owner;
        Scene.Run(0.1);
        var cards = Scene.Find<PostCardInstanceDetailsContentProvider>("Things").List!;
        Assert.Equal(owner.Name, cards[0].PostCard.LinkTarget);
        Assert.Equal(
            cards.OrderByDescending(x => x.PostCard.LinkTarget == owner.Name).ThenByDescending(x => x.CanEquip)
                .ThenByDescending(x => x.Rarity).ThenByDescending(x => x.Power), cards);
    }

    [Fact]
    public void By_keys_a_marked_postcard_is_taken_by_two_more_presses()
    {
        Open("PostCard");
        Scene.Host.Part<EventSystem>().WalkTo(Scene.Object("0 PostCard"));
        for (var press = 0; press < 3; press++)
        {
            Assert.IsType<GenericPostCardSelectView>(kit.Popups.GetCurrentPopup());
            Scene.Key(Key.Enter);
            Scene.Run(0.5);
        }
        Assert.NotEqual("", Chosen);
    }

    [Fact]
    public void An_info_button_explains_what_is_bound_now()
    {
        var button = kit.Add("""<object name="Info" size="100 100"><ShowItemInfoEvent m_BindName="Chosen"/></object>""").GetComponent<ShowItemInfoEvent>()!;
        var page = kit.Top<PickersPageView>().ViewModel;
        foreach (var item in new[] { "", "HammerSR", "HammerR" })
        {
            page.Chosen = item;
            button.ShowInfo();
            Scene.Run(0.5);
            Assert.Equal(item, (kit.Popups.GetCurrentPopup() as ItemInfoSimpleView)?.ViewModel.Name ?? "");
            if (item.Length == 0)
                continue;
            Scene.Click("ItemInfo/Content/Panel/Close");
            Scene.Run(0.5);
        }
    }

    private void Open(string button)
    {
        Scene.Click(button);
        Scene.Run(1);
    }

    private void Choose(string dropdown, int option)
    {
        Scene.Find<Dropdown>(dropdown).Value = option;
        Scene.Run(0.1);
    }
}
