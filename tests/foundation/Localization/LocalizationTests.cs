/*
 * Exercises string tables, number formatters, localized strings, label components and the
 * localization service against small tables in a temporary folder. The constructor writes the
 * files, adds the folder, selects English and registers the number formatters, in that order, and
 * each test starts from this state. Some tests ask the tables directly, others go through
 * LocalizeTextEvent to a label and change arguments, variables or the locale to see what is
 * rebuilt. One test leaves these tables aside and checks the texts and fonts of the game itself.
 */
using Brindle;
using Nightlore.Engine;
using SmartFormat.Core.Extensions;
using Xunit;

namespace Nightlore.Tests.Localization;

public sealed class LocalizationTests : IDisposable
{
    private readonly Host host = new();
    private readonly string folder = Directory.CreateTempSubdirectory("strings").FullName;
    private readonly StringTables tables;
    private readonly List<string> logged = [];

    public LocalizationTests()
    {
        // Collects messages instead of failing on them, since some tests provoke errors on
        // purpose.
        host.LogSink = x => logged.Add(x.Message);
        // "Broken" asks for a value that nobody supplies, and "Deep" takes another text and a
        // group of variables as its values.
        File.WriteAllText(Path.Combine(folder, "UI_en.json"), """
            {"Hello":"Hello {0}","Named":"{name} has {count} {count:plural:lamp|lamps}","Power":"{0:digit:}","Cost":"{0:spiritcost:}","Rose":"<b>Rose</b>",
             "About":"{who} of {place}","Data":"{$SAVE_Name}!","Broken":"{nobody.home} stays","Deep":"{lamps} in {shared.place}"}
            """);
        File.WriteAllText(Path.Combine(folder, "UI_ja.json"), """{"Hello":"こんにちは、{0}","Power":"{0:digit:}","Rose":"ローズ"}""");
        File.WriteAllText(Path.Combine(folder, "UI.Shop_en.json"), """{"Buy":"Buy"}""");
        File.WriteAllText(Path.Combine(folder, "Shop_en.json"), """{"Price":"{price} coins"}""");
        tables = host.Part<StringTables>();
        tables.AddFolder(folder);
        tables.SelectedLocale = tables.FindLocale("en")!;
        // The {0:digit:} and {0:spiritcost:} placeholders in the tables depend on this
        // registration.
        NumberFormatters.Register(tables);
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private static Label MakeLabel()
    {
        var item = new SceneObject("label");
        item.AddComponent<RectTransform>();
        return item.AddComponent<Label>();
    }

    [Fact]
    public void A_text_comes_from_its_own_table_or_from_none()
    {
        File.WriteAllText(Path.Combine(folder, "Night_Post_en.json"), """{"Owl":"An owl"}""");
        // The file was written after the folder had been added, so it is unknown until the tables
        // are read again. Its name splits at the last underscore, into the table "Night_Post" and
        // the locale "en".
        tables.Reload();
        Assert.Equal("An owl", tables.Get("Night_Post", "Owl"));
        Assert.Equal(("Buy", "Buy"), (tables.Get("UI", "Buy"), tables.Get(null, "Buy")));
        // Find answers null for a missing entry, where Get hands back the entry's name.
        Assert.Null(tables.Find("Shop", "Buy"));
    }

    [Fact]
    public void A_file_that_cant_be_read_is_told_with_its_place_and_its_texts_are_not()
    {
        var told = new List<string>();
        host.LogSink = x => told.Add(x.Message);
        var file = Path.Combine(folder, "Post_en.json");
        File.WriteAllText(file, "{\n  \"Owl\": \"An owl\"\n  \"Letter\": \"A letter\"\n}");
        tables.Reload();
        Assert.Equal("Letter", tables.Get("Post", "Letter"));
        Assert.StartsWith($"{file}(3,3): ", Assert.Single(told));
        Assert.DoesNotContain("LineNumber", told[0]);
    }

    /// <summary>
    /// English shortens by thousands, Japanese by ten-thousands, to at most one decimal. Rounding
    /// can carry into the next unit: 999.6 becomes 1K, and 999,999 becomes 1M and not 1000K. T is
    /// the last unit, so 1e15 reads 1000T. Negative numbers are not shortened, and -0.3 loses its
    /// sign when it rounds to zero. A cost shows the opposite sign, so -10 turns into +10.
    /// Unfillable placeholders stay as written.
    /// </summary>
    [Theory]
    [InlineData("en", "Power", 999.0, "999")]
    [InlineData("en", "Power", 1234.0, "1.2K")]
    [InlineData("en", "Power", 9999.0, "10K")]
    [InlineData("en", "Power", 999_999.0, "1M")]
    [InlineData("en", "Power", 999.6, "1K")]
    [InlineData("en", "Power", 1e15, "1000T")]
    [InlineData("en", "Power", -5000, "-5000")]
    [InlineData("en", "Power", -0.3, "0")]
    [InlineData("ja", "Power", 9999, "9999")]
    [InlineData("ja", "Power", 12345, "1.2万")]
    [InlineData("ja", "Power", 99_999_999, "1億")]
    [InlineData("en", "Cost", 2.5, "-2.5")]
    [InlineData("en", "Cost", -10, "+10")]
    [InlineData("en", "Hello", "Wes", "Hello Wes")]
    [InlineData("ja", "Hello", "Wes", "こんにちは、Wes")]
    [InlineData("en", "Buy", "", "Buy")]
    [InlineData("en", "Broken", "", "{nobody.home} stays")]
    [InlineData("en", "Nothing", "", "Nothing")]
    public void Texts_are_filled_by_the_rules_of_their_language(string locale, string entry, object argument, string expected)
    {
        tables.SelectedLocale = tables.FindLocale(locale)!;
        Assert.Equal(expected, tables.Get("UI", entry, new[] { argument }));
    }

    /// <summary>
    /// Japanese rounds to two decimals and drops trailing zeros: 123,456 / 10,000 = 12.3456 gives
    /// 12.35, and 20,000 gives a plain 2. English keeps one decimal even when it is zero.
    /// </summary>
    [Theory]
    [InlineData(12345, "ja", "1.23万")]
    [InlineData(20000, "ja", "2万")]
    [InlineData(123456, "ja", "12.35万")]
    [InlineData(500, "en", "500.0")]
    [InlineData(999_999, "en", "1.0M")]
    public void Stats_keep_their_decimals(double value, string locale, string expected) =>
        Assert.Equal(expected, LocalizeFormatterUtility.ToShortDigitStats(value, locale));

    /// <summary>
    /// "f" rounds down and "c" rounds up, while an unknown option acts like none, where the exact
    /// half 1.25 becomes 1.2. "compact" leaves 9999 whole, rounds 15.5 thousand to 16K and does not
    /// carry 1000K into 1M. A locale among the options outranks the selected one: 12,345 is 1.2345
    /// ten-thousands, rounded up to 1.3.
    /// </summary>
    [Theory]
    [InlineData("", 1250, "1.2K")]
    [InlineData("f", 1299, "1.2K")]
    [InlineData("c", 1234, "1.3K")]
    [InlineData("odd", 1234, "1.2K")]
    [InlineData("stats", 500, "500.0")]
    [InlineData("compact", 9999, "9999")]
    [InlineData("compact", 15_500, "16K")]
    [InlineData("compact", 999_999, "1000K")]
    [InlineData("compact", 1_500_000, "1.5M")]
    [InlineData("default,ja,c,x", 12_345, "1.3万")]
    public void A_text_says_how_short_its_number_is(string options, int value, string expected) =>
        Assert.Equal(expected, tables.Formatter.Format($"{{0:digit({options}):}}", new object[] { value }, tables.SelectedLocale, escapes: false));

    /// <summary>
    /// Covers three ways for an argument to get into a text: plain, with a format, and nested
    /// inside a condition. Each has to escape the opening bracket, or a typed name could change how
    /// the text looks.
    /// </summary>
    [Theory]
    [InlineData("{0}")]
    [InlineData("{0:G}")]
    [InlineData("{0:cond:{}|nobody}")]
    public void What_players_typed_styles_nothing_however_a_text_writes_it(string text) =>
        Assert.Equal("&lt;b>Wes", tables.Formatter.Format(text, new[] { "<b>Wes" }, tables.SelectedLocale, escapes: true));

    /// <summary>
    /// Stands in for the game's data and knows a single selector, which it answers with the name it
    /// was given.
    /// </summary>
    private sealed class Store(string name) : IDataStoreService
    {
        public void AddHandler(DataStoreHandler handler) { }

        public void RemoveHandler(DataStoreHandler handler) { }

        public bool TryEvaluateSelector(ISelectorInfo selectorInfo)
        {
            // False tells the caller that this store has no value for the selector.
            if (selectorInfo.SelectorText != "$SAVE_Name")
                return false;
            selectorInfo.Result = name;
            return true;
        }
    }

    [Fact]
    public void Texts_ask_the_games_data_and_after_a_restart_the_new_ones()
    {
        // Each round is a restart on the same host, so the second service must push out the data
        // source of the first. Otherwise "Wes!" would come back, or two sources would remain at
        // the end.
        foreach (var name in new[] { "Wes", "Odile" })
        {
            using var service = new LocalizationService(new BConsole(host, new() { Output = _ => { } }), new AppSystemService(), new Store(name));
            service.InitializeOnEntryAsync(default);
            // A repeated initialization must not subscribe again, or the two switches below would
            // be counted as more than two changes.
            service.InitializeOnEntryAsync(default);
            var changes = 0;
            service.OnLocaleChanged += () => changes++;
            Assert.Equal(($"{name}!", "Hello you"), (service.GetLocalizedString("Data"), service.GetLocalizedString("UI/Hello", null, "you")));
            tables.SelectedLocale = tables.FindLocale("ja")!;
            tables.SelectedLocale = tables.FindLocale("en")!;
            Assert.Equal(2, changes);
        }
        Assert.Single(tables.Formatter.Sources.OfType<IDataStoreLocalizationSource>());
    }

    [Fact]
    public void A_label_follows_its_arguments_and_the_language_and_lets_nobody_style_it()
    {
        // The root is detached from any scene, so the component takes its text and arguments but
        // leaves the label empty.
        var item = new SceneObject("label", SceneObject.Detached("root").Transform);
        var label = item.AddComponent<Label>();
        var text = item.AddComponent<LocalizeTextEvent>();
        text.SetTextWithArgs("UI/Named", new Dictionary<string, object?> { ["name"] = "<size=99>Wes", ["count"] = 1 });
        Assert.Equal("", label.Text);

        // Joining the active scene is what makes the first text.
        host.Scenes.Active.Add((SceneObject)item.Transform.Root.SceneObject);
        Assert.Equal("&lt;size=99>Wes has 1 lamp", label.Text);
        text.SetArg("count", 3);
        Assert.EndsWith("3 lamps", label.Text);

        // A localized string as an argument keeps the markup of its own table, whereas a plain
        // string such as the name above is escaped.
        text.SetTextWithArgs("UI/About", new Dictionary<string, object?> { ["who"] = new LocalizedString("UI", "Rose"), ["place"] = "here" });
        Assert.Equal("<b>Rose</b> of here", label.Text);

        var told = 0;
        // A new listener is told the current text at once, so the count reaches 2 with the single
        // change that follows. Replacing path and arguments in one call makes one text.
        text.StringReference.AddListener(_ => told++);
        text.SetTextWithArgs("Shop/Price", new Dictionary<string, object?> { ["price"] = 7 });
        Assert.Equal(("7 coins", 2), (label.Text, told));
        Assert.Empty(logged);

        text.SetTextWithArgs("UI/Hello", true, "A");
        tables.SelectedLocale = tables.FindLocale("ja")!;
        Assert.Equal("こんにちは、A", label.Text);
        item.SetActive(false);
        // "0" addresses the positional argument {0}. The inactive label ignores the change until
        // it is activated again.
        text.SetArg("0", "B");
        Assert.Equal("こんにちは、A", label.Text);
        item.SetActive(true);
        Assert.Equal("こんにちは、B", label.Text);
        text.SetTableAndEntryFromPath("");
        Assert.Equal("", label.Text);
    }

    [Fact]
    public void A_change_deep_inside_a_text_reaches_the_label()
    {
        var label = MakeLabel();
        var text = label.SceneObject.AddComponent<LocalizeTextEvent>();
        // Values sit at two depths: count belongs to a text that is itself a variable, and place
        // belongs to a group reached through an asset. Changing either must rebuild the outer
        // text.
        var (count, place) = (new IntVariable(1), new StringVariable("the attic"));
        var lamps = new LocalizedString("UI", "Named");
        lamps.Set("name", new StringVariable("Wes"));
        lamps.Set("count", count);
        var shared = new VariablesGroupAsset { Variables = { ["place"] = place } };
        text.StringReference.Set("lamps", lamps);
        text.StringReference.Set("shared", new NestedVariablesGroup { Value = shared });
        text.SetTableAndEntryFromPath("UI/Deep");
        Assert.Equal("Wes has 1 lamp in the attic", label.Text);

        count.Value = 2;
        Assert.Equal("Wes has 2 lamps in the attic", label.Text);
        // Escaping also reaches values inside a nested text, and happens once: the outer text must
        // not escape the finished inner one again.
        lamps.Set("name", new StringVariable("<size=99>Wes"));
        text.RefreshString();
        Assert.Equal("&lt;size=99>Wes has 2 lamps in the attic", label.Text);
        lamps.Set("name", new StringVariable("Wes"));
        place.Value = "the cellar";
        Assert.Equal("Wes has 2 lamps in the cellar", label.Text);

        // A text that does not use a value any more does not wait for it either.
        text.SetEntry("Rose");
        count.Value = 3;
        Assert.Equal("<b>Rose</b>", label.Text);
    }

    [Fact]
    public void A_text_in_another_language_takes_what_lies_in_it_along()
    {
        var text = new LocalizedString("UI", "Hello") { Arguments = [new LocalizedString("UI", "Rose")] };
        Assert.Equal("Hello <b>Rose</b>", text.GetLocalizedString());
        // The override passes to the nested text as well, although the selected locale is still
        // English.
        text.LocaleOverride = tables.FindLocale("ja");
        Assert.Equal("こんにちは、ローズ", text.GetLocalizedString());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    [InlineData(333)]
    [InlineData(100_000)]
    public void The_measure_for_translators_counts_what_fits_on_a_line(float width)
    {
        var label = MakeLabel();
        label.SceneObject.Rect.SizeDelta = new(width, 60);
        label.Text = "as it was";
        // Measuring writes trial texts into the label, so the old text has to be put back
        // afterwards.
        var count = WSizeMetadata.DoCountWs(label);
        Assert.Equal("as it was", label.Text);

        float WidthOf(int letters)
        {
            label.Text = new('W', letters);
            return label.Layout.PreferredWidth;
        }
        // The count is the largest number of W letters that stays narrower than the width, so one
        // more must reach or pass it. The limits 0 and 256 are each exempt from one half of the
        // check, since nothing may fit at all or the search may stop at its upper bound.
        Assert.True(count == 0 || WidthOf(count) < width);
        Assert.True(count == 256 || WidthOf(count + 1) >= width);
    }

    /// <summary>
    /// The first slash separates table and entry, so later ones belong to the entry. Without a
    /// slash the path is an entry, and an empty part keeps what was set before, here "UI" and
    /// "Hello".
    /// </summary>
    [Theory]
    [InlineData("Menu/Title", "Menu", "Title")]
    [InlineData("Title", "UI", "Title")]
    [InlineData("/Title", "UI", "Title")]
    [InlineData("Menu/", "Menu", "Hello")]
    [InlineData("A/B/C", "A", "B/C")]
    public void A_path_names_table_and_entry(string path, string table, string entry)
    {
        var text = new SceneObject("x").AddComponent<LocalizeTextEvent>();
        (text.StringReference.Table, text.StringReference.Entry) = ("UI", "Hello");
        text.SetTableAndEntryFromPath(path);
        Assert.Equal((table, entry), (text.StringReference.Table, text.StringReference.Entry));
    }

    [Fact]
    public void Quick_switches_end_in_the_last_choice_and_a_failed_one_keeps_the_language()
    {
        var service = new LocalizationService(new BConsole(host, new() { Output = _ => { } }), new AppSystemService());
        service.InitializeOnEntryAsync(default);
        var prepared = new List<string>();
        // Waiting a frame keeps the first switch unfinished while the next two are requested.
        service.BeforeSetSelectedLocaleAsyncCallback += async x =>
        {
            await Wait.NextFrame();
            prepared.Add(x.Code);
            if (x.Code == "ko")
                throw new InvalidOperationException("no fonts");
        };
        // No choice waits for the one before. "zh-CN" is overtaken before its turn and must not
        // even be prepared.
        foreach (var code in new[] { "ja", "zh-CN", "zh-TW" })
            service.SetSelectedLocaleName(code);
        host.Run(0.2);
        Assert.Equal("zh-TW", service.GetSelectedLocaleCode());
        Assert.DoesNotContain("zh-CN", prepared);

        // The callback throws for "ko", so the switch is given up and the earlier language stays.
        service.SetSelectedLocaleName("ko");
        host.Run(0.2);
        Assert.Equal("zh-TW", service.GetSelectedLocaleCode());

        // A second host on the same data folder starts in the last language that succeeded, so the
        // choice was stored and the failed one was not.
        using var next = new Host();
        next.Part<DataFolder>().Path = host.Part<DataFolder>().Path;
        Assert.Equal("zh-TW", next.Part<StringTables>().SelectedLocale.Code);
    }

    /// <summary>Every text of the game can be read, and has a glyph for every character.</summary>
    [Fact]
    public void The_games_own_texts_are_whole()
    {
        using var game = new Host();
        ContentFolder.Use(game, ContentFolder.Find());
        var texts = game.Part<StringTables>();
        var fonts = game.Part<FontLibrary>();
        foreach (var locale in texts.Locales)
        {
            // Gathers each distinct character of a locale's texts once. Control characters need no
            // glyph, and a surrogate is half of a pair, which can't be looked up alone.
            var characters = new string([.. texts.Names.SelectMany(x => texts.EntriesOf(x, locale).Values).SelectMany(x => x)
                .Where(x => !char.IsControl(x) && !char.IsSurrogate(x)).Distinct()]);
            Assert.Equal(("", ""), (fonts.Family("sans", locale.Code).FindMissing(characters), fonts.Family("serif", locale.Code).FindMissing(characters)));
        }
    }

    [Fact]
    public void A_text_whose_variables_change_together_is_made_once()
    {
        var (name, count) = (new StringVariable("Wes"), new IntVariable(1));
        var text = new LocalizedString("UI", "Named");
        text.Set("name", name);
        text.Set("count", count);
        var heard = new List<string>();
        text.AddListener(heard.Add);
        // Changes are held back until the outermost block ends. The end of the inner block must
        // not release them, or "Odile has 1 lamp" would be heard in between as well.
        using (host.Part<TextUpdates>().Begin())
        {
            using (host.Part<TextUpdates>().Begin())
                name.Value = "Odile";
            count.Value = 3;
        }
        count.Value = 1;
        Assert.Equal(["Wes has 1 lamp", "Odile has 3 lamps", "Odile has 1 lamp"], heard);
    }
}
