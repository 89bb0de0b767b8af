/*
 * Drives the widgets of the "Bound widgets" page through its view model and checks what the scene
 * then shows. A test sets properties on Model or adds a piece of markup with page.Add, lets scene
 * time pass where something loads or fades, and reads the components back. xUnit makes a new
 * instance of the class for each test, so a changed model does not reach the next one. Several
 * tests end by checking that the page has logged no complaints.
 */
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class BoundWidgetsTests : IDisposable
{
    private readonly KitScene page = new("Bound widgets");

    /// <summary>
    /// Looked up anew at each use, from the view that is on top at that moment.
    /// </summary>
    private BoundWidgetsPageModel Model => page.Top<BoundWidgetsPageView>().ViewModel;

    public void Dispose() => page.Dispose();

    [Fact]
    public void The_page_follows_its_view_model()
    {
        page.Scene.Click("Next");
        // The pictures are not there at once after the click, so the test waits for the three
        // images to be enabled before it reads texts or saves a picture.
        page.WaitFor(() => page.Scene.Find<Image>("Person/Clip/Icon").Enabled && page.Scene.Find<Image>("PostCard/Card").Enabled
            && page.Scene.Find<Image>("Portrait").Enabled);
        page.Scene.Run(0.5);
        page.SavePicture("widgets");
        Assert.Equal(("Vernon", "1,235"), (page.Scene.Text("Name"), page.Scene.Text("Power")));
        Assert.Empty(page.Complaints);
    }

    [Fact]
    public void An_amount_stays_within_the_limits_of_the_view_model()
    {
        var picker = page.Scene.Find<SliderWithButtons>("Amount");
        Assert.Equal((1, true, false), (picker.Value, picker.IsMin, picker.IsMax));
        page.Scene.Click("Less");
        Assert.Equal(1, picker.Value);
        // 400 to the right is further than the slider goes, so the value must stop at its upper
        // limit of 10, and More must not lift it beyond that.
        page.Scene.Drag("Slider", new(400, 0));
        Assert.Equal((10, false, true, "10"), (picker.Value, picker.IsMin, picker.IsMax, page.Scene.Text("Number")));
        page.Scene.Click("More");
        Assert.Equal(10, picker.Value);
        page.Scene.Click("Less");
        Assert.Equal((9, false), (picker.Value, picker.IsMax));

        // Lowering the limit below the present value pulls the value along: 9 becomes 4, which is
        // now the greatest, so the knob stands at the far end.
        Model.Lamps = 4;
        Assert.Equal((4, true, "4"), (picker.Value, picker.IsMax, page.Scene.Text("Number")));
        var knob = (RectTransform)page.Scene.Object("Knob").Transform;
        Assert.Equal(1, knob.AnchorMax.X);
        // Raising the limit leaves the value at 4 but moves the knob. On an even track from 1 to
        // 50, 4 lies at 3/49, about 0.06, which is within the range asked for below.
        Model.Lamps = 50;
        Assert.Equal((4, false), (picker.Value, picker.IsMax));
        Assert.InRange(knob.AnchorMax.X, 0.01f, 0.1f);

        // With nothing to choose from, the value stays at the least, whatever is pressed.
        Model.Lamps = 0;
        page.Scene.Click("More");
        Assert.Equal((1, true), (picker.Value, picker.IsMin));
        Assert.Empty(page.Complaints);
    }

    [Theory]
    [InlineData("""<ModelMonsterRarityIconEvent m_Rarity="Person.Rarity" m_Icons="Art/Rarities"/>""", "Rarity_SSR")]
    [InlineData("""<ModelAccessoryRarityIconEvent m_Rarity="Accessory.Rarity" m_Icons="Art/Rarities"/>""", "Rarity_F")]
    [InlineData("""<ElementEvent m_Element="Person.Element" m_ElementAssets="Art/Elements"/>""", "CommonUIAtlas[Icon_ElementDark]")]
    [InlineData("""<RankingBadgeEvent m_Rank="Rank" m_RankAssets="Art/Ranking"/>""", "ArenaBadge1")]
    [InlineData("""<ModelRarityBackgroundEvent m_Rarity="Accessory.Rarity" m_RarityBackgrounds="Art/Rarities"/>""", "Ground_F")]
    [InlineData("""<ModelRarityBackgroundEvent m_Rarity="Spirit.Rarity" m_RarityBackgrounds="Art/Rarities"/>""", "Ground_SR")]
    [InlineData("""<ModelRarityBackgroundEvent m_Rarity="PostCard.Name" m_RarityBackgrounds="Art/Rarities"/>""", "Ground_E")]
    public void Art_is_chosen_by_value_and_whatever_lies_behind_a_table_takes_its_last(string widget, string expected)
    {
        // The model is filled before the widget is added, so the widget has to take up the value
        // it finds when it is bound and cannot rely on a later change.
        Model.Person = new() { Rarity = MonsterRarity.SSR, Element = Element.Dark };
        Model.Accessory = new() { Rarity = AccessoryRarity.F };
        Model.Spirit = new() { Rarity = SpiritRarity.R11 };
        Model.PostCard = new() { Name = "Gold" };
        Model.Rank = 100;
        Assert.Equal(expected, page.Add($"<object name='Art'><Image/>{widget}</object>").GetComponent<Image>()!.Sprite?.Name);
    }

    [Fact]
    public void What_has_no_ground_of_its_own_does_not_keep_that_of_the_thing_before()
    {
        Model.PostCard = new() { Name = "SuitCaseSSR" };
        // The image starts with Ground_E. The suitcase replaces that by the ground its name ends
        // in, SSR, and the chest, whose name ends in no rarity, must bring Ground_E back.
        var image = page.Add(
            """<object name="Art"><Image sprite="Ground_E"/><ModelRarityBackgroundEvent m_Rarity="PostCard.Name" m_RarityBackgrounds="Art/Rarities"/></object>""").GetComponent<Image>()!;
        Assert.Equal("Ground_SSR", image.Sprite?.Name);
        Model.PostCard = new() { Name = "Chest" };
        Assert.Equal("Ground_E", image.Sprite?.Name);
    }

    /// <summary>
    /// A level between two steps takes the lower one, a level above the highest step keeps the
    /// highest, and a level below the lowest has no ground, which is null and no error.
    /// </summary>
    [Theory]
    [InlineData(29, "Ground_E")]
    [InlineData(75, "Ground_SR")]
    [InlineData(500, "Ground_SSR")]
    [InlineData(-1, null)]
    public void A_recipe_takes_the_ground_of_the_highest_step_that_it_reaches(int level, string? expected)
    {
        // Without m_Rarity nothing is bound here; the ground is asked for by a direct call with
        // the level.
        var ground = page.Add("""<object name="Art"><Image/><ModelRarityBackgroundEvent m_RarityBackgrounds="Art/Rarities"/></object>""")
            .GetComponent<ModelRarityBackgroundEvent>()!;
        Assert.Equal(expected, ground.GetBackgroundForRecipes(level)?.Name);
    }

    [Theory]
    [InlineData(SpiritRarity.R1, 1)]
    [InlineData(SpiritRarity.R8, 4)]
    [InlineData(SpiritRarity.R12, 5)]
    public void A_spirit_has_the_stars_that_it_deserves(SpiritRarity rarity, int stars)
    {
        Model.Spirit = new() { Rarity = rarity };
        // The stars are looked up by name, Star1 to Star5, and those found are counted, so R8 must
        // leave one of the five out.
        Assert.Equal(stars, Enumerable.Range(1, 5).Count(x => page.Scene.Has($"Star{x}")));
    }

    [Fact]
    public void A_number_is_coloured_by_its_first_change()
    {
        var label = page.Scene.Find<Label>("Power");
        var before = label.Color;
        // Setting the value it already has is no change and must leave the colour alone; adding
        // one is the first real change.
        Model.Power = Model.Power;
        Assert.Equal(before, label.Color);
        Model.Power++;
        Assert.NotEqual(before, label.Color);
    }

    [Fact]
    public void Panels_follow_whether_something_is_empty()
    {
        // The group is not interactable in the markup. Showing the panel brings back its alpha and
        // raycasts but must not switch interactable on, which is why false is expected in both
        // states.
        var item =
            page.Add("""<object name="Panel"><CanvasGroup interactable="false"/><ShowOrHideEmptyPackagePayoutEvent m_BindPackagePayout="Payout"/></object>""");
        var (panel, group) = (item.GetComponent<ShowOrHideEmptyPackagePayoutEvent>()!, item.GetComponent<CanvasGroup>()!);
        Assert.Equal((1, true, false), (group.Alpha, group.BlocksRaycasts, group.Interactable));
        Model.Payout = new() { Currency = new() { ["Gold"] = 1 } };
        Assert.Equal((0, false, false), (group.Alpha, group.BlocksRaycasts, group.Interactable));
        // A payout object with nothing in it counts as empty, just like the state at the start, so
        // the panel comes back.
        Model.Payout = new PackagePayout();
        Assert.Equal((1, true, false), (group.Alpha, group.BlocksRaycasts, group.Interactable));
        // Show can also be called directly, without any change of the payout.
        panel.Show(false);
        Assert.Equal(0, group.Alpha);
    }

    [Fact]
    public void A_trigger_tells_changes_only_and_remembers_while_it_is_off()
    {
        var item = page.Add("""
            <object id="bell" name="Bell"><Button/><GenericBoolTriggerEvent m_BindToBool="IsLate"/><on GenericBoolTriggerEvent.m_OnChange="@bell.Button.Interactable"/></object>
            """);
        var bell = item.GetComponent<Button>()!;
        // IsLate is false when the trigger is added, and this first value is already passed on to
        // the button.
        Assert.False(bell.Interactable);
        Model.IsLate = true;
        Assert.True(bell.Interactable);
        // Switched off by hand as a marker. IsLate is still true, so a trigger that told its value
        // again on waking would switch the button back on.
        bell.Interactable = false;
        item.SetActive(false);
        item.SetActive(true);
        Assert.False(bell.Interactable);
    }

    [Fact]
    public void A_button_tints_each_of_its_pictures_in_its_own_way()
    {
        var item = page.Add("""
            <object name="Lantern" size="200 200"><MultiImageButton><targetGraphics>
              <glass targetGraphic="@glass"><colors Normal="#FFFFFF" Disabled="#102030" FadeDuration="0.2"/></glass>
              <flame targetGraphic="@flame"><colors Normal="#FF0000" Disabled="#000000" FadeDuration="0"/></flame></targetGraphics></MultiImageButton>
              <object id="glass" name="Glass"><Image/></object><object id="flame" name="Flame"><Image/></object></object>
            """);
        // Longer than the 0.2 seconds that the glass takes to fade; the flame, with a duration of
        // 0, changes at once.
        page.Scene.Run(0.5);
        Assert.Equal([Color.Parse("#FFFFFF"), Color.Parse("#FF0000")], item.GetComponentsInChildren<Image>().Select(x => x.Color));
        item.GetComponent<MultiImageButton>()!.Interactable = false;
        page.Scene.Run(0.5);
        Assert.Equal([Color.Parse("#102030"), Color.Parse("#000000")], item.GetComponentsInChildren<Image>().Select(x => x.Color));

        // The last state wins, also over a fade that is still under way.
        item.GetComponent<MultiImageButton>()!.Interactable = true;
        // Half of the glass's fade back to white.
        page.Scene.Run(0.1);
        // The button is interactable at this point, so if the running fade went on, the glass
        // would end white and not in its disabled colour.
        item.GetComponent<MultiImageButton>()!.ShowState(SelectionState.Disabled, isInstant: true);
        page.Scene.Run(0.5);
        Assert.Equal([Color.Parse("#102030"), Color.Parse("#000000")], item.GetComponentsInChildren<Image>().Select(x => x.Color));
    }

    [Fact]
    public void A_notice_stays_for_its_time_after_the_last_line_and_never_comes_back()
    {
        var item = page.Add("""<object id="notice" name="Notice"><CanvasGroup/><WarningNotificationReceiver warningNotification="@notice"/></object>""");
        var (notice, group) = (item.GetComponent<WarningNotificationReceiver>()!, item.GetComponent<CanvasGroup>()!);
        // Lets the time pass first and then reads the alpha, rounded to one decimal so that a tiny
        // remainder of a fade does not matter.
        float AlphaAfter(double seconds)
        {
            page.Scene.Run(seconds);
            return MathF.Round(group.Alpha, 1);
        }
        notice.Receive(new("First"));
        Assert.Equal(1, AlphaAfter(1));
        // Starts the time again: 1.4 seconds from here are 2.4 from the first line, and the notice
        // is still full. At 1.6 seconds it is fading.
        notice.Receive(new("Second"));
        Assert.Equal(1, AlphaAfter(1.4));
        Assert.InRange(AlphaAfter(0.2), 0.1f, 0.9f);
        // Arrives in the middle of the fade and must bring the notice back to full. It is gone 1.9
        // seconds later.
        notice.Receive(new("Third"));
        Assert.Equal(("Third", 1), (notice.LocalizationKey, AlphaAfter(0.3)));
        Assert.Equal(0, AlphaAfter(1.6));

        notice.Receive(new("Fourth"));
        Assert.Equal(1, AlphaAfter(0.5));
        // Switching the object off ends the fourth notice, and the fifth arrives while it is off.
        // Neither may show when it is on again.
        item.SetActive(false);
        notice.Receive(new("Fifth"));
        item.SetActive(true);
        Assert.Equal(0, AlphaAfter(0.1));
        Assert.Empty(page.Complaints);
    }

    [Fact]
    public void Unreadable_text_is_always_the_same_for_the_same_text()
    {
        // The second argument acts as the seed, either a text or a number, so equal arguments give
        // equal strings.
        var text = RandomTextGenerator.RandomString(2000, "A letter", addSpace: true, addParagraph: true);
        Assert.Equal(text, RandomTextGenerator.RandomString(2000, "A letter", addSpace: true, addParagraph: true));
        Assert.NotEqual(text, RandomTextGenerator.RandomString(2000, "Another", addSpace: true, addParagraph: true));
        Assert.Equal((2000, '\t'), (text.Length, text[0]));
        // A paragraph starts with a tab and a newline stands between two of them, so there is one
        // newline fewer than tabs.
        Assert.Equal(text.Count(x => x == '\t') - 1, text.Count(x => x == '\n'));
        // Zero is allowed because the text starts with a tab, which leaves an empty piece before
        // it when split.
        Assert.All(text.Split(' ', '\t', '\n'), word => Assert.InRange(word.Length, 0, 6));
        Assert.DoesNotContain(RandomTextGenerator.RandomString(500, 3, addSpace: true, addParagraph: false), char.IsControl);
        Assert.All(RandomTextGenerator.RandomString(500, 3, addSpace: false, addParagraph: false),
            x => Assert.True(char.IsAsciiLetterUpper(x) || char.IsAsciiDigit(x) || ",.!?".Contains(x)));
    }
}
