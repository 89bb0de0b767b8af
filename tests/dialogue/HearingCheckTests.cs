/*
 * Builds a small content folder on disk and compares what HearingCheck.FindIn reports about it
 * with an exact, ordered list. The one test writes the rules, then the words and the texts in two
 * languages, through a local helper, and later deletes one of the files and asks again. The folder
 * is removed in the end even if an assertion fails.
 */
using Xunit;

namespace Nightlore.Tests;

public sealed class HearingCheckTests
{
    [Fact]
    public void In_each_language_topics_need_lines_rules_a_text_and_examples_and_subjects_words()
    {
        var content = Directory.CreateTempSubdirectory("content");
        try
        {
            Write("data/Server/Talk.json", """{"Lines": {"Answer.Thanks": {"Places": ["name"]}, "Answer.Named.Roof": {}, "Answer.Named.Bell": {}}}""");
            Write("data/Server/Talk_en.json",
                """{"Hears": {"Thanks": ["ta"], "Fog": ["foggy"]}, "Help": {"Cats": ["where is the cat?"], "Raid": []}, "Named": {"Owl": ["owls?"], "Roof": ["roof"]}, "Grave": ["died"]}""");
            Write("data/Server/Talk_ja.json",
                """{"Hears": {"Thanks": ["どうも"], "Fog": ["霧だ"]}, "Help": {"Cats": ["猫はどこ？"], "Raid": ["討伐って？"]}, "Named": {"Owl": ["ふくろう"]}}""");
            Write("strings/Talk_en.json",
                """{"Help.Cats": "On the stairs.", "Help.Raid": "Together.", "Answer.Thanks.0": "Gladly, {1}.", "Answer.Named.Roof.0": "Mind it, {1}."}""");
            Write("strings/Talk_ja.json", """{"Help.Raid": "みんなで。"}""");
            // Each message comes from a gap planted above. Roof's text holds {1} while its rule
            // lists no Places; the text for Thanks holds {1} as well, but its rule lists one, so
            // nothing is said about it. Bell lacks words in both languages and still gives one
            // message, which names both files.
            Assert.Equal(
                [
                    "strings/Talk_en.json: 'Answer.Named.Roof.0' leaves a gap, since \"Places\" of its occasion in data/Server/Talk.json don't fill all that it names",
                    "data/Server/Talk_ja.json: neighbours may joke about a funeral, since 'Grave' has no words",
                    "data/Server/Talk.json: players write about 'Answer.Fog', and nobody has a line for it",
                    "The rule 'Help.Cats' has no text in strings/Talk_ja.json",
                    "data/Server/Talk.json: players write about 'Answer.Named.Owl', and nobody has a line for it",
                    "Nobody understands when to say 'Answer.Named.Roof': there are no words in data/Server/Talk_ja.json",
                    "Nobody understands when to say 'Help.Raid': there are no examples in data/Server/Talk_en.json",
                    "Nobody understands when to say 'Answer.Named.Bell': there are no words in data/Server/Talk_en.json, data/Server/Talk_ja.json",
                ],
                HearingCheck.FindIn(content.FullName));

            // A word file that is missing altogether is reported like one without examples, and
            // causes no exception.
            File.Delete(Path.Combine(content.FullName, "data/Server/Talk_ja.json"));
            Assert.Contains("Nobody understands when to say 'Answer.Thanks': there are no examples in data/Server/Talk_ja.json",
                HearingCheck.FindIn(content.FullName));
        }
        finally
        {
            content.Delete(recursive: true);
        }

        void Write(string file, string text)
        {
            var path = Path.Combine(content.FullName, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
    }
}
