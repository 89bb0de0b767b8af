/*
 * Checks that a label built from markup follows the view model properties its text is bound to.
 * The constructor fills a temporary folder with two tables in two languages, selects English and
 * puts a Bag holding two lamps into the scene. Show parses the markup and copies it below the
 * bag's transform, where the bindings find the bag's properties. The tests then change the bag or
 * the locale and read the label straight away, without stepping the host.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Localization;

/// <summary>Texts whose values come from a view model.</summary>
public sealed class BoundTextTests : IDisposable
{
    private readonly Host host = new();
    private readonly string folder = Directory.CreateTempSubdirectory("strings").FullName;
    private readonly StringTables tables;
    private readonly Bag bag;

    /// <summary>
    /// The names of these properties are what the m_Binding attributes in Show refer to, so
    /// renaming one means changing the markup too.
    /// </summary>
    private sealed class Bag : ObservableComponent
    {
        private string? item;
        private string? owner;
        private int count;

        public string? Item { get => item; set => SetProperty(ref item, value); }
        public string? Owner { get => owner; set => SetProperty(ref owner, value); }
        public int Count { get => count; set => SetProperty(ref count, value); }
    }

    public BoundTextTests()
    {
        // Turns a logged message into a failed assertion, so missing keys and empty values have to
        // fall back silently in these tests.
        host.LogSink = x => Assert.Fail($"{x.Message} {x.Exception}");
        // "Lamp" uses {count} itself, which shows that a text found by key is filled with the
        // variables of the text around it: count 2 gives "lamps (2)" inside "Line".
        File.WriteAllText(Path.Combine(folder, "Bag_en.json"), """{"Line":"{owner}: {count} {item}","Lamp":"lamps ({count})"}""");
        File.WriteAllText(Path.Combine(folder, "Bag_ja.json"), """{"Line":"{owner}：{item}{count}","Lamp":"ランプ"}""");
        // "Moon" is missing from the Bag table, so it can be reached just through the settings
        // that bring in Rare.
        File.WriteAllText(Path.Combine(folder, "Rare_en.json"), """{"Lamp":"rare lamps","Moon":"<b>moons</b>"}""");
        File.WriteAllText(Path.Combine(folder, "Rare_ja.json"), """{"Moon":"月"}""");
        tables = host.Part<StringTables>();
        tables.AddFolder(folder);
        tables.SelectedLocale = tables.FindLocale("en")!;
        bag = new SceneObject("Bag").AddComponent<Bag>();
        (bag.Item, bag.Count) = ("Lamp", 2);
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// itemSettings goes unchanged into the attributes of the item variable. The owner of the bag
    /// starts as null, so a fresh label begins with the initial value "nobody".
    /// </summary>
    private Label Show(string itemSettings = "") => ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"""
        <object><Label/><LocalizeTextEvent><entry table="Bag" entry="Line"><variables>
          <owner Name="owner"><Variable type="StringBindingVariable" m_Binding="Owner" m_InitialValue="nobody"/></owner>
          <count Name="count"><Variable type="IntBindingVariable" m_Binding="Count"/></count>
          <item Name="item"><Variable type="LocalizationKeyBindingVariable" m_Binding="Item" m_InitialValue="things" {itemSettings}/></item>
        </variables></entry></LocalizeTextEvent></object>
        """), bag.Transform).GetComponent<Label>()!;

    [Fact]
    public void A_text_follows_its_properties_while_it_is_shown()
    {
        var label = Show();
        Assert.Equal("nobody: 2 lamps (2)", label.Text);
        bag.Owner = "<i>Wes";
        Assert.Equal("&lt;i>Wes: 2 lamps (2)", label.Text);
        bag.Count = 3;
        Assert.Equal("&lt;i>Wes: 3 lamps (3)", label.Text);

        label.SceneObject.SetActive(false);
        // The hidden label keeps its old text and catches up when it is activated. An empty owner
        // counts as no value, so "nobody" comes back.
        bag.Owner = "";
        Assert.StartsWith("&lt;i>Wes", label.Text);
        label.SceneObject.SetActive(true);
        Assert.StartsWith("nobody", label.Text);
    }

    /// <summary>
    /// A key with a slash names its table, and the override replaces Bag. The fallback list is
    /// searched after Bag, and a key found nowhere gives the initial value "things". Markup from a
    /// table stays as it is, unlike markup from a property.
    /// </summary>
    [Theory]
    [InlineData("", "Lamp", "lamps (2)")]
    [InlineData("", "Rare/Lamp", "rare lamps")]
    [InlineData("", "Moon", "things")]
    [InlineData("m_OverrideTable=\"Rare\"", "Lamp", "rare lamps")]
    [InlineData("m_FallbackTables=\"None, Rare\"", "Moon", "<b>moons</b>")]
    [InlineData("m_FallbackTables=\"None, Rare\"", "Sun", "things")]
    public void A_key_finds_its_text_in_the_nearest_table(string settings, string key, string expected)
    {
        bag.Item = key;
        Assert.Equal($"nobody: 2 {expected}", Show(settings).Text);
    }

    [Fact]
    public void A_key_follows_the_language_and_an_empty_one_keeps_the_text_until_then()
    {
        var label = Show();
        tables.SelectedLocale = tables.FindLocale("ja")!;
        Assert.Equal("nobody：ランプ2", label.Text);
        // A null key does not rebuild the text. The next change of language does, and by then the
        // key has no value, so "things" appears.
        bag.Item = null;
        Assert.Equal("nobody：ランプ2", label.Text);
        tables.SelectedLocale = tables.FindLocale("en")!;
        Assert.Equal("nobody: 2 things", label.Text);
    }

    [Theory]
    [InlineData(false, "before , after nobody: 2 lamps (2)")]
    [InlineData(true, "after nobody: 2 lamps (2)")]
    public void Each_new_text_is_announced_and_reported(bool hasOwnFonts, string expected)
    {
        var (label, heard) = (Show(), new List<string>());
        var text = label.GetComponent<LocalizeTextEvent>()!;
        var messenger = host.Part<GameMessenger>().Messenger;
        messenger.Register<TextLabelChangedFallbackFontsMessage>(heard, (_, x) => heard.Add($"before {x.Value.Text}"));
        messenger.Register<TextLabelChangedStringMessage>(heard, (_, x) => heard.Add($"after {x.Value.Text}"));
        // Show has already made the text once, before anyone listened, so what is heard comes from
        // the later refresh.
        text.Constructor(messenger);
        text.DontUseLocalizedFonts = hasOwnFonts;
        // Emptying the label proves the order: "before " followed by nothing means that the font
        // message goes out while the old text is still in place.
        label.Text = "";
        text.RefreshString();
        Assert.Equal(expected, string.Join(", ", heard));
    }
}
