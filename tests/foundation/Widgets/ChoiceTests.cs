/*
 * Checks tabs, switches and toggle groups: what is chosen, what is shown for it and which changes
 * are told to listeners. Most tests open the "Tabs" or "Switches" scene, click by name and run
 * time until fades and slides are over; the last one builds a group in a bare host. Listeners
 * append to a list, so a click that should have no effect is proved by the missing entry.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class ChoiceTests
{
    [Fact]
    public void A_tab_shows_its_page_and_the_arrows_go_round()
    {
        using var scene = WidgetScene.Open("Tabs");
        var told = new List<string>();
        scene.Find<TabsGroup>("Tabs").onTabChanged.AddListener(x => told.Add(x.Name));
        Assert.Equal(1, scene.Alpha("MorningPage"));

        scene.Click("Noon");
        scene.Run(0.15);
        // The new page fades in, so shortly after the click it is neither hidden nor fully there.
        Assert.InRange(scene.Alpha("NoonPage"), 0.01f, 0.9f);
        scene.Run(0.4);
        Assert.Equal(1, scene.Alpha("NoonPage"));
        Assert.False(scene.Has("MorningPage"));

        // Neither clicking the current tab again nor clicking Never tells anything.
        scene.Click("Noon");
        scene.Click("Never");
        Assert.Equal(["Noon"], told);

        // The order is Morning, Noon, Night, Never. Three steps from Noon pass the end and arrive
        // at Morning, and one step back goes round to Never, which the arrows do reach although a
        // click does not.
        scene.Click("Next");
        scene.Click("Next");
        scene.Click("Next");
        scene.Click("Previous");
        Assert.Equal(["Noon", "Night", "Never", "Morning", "Never"], told);
    }

    [Fact]
    public void Quick_taps_leave_only_the_last_page()
    {
        using var scene = WidgetScene.Open("Tabs");
        // No time runs between the clicks, so fades are interrupted, and Noon is chosen again
        // while it may still be leaving.
        scene.Click("Noon");
        scene.Click("Night");
        scene.Click("Noon");
        scene.Run(0.6);
        Assert.Equal(1, scene.Alpha("NoonPage"));
        Assert.False(scene.Has("NightPage") || scene.Has("MorningPage"));
    }

    [Fact]
    public void A_tab_that_was_hidden_does_not_take_the_choice_back()
    {
        using var scene = WidgetScene.Open("Tabs");
        var morning = scene.Object("Morning");
        // Morning is the chosen tab when it is hidden. Coming back, it must find that Night has
        // taken its place and stay off.
        morning.SetActive(false);
        scene.Click("Night");
        morning.SetActive(true);
        scene.Run(0.6);
        Assert.Equal(("Night", false), (scene.Find<TabsGroup>("Tabs").CurrentTab!.Name, morning.GetComponent<Tab>()!.isOn));
    }

    [Fact]
    public void The_last_tab_stays_and_a_group_can_be_set_from_code()
    {
        using var scene = WidgetScene.Open("Tabs");
        var group = scene.Find<TabsGroup>("Tabs");
        // Switching off the only chosen tab is undone, since the group keeps one on.
        scene.Find<Tab>("Morning").isOn = false;
        Assert.True(scene.Find<Tab>("Morning").isOn);

        group.CurrentTab = scene.Find<Tab>("Night");
        Assert.Equal(("Night", false), (group.CurrentTab!.Name, scene.Find<Tab>("Morning").isOn));
        // NotifyTabOn checks the tab it is given and refuses this one with an exception.
        Assert.Throws<ArgumentException>(() => group.NotifyTabOn(scene.Find<Tab>("Owned")));
    }

    [Fact]
    public void The_line_stands_under_the_chosen_tab_and_slides()
    {
        using var scene = WidgetScene.Open("Tabs");
        float X(string name) => scene.Object(name).Transform.Position.X;
        Assert.Equal(X("All"), X("Line"), 0.5f);
        Assert.Equal(scene.Object("All").Rect.Width, scene.Object("Line").Rect.Width, 0.5f);

        scene.Click("Missing");
        scene.Run(0.1);
        // One unit is left out at both ends, so the line must really be on its way and not at its
        // start or goal.
        Assert.InRange(X("Line"), X("All") + 1, X("Missing") - 1);
        scene.Run(0.6);
        Assert.Equal(X("Missing"), X("Line"), 0.5f);
        scene.Keep("tabs");
    }

    [Fact]
    public void A_switch_tells_shows_and_refuses_when_it_is_off()
    {
        using var scene = WidgetScene.Open("Switches");
        var told = new List<bool>();
        scene.Find<SwitchToggle>("Lanterns").onToggle.AddListener(told.Add);
        Assert.False(scene.Has("Glow"));
        Assert.Equal(1, scene.Alpha("Ghosts/On"));

        scene.Click("Lanterns");
        scene.Run(0.3);
        Assert.True(scene.Has("Glow"));
        Assert.Equal(1, scene.Alpha("Lanterns/On"));
        scene.Keep("switches");
        var lanterns = scene.Find<SwitchToggle>("Lanterns");
        // Hiding and showing the switch must keep its state, and its look must come back with it.
        lanterns.SceneObject.SetActive(false);
        lanterns.SceneObject.SetActive(true);
        scene.Run(0.3);
        Assert.Equal(1, scene.Alpha("Lanterns/On"));
        // SetToggleStart changes state and look but tells no listener: the list in the end holds
        // only the two clicks, true and false.
        lanterns.SetToggleStart(false);
        scene.Run(0.3);
        Assert.Equal(0, scene.Alpha("Lanterns/On"));

        lanterns.SetToggleStart(true);
        scene.Click("Lanterns");
        scene.Run(0.3);
        Assert.Equal(0, scene.Alpha("Lanterns/On"));
        Assert.Equal([true, false], told);

        // Weather refuses the click and stays off.
        scene.Click("Weather");
        Assert.False(scene.Find<SwitchToggle>("Weather").IsOn);
    }

    [Fact]
    public void The_master_shows_what_the_others_are_and_sets_them()
    {
        using var scene = WidgetScene.Open("Switches");
        bool IsOn(string name) => scene.Find<Toggle>(name).IsOn;
        scene.Click("Ada");
        // With one of three on, the master itself is off and the mark for a partial choice is
        // shown.
        Assert.True(scene.Has("Some") && !IsOn("Everybody"));
        scene.Click("Ben");
        scene.Click("Cleo");
        Assert.True(IsOn("Everybody") && !scene.Has("Some"));
        // A click on the master passes its new state to the others: from all on to all off, and
        // with the next click back again.
        scene.Click("Everybody");
        Assert.False(IsOn("Ada") || IsOn("Ben") || IsOn("Cleo") || scene.Has("Some"));

        scene.Click("Everybody");
        Assert.True(IsOn("Ada") && IsOn("Ben") && IsOn("Cleo") && IsOn("Everybody"));
    }

    [Fact]
    public void Of_a_group_one_object_is_active()
    {
        using var host = new Host();
        var group = new SceneObject("Group").AddComponent<UIActiveToggleGroup>();
        UIActiveToggle Add(string name)
        {
            var toggle = new SceneObject(name, group.Transform).AddComponent<UIActiveToggle>();
            // The group is assigned after the component is added, so the toggle must join it at
            // this point and not only on creation.
            toggle.group = group;
            return toggle;
        }
        var (map, list) = (Add("Map"), Add("List"));
        // List was added last and is active from the start, so it has displaced Map.
        Assert.Equal([list], group.ActiveToggles);
        map.SetActive(true);
        Assert.Equal([map], group.ActiveToggles);
        // Unlike the tabs, this group may be left with nothing active.
        group.SetAllTogglesOff();
        Assert.False(group.AnyTogglesOn());
    }
}
