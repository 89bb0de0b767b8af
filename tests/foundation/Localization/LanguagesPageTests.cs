/*
 * Opens the Languages page, picks each language in its dropdown and compares the sentences, short
 * numbers and dates shown there. Choose sets the dropdown, lets the scene run and confirms the
 * caption before the test reads the other texts. Log messages are gathered along the way and must
 * be none at the end.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Localization;

public sealed class LanguagesPageTests
{
    [Fact]
    public void A_choice_in_the_dropdown_changes_every_text_at_once()
    {
        TypeRegistry.Add(typeof(LanguagesPage).Assembly);
        var log = new List<string>();
        using (var scene = GalleryScene.Open("Languages"))
        {
            scene.Host.LogSink = x => log.Add($"{x.Message} {x.Exception}");
            Choose(scene, "English");
            Assert.Equal("Wesley left 1 lamp burning in the east corridor. It lasts until breakfast, if nobody reads in bed.", scene.Text("Lamps"));
            scene.Click("Light");
            Assert.StartsWith("Wesley left 2 lamps", scene.Text("Lamps"));
            Assert.Equal(("Steps walked tonight: 25K", "Saturday, October 31, 2026"), (scene.Text("Steps"), scene.Text("Date")));
            scene.SavePicture("languages-en");

            // The number of steps stays the same but is shortened by another unit: 25 thousands in
            // English, 2.5 ten-thousands in these four languages.
            foreach (var (language, steps, date) in new[]
            {
                ("日本語", "今夜の歩数：2.5万", "2026年10月31日土曜日"),
                ("한국어", "오늘 밤 걸음 수: 2.5만", "2026년 10월 31일 토요일"),
                ("繁體中文", "今晚走的步數：2.5萬", "2026年10月31日 星期六"),
                ("简体中文", "今晚走的步数：2.5万", "2026年10月31日星期六"),
            })
            {
                Choose(scene, language);
                Assert.Equal((steps, date), (scene.Text("Steps"), scene.Text("Date")));
                scene.SavePicture($"languages-{scene.Host.Part<StringTables>().SelectedLocale.Code}");
            }
        }
        // Stands after the using block, so messages logged while the scene closes count too.
        Assert.Empty(log);
    }

    private static void Choose(GalleryScene scene, string language)
    {
        var dropdown = scene.Find<Dropdown>("Language");
        dropdown.Value = dropdown.Options.ToList().IndexOf(language);
        // Gives the page 0.3 seconds of scene time to take over the choice.
        scene.Run(0.3);
        Assert.Equal(language, scene.Text("Language/Caption"));
    }
}
