using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds all mistakes of all content files at once: what can't be read, templates, routes, texts, stories and chats.</summary>
public static class ContentCheck
{
    /// <param name="host">Has no content yet: what goes wrong while it is read counts, too.</param>
    /// <param name="bindings">How many bindings of templates were followed.</param>
    public static IReadOnlyList<string> Run(Host host, out int bindings)
    {
        var told = new List<string>();
        host.LogSink = x =>
        {
            if (x.Level > LogLevel.Log)
                told.Add(x.Message);
        };
        var content = ContentFolder.Find();
        ContentFolder.Use(host, content);
        told.AddRange(Directory.EnumerateFiles(content, "*.json", SearchOption.AllDirectories)
            .Order(StringComparer.Ordinal).Select(JsonFault.Find).OfType<string>());
        var tables = host.Part<StringTables>();
        foreach (var table in tables.Names.Order(StringComparer.Ordinal).ToArray())
        {
            foreach (var locale in tables.Locales)
                tables.EntriesOf(table, locale);
        }

        try
        {
            told.AddRange(ChatCheck.FindIn(content, x => [.. tables.EntriesOf(x, tables.FindLocale("en")!).Keys]));
        }
        catch (Duskmere.ContentException e)
        {
            told.Add(e.Message);
        }

        bindings = 0;
        try
        {
            var templates = TemplateCheck.Run(host);
            bindings = templates.Count;
            told.AddRange(templates.Mistakes);
        }
        catch (FormatException e)
        {
            told.Add(e.Message);
        }
        try
        {
            using var stories = new StoryCheck(host);
            told.AddRange(stories.FindInAll().Select(static x => $"{x}"));
        }
        catch (Exception e) when (e is FormatException or Duskmere.ContentException)
        {
            // Without routes or presets the names in stories can't be checked, but the stories can still be read.
            told.Add(e.Message);
            told.AddRange(StoryCheck.FindUnreadable().Select(static x => $"{x}"));
        }
        return [.. told.Distinct()];
    }
}
