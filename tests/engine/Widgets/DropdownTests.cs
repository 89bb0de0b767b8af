/*
 * Tests dropdowns on the gallery's Dropdowns page: by mouse, by keys and with a list that has to
 * be scrolled. Each test opens its own GalleryScene, acts on it mainly as a player would, then
 * reads the caption, the open state or the selected object.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class DropdownTests
{
    [Fact]
    public void The_list_opens_over_everything_and_a_press_chooses_or_closes()
    {
        using var scene = GalleryScene.Open("Dropdowns");
        var language = scene.Find<Dropdown>("Language");
        var told = new List<int>();
        language.OnValueChanged.AddListener(told.Add);
        Assert.Equal("English", scene.Text("Language/Caption"));

        scene.Click("Language");
        Assert.True(language.IsOpen);
        scene.Click("한국어");
        Assert.False(language.IsOpen);
        Assert.Equal("한국어", scene.Text("Language/Caption"));

        scene.Click("Language");
        scene.ClickAt(new(540, 60));
        Assert.False(language.IsOpen);
        // Only the choice was told; closing by a press elsewhere adds nothing. The Korean entry is
        // option 4, counted from 0.
        Assert.Equal([4], told);
        // With a single entry there is no option 4 any more, so the value has to fall back to 0.
        language.SetOptions(["日本語"]);
        Assert.Equal(("日本語", 0), (scene.Text("Language/Caption"), language.Value));
    }

    [Fact]
    public void By_keys_the_list_is_opened_first_and_Escape_closes_nothing_else()
    {
        using var scene = GalleryScene.Open("Dropdowns");
        var events = scene.Host.Part<EventSystem>();
        var language = scene.Find<Dropdown>("Language");
        events.WalkTo(language.SceneObject);
        // While the list is closed, Down must not change the value.
        scene.Key(Key.Down);
        Assert.Equal("English", scene.Text("Language/Caption"));

        scene.Key(Key.Enter);
        Assert.Equal("English", events.Selected?.Name);
        // Moves on to another entry without choosing it, so that going back has something to
        // discard.
        scene.Key(Key.Tab);
        scene.Back();
        Assert.Equal((false, "Dropdowns", "English"), (language.IsOpen, scene.Host.Part<GalleryPages>().Current, scene.Text("Language/Caption")));
        Assert.Same(language.SceneObject, events.Selected);

        scene.Key(Key.Enter);
        scene.Key(Key.Tab);
        // Read before Enter, because afterwards the selection is back on the dropdown.
        var chosen = events.Selected!.Name;
        scene.Key(Key.Enter);
        Assert.Equal((false, chosen), (language.IsOpen, scene.Text("Language/Caption")));
        Assert.Same(language.SceneObject, events.Selected);
    }

    [Fact]
    public void A_long_list_scrolls_within_its_window()
    {
        using var scene = GalleryScene.Open("Dropdowns");
        scene.Click("Hour");
        scene.Scroll("Seven", -20);
        scene.Click("Midnight");
        Assert.Equal("Midnight", scene.Text("Hour/Caption"));

        // The list opens at the chosen entry.
        scene.Click("Hour");
        // No scrolling comes first, so this entry must already be in view.
        scene.Click("Eleven");
        Assert.Equal("Eleven", scene.Text("Hour/Caption"));
    }
}
