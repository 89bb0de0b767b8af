using System.Text.Json;
using System.Text.RegularExpressions;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Content;

public sealed class TemplatesTests
{
    /// <summary>Otherwise a mistake in a template would only be noticed when its screen opens.</summary>
    [Fact]
    public void Every_template_and_animation_can_be_loaded()
    {
        using var host = new Host();
        var mistakes = new List<string>();
        host.LogSink = x => mistakes.Add(x.Exception?.Message ?? x.Message);
        ContentFolder.Use(host, ContentFolder.Find());
        TryAll(host.Part<TemplateLibrary>().Names, x => ObjectCopier.Copy(host.Part<TemplateLibrary>().Get(x)));
        TryAll(host.Part<AnimationLibrary>().Names, x => host.Part<AnimationLibrary>().Get(x));
        Assert.Empty(mistakes);

        void TryAll(IEnumerable<string> names, Action<string> load)
        {
            foreach (var name in names)
            {
                if (Record.Exception(() => load(name)) is { } e)
                    mistakes.Add(e.Message);
            }
        }
    }

    /// <summary>Otherwise the place of the remaining time stays empty.</summary>
    [Fact]
    public void Every_text_that_counts_down_has_a_place_for_the_time()
    {
        var texts = Directory.GetFiles(Path.Combine(ContentFolder.Find(), "strings"), "UI*.json")
            .SelectMany(static file => JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(File.ReadAllText(file))!,
                static (file, x) => (File: Path.GetFileName(file), x.Key, Text: x.Value.ToString()))
            .ToLookup(static x => x.Key);
        var counting = (from file in Directory.GetFiles(Path.Combine(ContentFolder.Find(), "templates"), "*.xml", SearchOption.AllDirectories)
                        let xml = File.ReadAllText(file)
                        from timer in Regex.Matches(xml, "localizeText=\"@(\\w+)\"")
                        from text in Regex.Matches(xml, $"<LocalizeTextEvent id=\"{timer.Groups[1].Value}\" entry=\"UI/(\\w+)\"")
                        select text.Groups[1].Value).ToHashSet();
        Assert.NotEmpty(counting);
        Assert.Empty(from key in counting from x in texts[key] where !x.Text.Contains("{countdown") select $"{x.File}: {key}");
    }
}
